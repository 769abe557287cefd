// The master skill tree: three pages of four columns and nine rows.
#include "character/skill_tree_manager.h"
#include "character/windows/tree_panel.h"
#include "net/packet_receiver.h"

namespace {
struct UISkillTree : TreePanel {
  static constexpr i32 kPages = 3, kColumns = 4, kRows = 9;
  Vec2 _pitch;

  void onCreate() override {
    TreePanel::onCreate();
    for (i32 row = 0; row < kRows; ++row)
      for (i32 column = 0; column < kColumns; ++column) {
        auto* slot = _slots.emplace_back(MakeSlot(_skillContent.get(), {f32(column), f32(row)}, _pitch)).get();
        slot->_button->onClick.on(this, [this, slot] { Select(slot->Position); });
        slot->ToolTip = [this, slot] {
          auto* entry = _tree.GetData(slot->Section, slot->Position);
          return entry ? _tree.BuildToolTip(*entry, 0, false) : "";
        };
      }
    Follow(_tree, PacketCode::SKILL_TREE_RESET);
    _tree.OnUpdateData.on(this, [this] {
      Wait(false);
      UpdateList();
    });
    _tree.OnUpdateLevel.on(this, [this](u8, u8, u8) { UpdateList(); });
    kTreePointsAdd->OnEventRaised.on(this, &UISkillTree::HandleAddPoints);
    PacketReceiver::RegisterCallback(PacketCode::SKILL_TREE_ADD, this, &UISkillTree::HandleAdd);
  }
  void onEnable() override {
    if (_tree.GetData().empty()) OutPacket(PacketCode::SKILL_TREE_LIST).Send();
    TreePanel::onEnable();
  }

 private:
  i32 GetPoints() const override { return _tree.GetPoints(); }
  u8 PositionOf(size_t slot) const { return u8(_section * kColumns * kRows + i32(slot) + 1); }

  void UpdateList() override {
    _page->SetMaxPages(kPages);
    for (size_t i = 0; i < _slots.size(); ++i) {
      auto* entry = _tree.GetData(_section, PositionOf(i));
      _slots[i]->SetVisible(entry);
      if (!entry) continue;
      _slots[i]->Show(*entry);
      _slots[i]->SetEnabled(_tree.IsSlotEnabled(entry->Section, entry->Position));
    }
    _resetButton->setInteractable(_tree.AddedPoints() > 0);
  }
  void Select(u8 position) {
    auto* entry = _tree.GetData(_section, position);
    if (!entry || !DatabaseManager::GetSkillInfo(entry->ID)) return;
    for (auto& slot : _slots)
      if (slot->Section == _section && slot->Position == position) {
        _position = position;
        return Choose(slot.get(), {.Type = SkillTreeAddPoints::Master, .Level = entry->Level, .Entry = *entry});
      }
  }
  void HandleAddPoints(i32 points) {
    if (!object->activeInHierarchy() || !_tree.IsSlotEnabled(_section, _position)) return;
    auto* entry = _tree.GetData(_section, _position);
    if (points < entry->Points || entry->Level + points > entry->MaxLevel || points > _tree.GetPoints()) return;
    Wait(true);
    OutPacket(PacketCode::SKILL_TREE_ADD).AddUInt8(_section).AddUInt8(_position).AddInt32(points).Send();
  }
  void HandleAdd(InPacket& p) {
    Wait(false);
    const u8 section = p.GetUInt8(), position = p.GetUInt8(), result = p.GetUInt8();
    if (result == 0) _tree.UpdateLevel(section, position, p.GetUInt8());
    else TellRefusal(result);
    if (object->activeInHierarchy() && section == _section && position == _position) Select(position);  // for more points
  }

  SkillTreeManager& _tree = the<SkillTreeManager>();
  std::vector<Ref<UISkillTreeSlot>> _slots;  // row by row
  u8 _position = 0;                          // chosen last
};
COMPONENT(UISkillTree, TreePanel, _pitch)
}  // namespace
