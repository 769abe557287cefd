// The player's grand skill tree.
#include "character/character_manager.h"
#include "character/tree_tooltip.h"
#include "character/windows/stat_points.h"
#include "character/windows/tree_nodes.h"
#include "character/windows/tree_panel.h"
#include "data/formula.h"
#include "engine/core/log.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"

namespace {
constexpr i32 kFork = -1;
using enum GrandTreeNodes::Type;
using Type = GrandTreeNodes::Type;

struct UISkillTreeMajesticDebuff : Component {  // one skill to choose at a fork
  Need<Image> _icon;
  Need<Text> _descriptionText;
  Need<Toggle> _toggle;
  void onCreate() override { _toggle->join(object->above<ToggleGroup>()); }
  void SetData(const Database::SkillTreeMajesticInfo& r, bool on) {
    EngineExtensions::SetSkillIcon(*_icon, r.SkillID);
    _descriptionText->set(TreeToolTip::Value(r.SkillID, r.FormulaID, 1));
    _toggle->set(on);
  }
};
COMPONENT(UISkillTreeMajesticDebuff, Component, _icon, _descriptionText, _toggle)

struct UISkillTree4th : TreePanel {
  Need<SceneObject> _statContent, _debuffWindow;
  Need<Template> _statTemplate;
  Need<UISkillTreeStatPoints> _statSelectionWindow;
  std::vector<Ref<UISkillTreeMajesticDebuff>> _debuff;
  Vec2 _pitch, _statPitch;

  void onCreate() override {
    TreePanel::onCreate();
    _nodes.Make(*_slotTemplate, *_skillContent, _pitch);
    _nodes.MakeStats(*_statTemplate, *_statContent, _statPitch);
    for (auto& slot : _nodes.slots) Prepare(*slot, kSkill);
    for (auto& slot : _nodes.stats) Prepare(*slot, kStat);

    Follow(_tree, PacketCode::MAJESTIC_SKILL_TREE_RESET);
    _reset.OnAccepted = [this](InPacket&) {
      ChooseNone();
      _tree.ResetData();
    };
    _tree.OnAddData.on(this, [this](u8, u8, u8, u8) { UpdateList(); });
    _statSelectionWindow->OnConfirm = [this](auto& added) { HandleClickAddStat(added); };
    the<TreeEvents>().OnAddPoints.on(this, &UISkillTree4th::HandleAddPoints);
    _add.Listen(PacketCode::MAJESTIC_SKILL_TREE_ADD, this, &UISkillTree4th::HandleAdd);
  }

  void HandleClickDebuff() {
    _debuffWindow->setActive(false);
    auto* fork = _selected.Type == kSkill && _selected.Section == _section ? RowAt(_selected.Position) : nullptr;
    if (!fork || fork->SkillID != kFork || !_tree.IsEnabled(_section, fork->ID)) return;
    const auto chosen = std::ranges::find_if(_debuff, [](auto& d) { return d->_toggle->isOn; }) - _debuff.begin();
    if (auto* option = size_t(chosen) < _debuff.size() ? RowAt(fork->LinkSlot[size_t(chosen)]) : nullptr)
      Send(kSkill, option->ID, 1);
  }

 private:
  i32 GetPoints() const override { return _tree.GetPoints(); }
  u8 ClassID() const { return the<CharacterManager>().BaseClass; }
  const Database::SkillTreeMajesticInfo* RowAt(i32 id) const {
    return DatabaseManager::GetSkillTreeMajesticInfo(ClassID(), _section, id);
  }
  void ChooseNone() override {
    CloseDialogs();
    TreePanel::ChooseNone();
  }
  void CloseDialogs() {
    _debuffWindow->setActive(false);
    _statSelectionWindow->object->setActive(false);
  }
  void Prepare(UISkillTreeSlot& slot, Type type) {
    slot._button->onClick.on(this, [this, &slot, type] { Select(slot, type); });
    slot.ToolTip = [this, &slot, type] {
      return _tree.BuildToolTip(ClassID(), type, slot.Section, slot.Position, _tree.GetLevel(type, slot.Section, slot.Position),
                                0, false);
    };
  }

  // ---- what is shown
  void UpdateList() override {
    const i32 pages = DatabaseManager::GetSkillTreeMajesticSections(ClassID());
    _page->SetMaxPages(pages);
    _closed->setActive(pages == 0);
    _nodes.Show(_tree, ClassID(), _section, [this](Type type, u8 section, u8 position) {
      return type == kStat ? _tree.IsStatSlotEnabled(section, position) : _tree.IsEnabled(section, position);
    });
    _resetButton->setInteractable(!_tree.GetData().empty());
  }
  UISkillTreeSlot* SlotOf(const SkillTreeMajesticData& d) const {
    if (d.Type == kStat) return _nodes.Stat(d.Section, d.Position);
    return d.Section == _section && d.Position < _nodes.slots.size() ? _nodes.slots[d.Position].get() : nullptr;
  }

