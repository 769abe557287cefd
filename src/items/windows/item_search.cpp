// Finds items by what is typed, and the rows of a list of which one is chosen.
#include "data/language.h"
#include "items/item_filter.h"
#include "ui/choice_row.h"

namespace {
struct UiItemInputIdentifier : Component {
  Need<ListIntChannelSO> _findItemIndexEvent;
  void FindIdInText(const std::string& text) { _findItemIndexEvent->RaiseEvent(FindItemsByName(text)); }
};
COMPONENT(UiItemInputIdentifier, Component, _findItemIndexEvent, FindIdInText)

struct UIItemFilterV2Component : UIChoiceRow {
  Need<Text> _nameText;
  Need<IntEventChannelSO> _selectItemFilterEvent;
  void UpdateView(UIScrollViewItem& i) override {
    auto& item = static_cast<ItemFilterModel&>(i);
    _id = item.Id;
    _nameText->set(LanguageManager::GetText(LanguageFile::ItemName, _id));
    ShowChoice(item.IsOn);
  }

 private:
  void HandleChoice(bool on) override {
    if (on) _selectItemFilterEvent->RaiseEvent(_id);
  }
  i32 _id = 0;
};
COMPONENT(UIItemFilterV2Component, UIChoiceRow, _nameText, _selectItemFilterEvent)
}  // namespace
