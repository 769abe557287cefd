// What a character on the market can do: its stats, its skills and both skill trees.
#include "character/character_manager.h"
#include "character/radar_stats.h"
#include "character/tree_channels.h"
#include "character/windows/tree_nodes.h"
#include "combat/skill_tooltip.h"
#include "combat/windows/skill_row.h"
#include "data/my_util.h"
#include "items/item_colors.h"
#include "market/windows/character_panel.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/list.h"

namespace {
// ---- stats --------------------------------------------------------------------------------------------------------
struct UiCharacterAHStats : ISpinner {
  Need<Text> _pointsText, _fruitAddText, _fruitDecText;
  std::vector<Ref<Text>> _statText;  // by CharacterStats
  Need<RadarStats> _radarStats;

  void onCreate() override {
    ISpinner::onCreate();
    PacketReceiver::RegisterCallback(PacketCode::CHARACTER_ACTION_HOUSE_INFO_MAINSTATS, this,
                                     &UiCharacterAHStats::HandleMainStat);
  }
  void OnShowCharacterInfo(const CharacterData&) override {
    for (auto* text : {&_pointsText, &_fruitAddText, &_fruitDecText}) (*text)->set("");
    Show({}, {});
  }

 private:
  void HandleMainStat(InPacket& p) {
    auto readPair = [&p] {
      const i32 count = p.GetInt32();
      return formatted("{0} / {1}", count, p.GetInt32());
    };
    _pointsText->set(str(p.GetInt32()));
    _fruitAddText->set(readPair());
    _fruitDecText->set(readPair());
    StatValues values, added;
    for (size_t i = 0; i < values.size(); ++i) {
      values[i] = p.GetInt32();
      added[i] = p.GetInt32();
    }
    Show(values, added);
    SetSpinnerState(false);
  }
  void Show(const StatValues& values, const StatValues& added) {
    for (size_t i = 0; i < std::min(values.size(), _statText.size()); ++i)
      _statText[i]->set(RadarStats::Describe(values[i], added[i]));
    _radarStats->Show(values);
  }
};
COMPONENT(UiCharacterAHStats, ISpinner, _pointsText, _fruitAddText, _fruitDecText, _statText, _radarStats)

// ---- skills -------------------------------------------------------------------------------------------------------
struct UiCharacterAHSkills : ISpinner {
  std::vector<Ref<UISkillSlot>> _rows;  // of a page
  Need<UIPage> _page;
  Need<SceneObject> _informationObject;
  Need<Text> _nameText, _tooltipText;

  void onCreate() override {
    ISpinner::onCreate();
    for (auto& row : _rows) row->OnChosen.on(this, &UiCharacterAHSkills::SelectSkill);
    _page->_onPageChanged.on(this, &UiCharacterAHSkills::HandlePageChanged);
    PacketReceiver::RegisterCallback(PacketCode::CHARACTER_ACTION_HOUSE_INFO_SKILLS, this, &UiCharacterAHSkills::HandleSkills);
  }
  void OnShowCharacterInfo(const CharacterData& c) override {
    _classID = c.baseClass();
    HandleSkillInit({});
  }

