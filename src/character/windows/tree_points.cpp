// What the chosen node of a skill tree gives, and how many points go into it. The tree that is on screen gets the answer.
#include "character/character_manager.h"
#include "character/skill_tree_majestic_manager.h"
#include "character/tree_channels.h"
#include "data/database.h"
#include "engine/core/log.h"
#include "engine/ui/control.h"
#include "ui/extensions.h"
#include "ui/key_turn.h"
#include "ui/number_input.h"

namespace {
struct UISkillTreeAddPoints : Component {
  Need<SceneObject> _details, _hint, _pointsLayout, _buttonLayout;
  Need<Image> _icon;
  Need<Text> _titleText, _toolTipText;
  Need<UINumberInput> _pointsInput;
  Need<Button> _button;
  bool _isPreview = false;  // beside the trees of another character

  void onCreate() override {
    the<TreeEvents>().OnSelect.on(this, &UISkillTreeAddPoints::HandleSelectSkill);
    the<TreeEvents>().OnLeave.on(this, &UISkillTreeAddPoints::Hide);
    _pointsInput->onEndEdit.on(this, &UISkillTreeAddPoints::HandleValueChanged);
    // What was typed within the limits is no news to the input when the edit ends, but may be no whole step.
    _pointsInput->_numberInput->onEndEdit.on(this, [this](std::string) { HandleValueChanged(_pointsInput->Value()); });
    _pointsInput->onValidate.on(this, [this](bool valid) {
      if (!valid) _button->setInteractable(false);
    });
    const auto refresh = [this](auto...) { Refresh(); };
    auto& master = the<SkillTreeManager>();
    auto& grand = the<SkillTreeMajesticManager>();
    for (auto* points : {&master.OnUpdatePoints, &grand.OnUpdatePoints}) points->on(this, refresh);
    for (auto* data : {&master.OnUpdateData, &grand.OnUpdateData}) data->on(this, refresh);
    master.OnUpdateLevel.on(this, refresh);
    grand.OnAddData.on(this, refresh);
    _keys = &KeyTurn::On(*_details, KeyLayer::Window);
    _keys->onEnter.on(this, &UISkillTreeAddPoints::HandleClick);
    Hide();
  }
  void onDisable() override { Hide(); }
  void HandleClick() {
    if (!_button->usable()) return;  // Enter comes here, too
    const i32 points = i32(_pointsInput->Value());
    Hide();
    _hasAdded = true;
    the<TreeEvents>().OnAddPoints.raise(points);
  }

 private:
  struct Limits {
    i32 level = 0, required = 0, most = 0;
    bool open = false;  // the node may take points now
  };

  void HandleSelectSkill(const SkillTreeAddPoints& data) {
    if (!object->activeInHierarchy() || data.IsPreview != _isPreview) return;
    _data = data;
    _isAgain = std::exchange(_hasAdded, false);
    if (ShowLimits()) _pointsInput->SetValue(_limits.required, false, false);
    _details->setActive(true);
    _hint->setActive(false);
    ShowIcon();
    UpdateButton(_limits.required);
  }
  void Refresh() {  // it has grown since it was chosen, or what it needs has
    if (!_data || _isPreview) return;
    if (auto* entry = the<SkillTreeManager>().GetData(_data->Entry.ID)) _data->Entry = *entry;
    const i64 points = _pointsInput->Value();
    ShowLimits() ? HandleValueChanged(points) : UpdateButton(points);
  }
  bool ShowLimits() {  // false: it takes no more points
    _limits = _isPreview ? Limits() : Measure();
    const bool grows = _limits.required > 0 && _limits.level + _limits.required <= _limits.most;
    _pointsLayout->setActive(grows);
    _buttonLayout->setActive(grows && _limits.open);
    _keys->setEnabled(grows && _limits.open && !_isAgain);
    if (grows) {
      _pointsInput->SetAddValue(_limits.required);
      _pointsInput->SetRange(_limits.required, _limits.most - _limits.level);
    }
    return grows;
  }
  void Hide() {
    _data.reset();
    _details->setActive(false);
    _hint->setActive(true);
  }

