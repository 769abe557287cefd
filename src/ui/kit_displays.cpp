#include "ui/kit_displays.h"

#include "data/composite_format.h"
#include "engine/core/log.h"
#include "engine/platform/input.h"
#include "ui/key_turn.h"
#include "ui/kit_controls.h"
#include "ui/window.h"

namespace UI {

COMPONENT(UISelectField, Toggle, m_Options, m_SelectedItem, m_Label, m_ListTemplate, m_RowTemplate, m_Direction,
          m_ListAnimationType, scrollHeight)
COMPONENT(UISelectRow, Component, label, button)
COMPONENT(UIStepBar, Component, m_StepsCount, m_CurrentStep, m_FillImage, m_StepsGrid, m_BubbleRect, m_BubbleText,
          m_SeparatorSprite, m_SeparatorSpriteActive, m_OverrideFillList)
COMPONENT(UIBulletBar, Component, m_BarType, m_BulletSprite, m_BulletSpriteActive, m_BulletCount, m_AngleMin, m_AngleMax,
          m_Distance, m_FillAmount, m_InvertFill)
COMPONENT(UIPagination, Component, m_PagesContainer, m_ButtonPrev, m_ButtonNext, m_LabelText, m_LabelActiveColor)
COMPONENT(UIToggle_OnOff, PointerTarget, m_Toggle, m_TextOn, m_TextOff, m_Transition, m_Target, m_PressOverlay, m_ActiveSprite,
          m_InactivePosition, m_ActivePosition, m_InstaOut)
COMPONENT(UISliderDisplayValue, Component, m_slider, m_Text, m_Display, m_Format, m_Append)
COMPONENT(UITextSetValue, Component, m_Text, floatFormat, SetFloat)
COMPONENT(UIInputCaretOffset, Component, m_Offset)
COMPONENT(UIInputEvent, Component, m_InputName, m_OnButton, m_OnButtonDown, m_OnButtonUp)

static SceneObject* child(SceneObject* parent, std::string name, Vec2 anchor, Vec2 size) {  // pivot in its middle
  auto* o = new SceneObject(std::move(name));
  o->setParent(parent);
  Rect* r = o->add<Rect>();
  r->setAnchor({anchor, anchor});
  r->setPivot({0.5f, 0.5f});
  r->setSize(size);
  return o;
}
static Image* picture(SceneObject* o, const Ref<Sprite>& sprite) {
  auto* image = o->add<Image>();
  image->hits = false;
  image->setSprite(sprite);
  return image;
}

// ---- UISelectField ------------------------------------------------------------------------------------------------
void UISelectField::onCreate() {
  m_Label->set(m_SelectedItem);
  onValueChanged.on(this, [this](bool on) { on ? Open() : Close(); });
}
void UISelectField::onDisable() {
  Close();
  Toggle::onDisable();
}
i32 UISelectField::selectedOptionIndex() const { return placeOf(m_Options, m_SelectedItem, _place); }
void UISelectField::setOptions(std::vector<std::string> all) {
  Close();
  m_Options = std::move(all);
}
void UISelectField::SelectOption(sv s) {
  if (s != m_SelectedItem) Choose(size_t(std::ranges::find(m_Options, s) - m_Options.begin()));
}
void UISelectField::Choose(size_t i) {
  Close();
  if (i >= m_Options.size() || i32(i) == selectedOptionIndex()) return;
  _place = i32(i);
  m_SelectedItem = m_Options[i];
  m_Label->set(m_SelectedItem);
  onChange.raise(_place, m_SelectedItem);
}
void UISelectField::Open() {
  SceneObject* canvas = UIUtility::CanvasAbove(object);
  Rect* place = Rect::of(canvas);
  if (!place || m_List || m_Options.empty()) return;
  m_Blocker = new SceneObject("UISelectField - Blocker");  // a click beside the list closes it
  m_Blocker->setParent(canvas);
  m_Blocker->add<Rect>()->setAnchor({{0, 0}, {1, 1}});
  m_Blocker->add<Image>()->setColor({0, 0, 0, 0});
  m_Blocker->add<Button>()->onClick.on(this, &UISelectField::Close);

  m_List = m_ListTemplate->make(canvas);
  m_List->name = "UISelectField - List";
  KeyTurn::On(*m_List, KeyLayer::Menu).onEscape.on(this, &UISelectField::Close);
  SceneObject* rows = m_List->find("options");
  if (!rows) throw std::runtime_error(str("template ", m_ListTemplate->name, " has no element \"options\""));
  if (auto* back = m_List->find("background")) back->get<Graphic>()->setColor(listBackgroundColor);
  f32 height = 0;
  for (size_t i = 0; i < m_Options.size(); ++i) {
    if (i > 0 && listSeparatorColor.a > 0) {
      constexpr Vec2 kLine{404, 2};
      picture(child(rows, str("Separator ", i), {0.5f, 0.5f}, kLine), {})->setColor(listSeparatorColor);
      height += kLine.y;
    }
    SceneObject* o = m_RowTemplate->make(rows);
    o->name = str("Option ", i);
    auto* row = o->get<UISelectRow>();
    if (!row) throw std::runtime_error(str("template ", m_RowTemplate->name, " is no UISelectRow"));
    row->label->set(m_Options[i]);
    row->button->onClick.on(this, [this, i] { Choose(i); });
    height += Rect::of(o)->extent().y;
  }
  Vec2 corner[4];
  Rect::of(object)->corners(corner);
  Vec2 low = place->toLocal(corner[0]) - place->box().min, high = place->toLocal(corner[1]) - place->box().min;
  f32 shown = std::min(height + 16, scrollHeight);
  bool up = m_Direction == Direction::Up || (m_Direction == Direction::Auto && low.y < shown);
  Rect* r = Rect::of(m_List.get());
  r->setAnchor({{0, 0}, {0, 0}});
  r->setPivot({0, up ? 0.f : 1.f});
  r->setAt(up ? high : low);
  r->setSize({corner[3].x - corner[0].x, shown});
  UIUtility::BringToFront(m_Blocker.get());
  UIUtility::BringToFront(m_List.get());
  if (auto* group = m_List->get<CanvasGroup>(); group && m_ListAnimationType != ListAnimationType::None)
    _fade.start(*this, {.seconds = 0.1f, .unscaled = true, .changed = [g = Ref<CanvasGroup>(group)](f32 a) {
                          if (g) g->setAlpha(a);
                        }});
}
void UISelectField::Close() {
  _fade.stop();
  if (m_Blocker) destroy(m_Blocker.get());
  if (m_List) destroy(m_List.get());
  m_Blocker = m_List = nullptr;
  set(false, false);
}

// ---- UIStepBar ----------------------------------------------------------------------------------------------------
f32 UIStepBar::Amount() const {
  for (auto& o : m_OverrideFillList)
    if (o.index == m_CurrentStep) return o.amount;
  return m_StepsCount > 0 ? f32(m_CurrentStep) / f32(m_StepsCount) : 0;
}
void UIStepBar::SetStep(i32 s) {
  m_CurrentStep = std::clamp(s, 0, std::max(m_StepsCount, 0));
  f32 amount = Amount();
  if (m_FillImage->filled == Image::Fill::None) m_FillImage->filled = Image::Fill::Right;
  m_FillImage->setFill(amount);
  if (m_StepsGrid)
    for (size_t i = 0; i < m_StepsGrid->children().size(); ++i)
      if (auto* mark = m_StepsGrid->children()[i]->get<Image>())
        mark->setSprite(i32(i) < m_CurrentStep ? m_SeparatorSpriteActive : m_SeparatorSprite);
  if (Rect* bubble = Rect::of(m_BubbleRect.get())) {
    bubble->object->setActive(m_CurrentStep > 0);
    bubble->setAnchor({{amount, bubble->anchor.min.y}, {amount, bubble->anchor.max.y}});
  }
  if (m_BubbleText) m_BubbleText->set(str(m_CurrentStep));
}
void UIStepBar::onEnable() {
  if (m_StepsGrid && m_StepsGrid->children().empty())
    for (i32 i = 1; i < std::min(m_StepsCount, 100); ++i)
      picture(child(m_StepsGrid.get(), str("Separator ", i), {f32(i) / f32(m_StepsCount), 0.5f}, {16, 16}), m_SeparatorSprite);
  SetStep(m_CurrentStep);
}

// ---- UIBulletBar --------------------------------------------------------------------------------------------------
void UIBulletBar::onEnable() {
  if (!m_BulletSprite || !m_BulletSpriteActive) {
    log(Log::Warning, "The Bullet Bar script on game object ", object->name,
        " requires that both bullet sprites are assigned to work.");
    return setEnabled(false);
  }
  if (m_Fills.empty()) Construct();
  SetFillAmount(m_FillAmount);
}
void UIBulletBar::Construct() {
  SceneObject* all = child(object, "Bullets", {0.5f, 0.5f}, Rect::of(object)->extent());
  i32 count = std::clamp(m_BulletCount, 1, 200);
  for (i32 i = 0; i < count; ++i) {
    f32 along = (f32(i) + 0.5f) / f32(count);
    Vec2 anchor = m_BarType == BarType::Horizontal ? Vec2{along, 0.5f}
                  : m_BarType == BarType::Vertical ? Vec2{0.5f, along}
                                                   : Vec2{0.5f, 0.5f};
    SceneObject* bullet = child(all, str("Bullet ", i), anchor, m_BulletSprite->size);
    if (m_BarType == BarType::Radial) {
      f32 angle = mix(m_AngleMin, m_AngleMax, f32(i) / f32(count)) * kDegrees;
      Rect::of(bullet)->setAt(Vec2{std::sin(angle), std::cos(angle)} * m_Distance);
    }
    picture(bullet, m_BulletSprite);
    SceneObject* fill = child(bullet, "Fill", {0.5f, 0.5f}, m_BulletSpriteActive->size);
    picture(fill, m_BulletSpriteActive);
    m_Fills.push_back(fill);
  }
}
void UIBulletBar::SetFillAmount(f32 v) {
  m_FillAmount = clamp01(v);
  size_t count = m_Fills.size();
  for (size_t i = 0; i < count; ++i) {
    size_t from = m_InvertFill ? count - 1 - i : i;
    if (m_Fills[i]) m_Fills[i]->setActive(m_FillAmount > 0 && f32(from) / f32(count) <= m_FillAmount);
  }
}

// ---- UIPagination -------------------------------------------------------------------------------------------------
void UIPagination::onFirstFrame() {
  auto& pages = m_PagesContainer->children();
  auto first = std::find_if(pages.begin(), pages.end(), [](auto* p) { return p->active(); });
  m_ActivePage = first == pages.end() ? 0 : size_t(first - pages.begin());
  if (m_ButtonPrev) m_ButtonPrev->onClick.on(this, &UIPagination::OnPrevClick);
  if (m_ButtonNext) m_ButtonNext->onClick.on(this, &UIPagination::OnNextClick);
  Turn(0);
}
void UIPagination::Turn(i32 by) {
  auto& pages = m_PagesContainer->children();
  if (pages.empty()) return;
  m_ActivePage = (m_ActivePage + pages.size() + size_t(i64(by))) % pages.size();
  for (size_t i = 0; i < pages.size(); ++i) pages[i]->setActive(i == m_ActivePage);
  if (m_LabelText)
    m_LabelText->set(str("<color=#", m_LabelActiveColor.hex(true), ">", m_ActivePage + 1, "</color> / ", pages.size()));
}

// ---- small ones ---------------------------------------------------------------------------------------------------
void UIToggle_OnOff::onEnable() {
  m_Toggle->onValueChanged.off(this);
  m_Toggle->onValueChanged.on(this, &UIToggle_OnOff::OnValueChanged);
  if (m_PressOverlay) m_PressOverlay->fade({1, 1, 1, 0}, 0);
  OnValueChanged(m_Toggle->isOn);
}
void UIToggle_OnOff::OnValueChanged(bool on) {
  if (m_TextOn) m_TextOn->object->setActive(on);
  if (m_TextOff) m_TextOff->object->setActive(!on);
  if (!m_Target) return;
  if (m_Transition == Transition::SpriteSwap) return m_Target->setOverride(on ? m_ActiveSprite : Ref<Sprite>());
  for (auto& moved : {m_Target, m_PressOverlay})
    if (moved) Rect::of(moved->object)->setAt(on ? m_ActivePosition : m_InactivePosition);
}
void UIToggle_OnOff::onPointerDown(PointerEvent& e) {
  m_Toggle->onPointerDown(e);  // both stand on one object: the first one takes the press
  if (m_PressOverlay && e.button == PointerButton::Left) m_PressOverlay->fade({}, 0.1f);
}
void UIToggle_OnOff::onPointerUp(PointerEvent& e) {
  m_Toggle->onPointerUp(e);
  if (m_PressOverlay) m_PressOverlay->fade({1, 1, 1, 0}, m_InstaOut ? 0 : 0.1f);
}

void UISliderDisplayValue::onEnable() {
  m_slider->onValueChanged.on(this, &UISliderDisplayValue::SetValue);
  SetValue(m_slider->value);
}
void UISliderDisplayValue::onDisable() {
  if (m_slider) m_slider->onValueChanged.off(this);
}
void UISliderDisplayValue::SetValue(f32 v) {
  m_Text->set(formatted("{0:" + m_Format + "}", m_Display == DisplayValue::Raw ? v : v * 100) + m_Append);
}
void UITextSetValue::SetFloat(f32 v) { m_Text->set(formatted("{0:" + floatFormat + "}", v)); }
void UIInputCaretOffset::onCreate() {
  if (auto* field = object->get<InputField>()) field->caretOffset = m_Offset;
}
void UIInputEvent::onFrame() {
  auto& input = the<Input>();
  if (input.held(m_InputName)) m_OnButton.raise();
  if (input.pressed(m_InputName)) m_OnButtonDown.raise();
  if (input.released(m_InputName)) m_OnButtonUp.raise();
}

}  // namespace UI
