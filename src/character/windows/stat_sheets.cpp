// Everything that the server reckons for the character: two lists a page. The server says which rows there are.
#include "character/character_manager.h"
#include "data/composite_format.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "ui/language_listener.h"
#include "ui/pool.h"
#include "ui/tooltip.h"

namespace {
const std::string& nameOf(const StatData& row) {
  return LanguageManager::GetText(LanguageFile::CharacterStatToolTip, row.ToolTipId);
}
std::string valueOf(const StatData& row) {
  if (row.Value1 == 0 && row.Value2 == 0) return "-";
  const i32 a = saturate<i32>(row.Value1), b = saturate<i32>(row.Value2);
  switch (row.Type) {
    case StatData::Whole: return formatted(row.Value, a);
    case StatData::TwoWhole: return formatted(row.Value, a, b);
    case StatData::Real: return formatted(row.Value, row.Value1);
    default: return "";
  }
}

// One part of a row's value, as the row writes it; where it writes two, the number alone.
std::string partOf(const StatData& row, f32 value) {
  return row.Type == StatData::TwoWhole ? formatted("{0}", value) : formatted(row.Value, value);
}

struct UIStatDetail : PointerTarget {
  Need<Text> _nameText, _valueText;
  Need<SceneObject> _warning;  // part of it goes to another row

  void SetData(const StatData& row) {
    _section = row.Section, _id = row.Id;
    _nameText->set(nameOf(row));
    _nameText->setColor(ItemColorType::GetColor(row.Color));
    _valueText->setColor(ItemColorType::GetColor(row.ValueColor));
    SetValue(row);
    ShowTransfer();
  }
  void SetValue(const StatData& row) { _valueText->set(valueOf(row)); }
  void ShowTransfer() { _warning->setActive(the<CharacterManager>().GetStatTransferData(_section, _id)); }

  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override {
    auto& me = the<CharacterManager>();
    auto* tip = UIToolTipManager::Instance();
    auto* rule = me.GetStatTransferData(_section, _id);
    auto* own = rule ? me.GetStatData(_section, _id) : nullptr;
    auto* receiver = rule ? me.GetStatData(_section, rule->SubId) : nullptr;
    if (!tip || !own || !receiver || tip->CurrentParent() == object) return;
    tip->CreateToolTip(object, false);
    tip->SetText(MyUtil::BuildString(1305, nameOf(*own), partOf(*own, f32(rule->Limit)), nameOf(*receiver), rule->TransferRate,
                                     partOf(*receiver, f32(rule->Transfer))));
  }
  void onPointerUp(PointerEvent&) override {
    if (auto* tip = UIToolTipManager::Instance()) tip->DestroyToolTip(object);
  }

 private:
  i32 _section = 0, _id = 0;
};
COMPONENT(UIStatDetail, PointerTarget, _nameText, _valueText, _warning)

struct StatSheet : Component {
  i32 FirstSection = 0;                      // of the first list; the next one is that of the second
  std::vector<Ref<ScrollView>> _scrollRect;  // two
  Need<UIPool> _rowPool;

  void onCreate() override {
    auto& me = the<CharacterManager>();
    me.OnUpdateStatList.on(this, &StatSheet::Fill);
    me.OnUpdateStatValue.on(this, [this, &me](i32 section, i32 id) {
      auto* row = Find(section, id);
      if (auto* data = me.GetStatData(section, id); row && data) row->SetValue(*data);
    });
    me.OnUpdateStatTransferValue.on(this, [this] {
      for (auto& [key, row] : _stats) row->ShowTransfer();
    });
    FollowLanguage(this, [this] { Fill(); });
    Fill();
  }

 private:
  void Fill() {
    _stats.clear();
    for (auto& list : _scrollRect) _rowPool->AddAll(list.get());
    for (auto& data : the<CharacterManager>().StatDataList()) {
      const i32 list = data.Section - FirstSection;
      if (list < 0 || list >= i32(_scrollRect.size()) || Find(data.Section, data.Id)) continue;
      auto* row = _rowPool->Get<UIStatDetail>(_scrollRect[size_t(list)].get());
      if (!row) return;
      row->SetData(data);
      _stats[{data.Section, data.Id}] = row;
    }
  }
  UIStatDetail* Find(i32 section, i32 id) const {
    auto at = _stats.find({section, id});
    return at == _stats.end() ? nullptr : at->second.get();
  }
  std::map<std::pair<i32, i32>, Ref<UIStatDetail>> _stats;  // by section and id
};
struct UIDetailedStats : StatSheet {};
struct UIElementalStats : StatSheet {
  UIElementalStats() { FirstSection = 2; }
};
COMPONENT(StatSheet, Component, _scrollRect, _rowPool)
COMPONENT(UIDetailedStats, StatSheet)
COMPONENT(UIElementalStats, StatSheet)
}  // namespace
