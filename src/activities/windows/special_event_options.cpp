// The player chooses which options a reward will have: a selector for each, in groups.
#include "activities/windows/special_events.h"
#include "data/engine_extensions.h"
#include "engine/template/template.h"
#include "engine/ui/text.h"
#include "ui/kit_controls.h"
#include "ui/window.h"

namespace {
struct UISpecialEventOptionGroup : Component {
  Need<Text> _labelText;
};
COMPONENT(UISpecialEventOptionGroup, Component, _labelText)

struct UISpecialEventOption : Component {
  Need<UI::UISwitchSelect> _switchSelect;
  std::function<bool(i32 value)> IsTaken;  // by another row of its group

  void SetData(RewardOptionRow row) {
    _row = std::move(row);
    Show(ValueAt(_row.Chosen) == -1 ? -1 : _row.Chosen);
  }
  const std::string& Property() const { return _row.Property; }
  i32 GetValue() const { return ValueAt(_row.Chosen); }
  void onCreate() override {
    _switchSelect->onChange.on(this, [this](i32 place, const std::string&) { HandleValueChanged(place); });
  }

 private:
  i32 ValueAt(i32 place) const {
    return place >= 0 && size_t(place) < _row.Options.size() ? _row.Options[size_t(place)].Value : -1;
  }
  void Show(i32 place) {
    std::vector<std::string> labels;
    for (auto& o : _row.Options) labels.push_back(o.Label);
    _switchSelect->SetOptions(std::move(labels), _row.Chosen = place);
  }
  void HandleValueChanged(i32 place) {  // on to the next free one; where none is, it stays what it was
    const i32 count = i32(_row.Options.size()), step = _switchSelect->IsNext() ? 1 : count - 1;
    for (i32 tries = 0; tries < count; ++tries, place = (place + step) % count)
      if (!IsTaken || !IsTaken(ValueAt(place))) return Show(place);
    Show(_row.Chosen);
  }
  RewardOptionRow _row;
};
COMPONENT(UISpecialEventOption, Component, _switchSelect)

struct UISpecialEventOptionSelect : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _content;
  Need<Template> _optionTemplate, _optionGroupTemplate;

  void onCreate() override { the<SpecialEventNews>().OnBuildOptions.on(this, &UISpecialEventOptionSelect::HandleBuildOptions); }
  void HandleBuildOptions(const OptionRequest& request) {
    if (!request) return _window->Hide();
    EngineExtensions::DestroyChilds(_content.get());
    _rows.clear();
    if (!request->Item.GetItemInfo()) return;
    for (auto& group : GetRewardOptions(request->Item, request->StoredItem)) {
      Make<UISpecialEventOptionGroup>(*_optionGroupTemplate)._labelText->setId(group.Title);
      const size_t first = _rows.size(), end = first + group.Rows.size();
      for (auto& data : group.Rows) {
        auto& row = Make<UISpecialEventOption>(*_optionTemplate);
        if (group.IsDistinct)
          row.IsTaken = [this, first, end, self = _rows.size()](i32 value) {
            for (size_t i = first; i < end; ++i)
              if (i != self && _rows[i]->GetValue() == value) return true;
            return false;
          };
        row.SetData(std::move(data));
        _rows.push_back(&row);
      }
    }
    _window->Show();
  }
  void HandleClickAccept() {
    _window->Hide();
    ChosenOptions chosen;
    for (auto& row : _rows) chosen.emplace_back(row->Property(), row->GetValue());
    the<SpecialEventNews>().OnOptions.raise(chosen);
  }

 private:
  template <class T>
  T& Make(Template& t) {
    auto* made = t.make(_content.get())->get<T>();
    if (!made) throw std::runtime_error(str("template ", t.name, " has no component for an option"));
    return *made;
  }
  std::vector<Ref<UISpecialEventOption>> _rows;
};
COMPONENT(UISpecialEventOptionSelect, Component, _window, _content, _optionTemplate, _optionGroupTemplate, HandleClickAccept)
}  // namespace