 private:
  using Skills = std::map<u16, Skill>;
  void HandleSkills(InPacket& p) {
    Skills skills;
    p.GetList(p.GetInt32(), [&](InPacket& e) {
      Skill s;
      s.Id = e.GetUInt16();
      s.Learned = e.GetBool();
      s.Level = e.GetUInt8();
      s.AddValue = e.GetInt32();
      s.EquipmentRequirement = e.GetUInt8();
      s.MountRequirement = e.GetUInt8();
      return skills.emplace(s.Id, s).second;
    });
    HandleSkillInit(std::move(skills));
    SetSpinnerState(false);
  }
  void HandleSkillInit(Skills skills) {
    _skillsData = std::move(skills);
    _selectedSkill = kNone;
    _informationObject->setActive(false);
    _page->SetPages(1, 1);
    _page->SetPageData(i32(_skillsData.size()), i32(_rows.size()));
    for (auto& [id, skill] : _skillsData)
      if (_selectedSkill == kNone) SelectSkill(id);
    HandlePageChanged(1);
  }
  void HandlePageChanged(i32 page) {
    auto next = _skillsData.begin();
    std::advance(next, std::min(_skillsData.size(), size_t(std::max(page - 1, 0)) * _rows.size()));
    for (auto& row : _rows) {
      const bool shown = next != _skillsData.end();
      row->object->setActive(shown);
      if (shown) row->SetData((next++)->second, false);
    }
    ShowChosenRow();
  }
  void ShowChosenRow() {
    for (auto& row : _rows) row->SetOn(row->Id() == _selectedSkill && row->object->active());
  }
  void SelectSkill(u16 id) {
    auto skill = _skillsData.find(id);
    if (skill == _skillsData.end() || !DatabaseManager::GetSkillInfo(id)) return;
    _selectedSkill = id;
    _informationObject->setActive(true);
    _nameText->set(LanguageManager::GetText(LanguageFile::SkillName, id));
    EngineExtensions::SetColorId(*_nameText, 3);
    _tooltipText->set(SkillToolTipManager::Build(skill->second, false, true, _classID, true));
    ShowChosenRow();
  }
  static constexpr u16 kNone = 0xFFFF;
  Skills _skillsData;
  u16 _selectedSkill = kNone;
  u8 _classID = 0;
};
COMPONENT(UiCharacterAHSkills, ISpinner, _rows, _page, _informationObject, _nameText, _tooltipText)

// ---- trees: a node tells what it gives in the panel beside them ---------------------------------------------------
struct CharacterTree : ISpinner {
  Need<Text> _pointsText;
  Need<UIPage> _page;
  Need<SceneObject> _skillContent, _emptyNote;
  Need<Template> _slotTemplate;
  Vec2 _pitch;

  void onCreate() override {
    ISpinner::onCreate();
    _page->_onPageChanged.on(this, [this](i32 page) { ShowPage(page); });
  }
  void OnShowCharacterInfo(const CharacterData& c) override {
    _classID = c.baseClass();
    _pointsText->set("");
    Clear();
    _emptyNote->setActive(false);
    _page->SetPages(1, Pages());
    ShowPage(1);
  }

 protected:
  virtual void Clear() {}
  virtual i32 Pages() const { return 0; }
  virtual bool HasNodes() const { return false; }
  virtual void UpdateList() {}
  void ShowPage(i32 page) {
    _section = u8(std::max(page - 1, 0));
    ChooseNone();
    UpdateList();
  }
  void Received(i32 points) {
    _pointsText->set(MyUtil::BuildString(764, str("<br><size=190%>", points, "</size>")));
    _page->SetPages(1, Pages());
    ShowPage(1);
    _emptyNote->setActive(!HasNodes());
    SetSpinnerState(false);
  }
  void Choose(UISkillTreeSlot& slot, SkillTreeAddPoints data) {
    ChooseNone();
    _chosen = &slot;
    slot.SetChosen(true);
    data.Section = slot.Section, data.Position = slot.Position;
    data.IsPreview = true;
    data.ClassID = _classID;
    the<TreeEvents>().OnSelect.raise(data);
  }
  u8 _classID = 0, _section = 0;

 private:
  void ChooseNone() {
    if (_chosen) _chosen->SetChosen(false);
    _chosen = {};
    if (object->activeInHierarchy()) the<TreeEvents>().OnLeave.raise();
  }
  Ref<UISkillTreeSlot> _chosen;
};
COMPONENT(CharacterTree, ISpinner, _pointsText, _page, _skillContent, _emptyNote, _slotTemplate, _pitch)

struct UiCharacterAHSkillTree : CharacterTree {
  void onCreate() override {
    CharacterTree::onCreate();
    _nodes.Make(*_slotTemplate, *_skillContent, _pitch);
    for (auto& slot : _nodes.slots) slot->_button->onClick.on(this, [this, slot] { HandleSkillTreeSlotSelect(*slot); });
    PacketReceiver::RegisterCallback(PacketCode::CHARACTER_ACTION_HOUSE_INFO_SKILLSTREE, this, [this](InPacket& p) {
      const i32 points = p.GetInt32();
      p.GetInt32();  // how many follow
      _tree.HandleList(p);
      Received(points);
    });
  }