  // ---- a node is chosen
  void SelectAgain() override {
    if (auto* slot = SlotOf(_selected)) Select(*slot, Type(_selected.Type));
  }
  void Select(UISkillTreeSlot& slot, Type type) {
    CloseDialogs();
    _selected = {type, slot.Position, slot.Section, 0};
    if (type == kStat) return Choose(&slot, {.Type = SkillTreeAddPoints::Stat});
    auto* row = RowAt(slot.Position);
    if (row && row->SkillID != kFork) return Choose(&slot, {.Type = SkillTreeAddPoints::Majestic});
    ChooseNone();
    if (row && _tree.IsEnabled(_section, row->ID)) ShowOptions(*row);
  }
  void ShowOptions(const Database::SkillTreeMajesticInfo& fork) {  // option i stands for link i
    _debuffWindow->setActive(true);
    for (size_t i = 0; i < _debuff.size(); ++i) {
      auto* row = i < fork.LinkSlot.size() ? RowAt(fork.LinkSlot[i]) : nullptr;
      const bool known = row && DatabaseManager::GetSkillInfo(row->SkillID);
      _debuff[i]->object->setActive(known);
      if (known) _debuff[i]->SetData(*row, i == 0);
    }
  }

  // ---- points are added
  void Refuse(const char* why, i32 points = 0) const {
    log(Log::Info, "no points added: ", why, ", page ", _selected.Section, ", slot ", _selected.Position, ", points ", points);
  }
  void Send(u8 type, u8 position, i32 points, std::span<const i32> stats = {}) {
    OutPacket p(PacketCode::MAJESTIC_SKILL_TREE_ADD);
    p.AddUInt8(type).AddUInt8(type == kStat ? _selected.Section : _section).AddUInt8(position).AddInt32(points);
    for (i32 added : stats) p.AddInt32(added);
    _isGrowing = _add.Send(p);
  }
  void HandleAddPoints(i32 points) {
    if (!object->activeInHierarchy() || !SlotOf(_selected)) return;
    _selected.Type == kStat ? AddToStat(points) : AddToSkill(points);
  }
  void AddToSkill(i32 points) {
    auto* row = RowAt(_selected.Position);
    if (!row || !_tree.IsEnabled(_section, _selected.Position)) return Refuse("the slot is not open");
    if (row->SkillID == kFork) return;
    if (points < row->RequiredPoints) return Refuse("too few", points);
    if (_tree.GetLevel(kSkill, _section, row->ID) + points > row->MaxPoints) return Refuse("too many", points);
    Send(kSkill, row->ID, points);
  }
  const Database::SkillTreeMajesticStatInfo* OpenStat() const {
    const bool open = _selected.Type == kStat && _tree.IsStatSlotEnabled(_selected.Section, _selected.Position);
    return open ? DatabaseManager::GetSkillTreeMajesticStat(ClassID(), _selected.Section, _selected.Position) : nullptr;
  }
  static bool GrantsStatPoints(const Database::SkillTreeMajesticStatInfo& r) { return r.SkillID == 1138 || r.SkillID == 1143; }
  void AddToStat(i32 points) {
    auto* row = OpenStat();
    if (!row) return Refuse("the stat is not open");
    const i32 level = _tree.GetLevel(kStat, row->Section, row->ID);
    const size_t step = size_t(row->GetWorkingStep(level));
    if (step >= row->MaxPoints.size()) return;
    if (points < row->RequiredPoints[step]) return Refuse("too few", points);
    if (level + points > row->MaxPoints[step]) return Refuse("too many", points);
    if (!GrantsStatPoints(*row)) return Send(kStat, row->ID, points);
    _statPoints = points;
    i32 total = 0;
    for (i32 k = 1; k <= points; ++k) total += FormulaManager::GetValueInt(3, row->GetFormula(level + k - 1), k);
    _statSelectionWindow->Open(total);
  }
  void HandleClickAddStat(std::span<const i32> added) {
    auto* row = OpenStat();
    if (!row || !GrantsStatPoints(*row)) return Refuse("the stat is not open");
    Send(kStat, row->ID, _statPoints, added);
  }
  void HandleAdd(InPacket& p) {
    const u8 type = p.GetUInt8(), section = p.GetUInt8(), position = p.GetUInt8(), result = p.GetUInt8();
    if (result == 0) _tree.AddData(type, section, position, p.GetUInt8(), true);
    else ShowResult(result, p, 239, kRefusals);
    const bool same = type == _selected.Type && section == _selected.Section && position == _selected.Position;
    if (same && _isGrowing) SelectAgain();
  }

  SkillTreeMajesticManager& _tree = the<SkillTreeMajesticManager>();
  GrandTreeNodes _nodes;
  SkillTreeMajesticData _selected;
  i32 _statPoints = 0;  // that wait until they are spread over the stats
};
COMPONENT(UISkillTree4th, TreePanel, _statContent, _debuffWindow, _statTemplate, _statSelectionWindow, _debuff, _pitch,
          _statPitch, HandleClickDebuff)
}  // namespace
