// The master skill tree: three pages of four columns and nine rows.
#include "character/windows/tree_nodes.h"
#include "character/windows/tree_panel.h"
#include "net/packet_receiver.h"

namespace {
struct UISkillTree : TreePanel {
  Vec2 _pitch;

  void onCreate() override {
    TreePanel::onCreate();
    _nodes.Make(*_slotTemplate, *_skillContent, _pitch);
    for (auto& slot : _nodes.slots) {
      slot->_button->onClick.on(this, [this, slot] { Select(slot->Position); });
      slot->ToolTip = [this, slot] {
        auto* entry = _tree.GetData(slot->Section, slot->Position);
        return entry ? _tree.BuildToolTip(*entry, 0, false) : "";
      };
    }
    Follow(_tree, PacketCode::SKILL_TREE_RESET);
    _tree.OnUpdateLevel.on(this, [this](u8, u8, u8) { UpdateList(); });
    the<TreeEvents>().OnAddPoints.on(this, &UISkillTree::HandleAddPoints);
    _add.Listen(PacketCode::SKILL_TREE_ADD, this, &UISkillTree::HandleAdd);
  }
  void onEnable() override {
    if (_tree.GetData().empty()) OutPacket(PacketCode::SKILL_TREE_LIST).Send();
    TreePanel::onEnable();
  }

 private:
  i32 GetPoints() const override { return _tree.GetPoints(); }

  void UpdateList() override {
    _page->SetMaxPages(MasterTreeNodes::kPages);
    _closed->setActive(_tree.GetData().empty());
    _nodes.Show(_tree, _section, [this](auto& entry) { return _tree.IsSlotEnabled(entry.Section, entry.Position); });
    _resetButton->setInteractable(_tree.AddedPoints() > 0);
  }
  void SelectAgain() override { Select(_position); }
  void Select(u8 position) {
    auto* entry = _tree.GetData(_section, position);
    if (!entry || !DatabaseManager::GetSkillInfo(entry->ID)) return;
    auto* slot = _nodes.At(_section, position);
    if (!slot) return;
    _position = position;
    Choose(slot, {.Type = SkillTreeAddPoints::Master, .Level = entry->Level, .Entry = *entry});
  }
  void HandleAddPoints(i32 points) {
    if (!object->activeInHierarchy() || !_tree.IsSlotEnabled(_section, _position)) return;
    auto* entry = _tree.GetData(_section, _position);
    if (points < entry->Points || entry->Level + points > entry->MaxLevel || points > _tree.GetPoints()) return;
    _isGrowing = _add.Send(OutPacket(PacketCode::SKILL_TREE_ADD).AddUInt8(_section).AddUInt8(_position).AddInt32(points));
  }
  void HandleAdd(InPacket& p) {
    const u8 section = p.GetUInt8(), position = p.GetUInt8(), result = p.GetUInt8();
    if (result == 0) _tree.UpdateLevel(section, position, p.GetUInt8());
    else ShowResult(result, p, 239, kRefusals);
    if (_isGrowing) SelectAgain();
  }

  SkillTreeManager& _tree = the<SkillTreeManager>();
  MasterTreeNodes _nodes;
  u8 _position = 0;  // chosen last
};
COMPONENT(UISkillTree, TreePanel, _pitch)
}  // namespace