 private:
  void Clear() override {
    InPacket none(0, {});
    _tree.HandleList(none);
  }
  i32 Pages() const override { return MasterTreeNodes::kPages; }
  bool HasNodes() const override { return !_tree.GetData().empty(); }
  void UpdateList() override {
    _nodes.Show(_tree, _section, [](auto& entry) { return entry.Level != 0; });
  }
  void HandleSkillTreeSlotSelect(UISkillTreeSlot& slot) {
    auto* entry = _tree.GetData(slot.Section, slot.Position);
    if (entry && DatabaseManager::GetSkillInfo(entry->ID))
      Choose(slot, {.Type = SkillTreeAddPoints::Master, .Level = entry->Level, .Entry = *entry});
  }
  SkillTreeManager _tree;  // of that character
  MasterTreeNodes _nodes;
};
COMPONENT(UiCharacterAHSkillTree, CharacterTree)

struct UiCharacterAHSkillTree4th : CharacterTree {
  using Type = GrandTreeNodes::Type;
  Need<SceneObject> _statContent;
  Need<Template> _statTemplate;
  Vec2 _statPitch;

  void onCreate() override {
    CharacterTree::onCreate();
    _nodes.Make(*_slotTemplate, *_skillContent, _pitch);
    _nodes.MakeStats(*_statTemplate, *_statContent, _statPitch);
    for (auto& slot : _nodes.slots) slot->_button->onClick.on(this, [this, slot] { HandleSkillTreeSlotSelect(*slot); });
    for (auto& slot : _nodes.stats) slot->_button->onClick.on(this, [this, slot] { HandleSkillTreeSideSlotSelect(*slot); });
    PacketReceiver::RegisterCallback(PacketCode::CHARACTER_ACTION_HOUSE_INFO_SKILLSTREE4TH, this, [this](InPacket& p) {
      const i32 points = p.GetInt32();
      p.GetInt32();  // how many follow
      _tree.HandleList(p);
      Received(points);
    });
  }

 private:
  void Clear() override { _tree.ResetData(); }
  i32 Pages() const override { return DatabaseManager::GetSkillTreeMajesticSections(_classID); }
  bool HasNodes() const override { return Pages() > 0; }
  void UpdateList() override {
    _nodes.Show(_tree, _classID, _section,
                [this](Type type, u8 section, u8 position) { return _tree.GetLevel(type, section, position) != 0; });
  }
  void HandleSkillTreeSlotSelect(UISkillTreeSlot& slot) {
    constexpr i32 kFork = -1;
    auto* row = DatabaseManager::GetSkillTreeMajesticInfo(_classID, slot.Section, slot.Position);
    if (row && row->SkillID != kFork)
      Choose(slot, {.Type = SkillTreeAddPoints::Majestic,
                    .Level = _tree.GetLevel(GrandTreeNodes::kSkill, slot.Section, slot.Position)});
  }
  void HandleSkillTreeSideSlotSelect(UISkillTreeSlot& slot) {
    auto* row = DatabaseManager::GetSkillTreeMajesticStat(_classID, slot.Section, slot.Position);
    if (row && DatabaseManager::GetSkillInfo(row->SkillID))
      Choose(slot,
             {.Type = SkillTreeAddPoints::Stat, .Level = _tree.GetLevel(GrandTreeNodes::kStat, slot.Section, slot.Position)});
  }
  SkillTreeMajesticManager _tree;  // of that character
  GrandTreeNodes _nodes;
};
COMPONENT(UiCharacterAHSkillTree4th, CharacterTree, _statContent, _statTemplate, _statPitch)
}  // namespace