  Limits Measure() const {
    const auto& d = *_data;
    auto& majestic = the<SkillTreeMajesticManager>();
    if (d.Type == d.Master)
      return {d.Entry.Level, d.Entry.Points, d.Entry.MaxLevel, the<SkillTreeManager>().IsSlotEnabled(d.Section, d.Position)};
    if (d.Type == d.Majestic) {
      auto* row = DatabaseManager::GetSkillTreeMajesticInfo(d.ClassID, d.Section, d.Position);
      if (!row) return {};
      return {majestic.GetLevel(0, d.Section, d.Position), row->RequiredPoints, row->MaxPoints,
              majestic.IsEnabled(d.Section, d.Position)};
    }
    auto* row = DatabaseManager::GetSkillTreeMajesticStat(d.ClassID, d.Section, d.Position);
    if (!row) return {};
    const i32 level = majestic.GetLevel(1, d.Section, d.Position);
    const size_t step = size_t(row->GetWorkingStep(level));
    if (step >= row->MaxPoints.size()) return {level, 0, level};
    return {level, row->RequiredPoints[step], row->MaxPoints[step], majestic.IsStatSlotEnabled(d.Section, d.Position)};
  }
  i32 Available() const {
    return _data->Type == SkillTreeAddPoints::Master ? the<SkillTreeManager>().GetPoints()
                                                     : the<SkillTreeMajesticManager>().GetPoints();
  }
  bool IsStep(i64 n) const { return _limits.required > 0 && n >= _limits.required && n % _limits.required == 0; }

  void HandleValueChanged(i64 n) {  // a corrected value comes back here
    if (!_data) return;
    if (_limits.level >= _limits.most) return UpdateButton(n);
    if (!IsStep(n)) _pointsInput->SetValue(_limits.required, true, false);
    else if (_limits.level + n > _limits.most) _pointsInput->SetValue(_limits.most - _limits.level, true, false);
    else UpdateButton(n);
  }
  void UpdateButton(i64 n) {
    _button->setInteractable(IsStep(n) && _limits.level + n <= _limits.most && n <= Available());
    ShowText(i32(n));
  }

  // The first line is the title. A heading stands right above its value; all else keeps a small gap.
  void ShowText(i32 added) {
    const std::string tip = Describe(added);
    const size_t end = std::min(tip.find('\n'), tip.size());
    _titleText->set(tip.substr(0, end));
    std::string body;
    bool afterColor = false, gap = false;
    for (sv rest = trimmed(sv(tip).substr(end)); !rest.empty();) {
      const size_t length = std::min(rest.find('\n'), rest.size());
      const sv line = rest.substr(0, length);
      const bool color = line.starts_with("<color");
      if (!line.empty()) {
        if (gap && (color || !afterColor)) body += "<size=40%> </size>\n";
        body += str(line, "\n");
        afterColor = color;
      }
      gap = line.empty();
      rest.remove_prefix(std::min(length + 1, rest.size()));
    }
    _toolTipText->set(body);
  }
  std::string Describe(i32 added) const {
    const auto& d = *_data;
    if (d.Type == d.Master) return the<SkillTreeManager>().BuildToolTip(d.Entry, added, d.IsPreview);
    const u8 type = d.Type == d.Stat;
    return the<SkillTreeMajesticManager>().BuildToolTip(d.ClassID, type, d.Section, d.Position,
                                                        d.IsPreview ? d.Level : _limits.level, added, d.IsPreview);
  }
  void ShowIcon() {
    const auto& d = *_data;
    i32 skill = d.Entry.ID;
    if (d.Type == d.Majestic)
      if (auto* row = DatabaseManager::GetSkillTreeMajesticInfo(d.ClassID, d.Section, d.Position)) skill = row->SkillID;
    if (d.Type == d.Stat)
      if (auto* row = DatabaseManager::GetSkillTreeMajesticStat(d.ClassID, d.Section, d.Position)) skill = row->SkillID;
    EngineExtensions::SetSkillIcon(*_icon, skill);
  }

  std::optional<SkillTreeAddPoints> _data;  // none: nothing is chosen
  Limits _limits;
  Ref<KeyTurn> _keys;
  bool _hasAdded = false, _isAgain = false;  // told again after an addition: an Enter is for the chat
};
COMPONENT(UISkillTreeAddPoints, Component, _details, _hint, _pointsLayout, _buttonLayout, _icon, _titleText, _toolTipText,
          _pointsInput, _button, _isPreview, HandleClick)
}  // namespace
