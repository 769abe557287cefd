#include "ui/slot_base.h"

#include "data/element_attribute.h"
#include "engine/animation/animator.h"
#include "engine/animation/controller.h"
#include "engine/core/client.h"
#include "engine/platform/input.h"
#include "ui/tooltip.h"
#include "ui/window.h"

COMPONENT(UISlotBase, PointerTarget, iconGraphic, m_FrameProperty, m_EmptyIcon, m_ElementalAttribute, m_Padlock, m_CloneTarget,
          m_textID, m_TextTarget, m_useParentElement, m_DragAndDropEnabled, m_IsStatic, m_AllowThrowAway, _toolTipEnabled,
          m_DragKeyModifier, m_DragStart, hoverTransition, hoverTargetGraphic, hoverNormalColor, hoverHighlightColor,
          hoverTransitionDuration, hoverOverrideSprite, hoverNormalTrigger, hoverHighlightTrigger, pressTransition,
          pressTargetGraphic, pressNormalColor, pressPressColor, pressTransitionDuration, pressOverrideSprite, pressNormalTrigger,
          pressPressTrigger, m_PressTransitionInstaOut, m_PressForceHoverNormal, m_ID)

namespace {
struct Dragging {  // the<Dragging>()
  Ref<UISlotBase> slot;
};
template <class T>
void setShown(const Ref<T>& part, bool shown) {
  if (part) part->object->setActive(shown);
}
void label(const Ref<Text>& t, std::string s) {
  if (!t) return;
  t->object->setActive(!s.empty());
  t->set(std::move(s));
}
constexpr Color kGrey{0.5f, 0.5f, 0.5f, 1}, kWhite{1, 1, 1, 1};
}  // namespace

UISlotBase* UISlotBase::DraggingSlot() { return the<Dragging>().slot.get(); }
void UISlotBase::StopDragging() {
  if (UISlotBase* s = DraggingSlot()) the<Pointers>().endDrag(s->object);
}

// ---- content ------------------------------------------------------------------------------------------------------
Ref<Sprite> UISlotBase::GetIconSprite() const {
  auto* image = dynamic_cast<Image*>(iconGraphic.get());
  return image ? image->sprite : Ref<Sprite>();
}
Ref<Texture> UISlotBase::GetIconTexture() const {
  auto* image = dynamic_cast<RawImage*>(iconGraphic.get());
  return image ? image->texture : Ref<Texture>();
}
void UISlotBase::SetIcon(Ref<Sprite> s) {
  auto* image = dynamic_cast<Image*>(iconGraphic.get());
  if (!image) return;
  image->setSprite(s);
  setShown(iconGraphic, bool(s));
}
void UISlotBase::SetIcon(Ref<Texture> t) {
  auto* image = dynamic_cast<RawImage*>(iconGraphic.get());
  if (!image) return;
  image->setTexture(t);
  setShown(iconGraphic, bool(t));
}
void UISlotBase::ClearIcon() {
  SetIcon(Ref<Sprite>());
  SetIcon(Ref<Texture>());
}
void UISlotBase::SetIconMaterial(Ref<Material> m) {
  if (iconGraphic) iconGraphic->setMaterial(m);
}
bool UISlotBase::Assign(Ref<Sprite> s) {
  if (!s) return false;
  SetIcon(s);
  SetEmptyIcon(false);
  return true;
}
bool UISlotBase::Assign(Ref<Texture> t) {
  if (!t) return false;
  SetIcon(t);
  SetEmptyIcon(false);
  return true;
}
bool UISlotBase::Assign(UISlotBase& source) { return Assign(source.GetIconSprite()) || Assign(source.GetIconTexture()); }
void UISlotBase::Unassign() {
  if (auto* tips = UIToolTipManager::Instance()) tips->DestroyToolTip(object);
  ClearIcon();
  label(m_TextTarget, "");
  SetFrameColor(kWhite.withAlpha(0));
  SetBusy(false);
  SetEmptyIcon(true);
  SetElementalAttribute(0);
  SetPadlock(false);
}
void UISlotBase::SetEmptyIcon(bool on) { setShown(m_EmptyIcon, on); }
void UISlotBase::SetTextID(std::string s) { label(m_textID, std::move(s)); }
void UISlotBase::SetTextTarget(std::string s) { label(m_TextTarget, std::move(s)); }
void UISlotBase::SetTextTargetColor(Color c) {
  if (m_TextTarget) m_TextTarget->setColor(c);
}
void UISlotBase::SetFrameColor(Color c) {
  if (m_FrameProperty) m_FrameProperty->setColor(c);
  SetFrameColor(c.a != 0);
}
void UISlotBase::SetFrameColor(bool shown) { setShown(m_FrameProperty, shown); }
void UISlotBase::SetElementalAttribute(i32 element) {
  if (!m_ElementalAttribute) return;
  Ref<Sprite> mark = the<ElementMarks>().Find(element);
  m_ElementalAttribute->setSprite(mark);
  m_ElementalAttribute->setColor(kWhite.withAlpha(mark ? 1 : 0));
  SceneObject* o = m_ElementalAttribute->object;
  (m_useParentElement && o->parent() ? o->parent() : o)->setActive(bool(mark));
}
void UISlotBase::SetElementalAttributeStatus(bool on) {
  if (m_ElementalAttribute && m_ElementalAttribute->sprite) m_ElementalAttribute->setColor(on ? kWhite : kGrey);
}
void UISlotBase::SetPadlock(bool on) { setShown(m_Padlock, on); }

void UISlotBase::SetBusy(bool value, bool timer) {
  if (value && timer && !_busyRoutine.running()) {  // hidden ones recover when they are shown
    _busyEnds = true;
    if (object->activeInHierarchy()) _busyRoutine = start(BusyC());
  }
  if (value == m_IsBusy) return;
  m_IsBusy = value;
  if (!value) {
    _busyRoutine.stop();
    _busyEnds = false;
  }
  if (!iconGraphic) return;
  if (value) m_OriginalColor = iconGraphic->color;
  iconGraphic->setColor(value ? kGrey : m_OriginalColor);
}
Routine UISlotBase::BusyC() {
  co_await seconds(1);
  SetBusy(false);
}

// ---- looks --------------------------------------------------------------------------------------------------------
void UISlotBase::EvaluateAndTransitionHoveredState(bool instant) {
  if (!isRunning() || !hoverTargetGraphic || !hoverTargetGraphic->object->activeInHierarchy()) return;
  bool lit = isPointerInside && !(m_PressForceHoverNormal && isPointerDown);
  switch (hoverTransition) {
    case Transition::None: break;
    case Transition::ColorTint:
      return StartColorTween(hoverTargetGraphic.get(), lit ? hoverHighlightColor : hoverNormalColor,
                             instant ? 0 : hoverTransitionDuration);
    case Transition::SpriteSwap: return DoSpriteSwap(hoverTargetGraphic.get(), lit ? hoverOverrideSprite : Ref<Sprite>());
    case Transition::Animation:
      return TriggerAnimation(hoverTargetGraphic.get(), lit ? hoverHighlightTrigger : hoverNormalTrigger);
  }
}
void UISlotBase::EvaluateAndTransitionPressedState(bool instant) {
  if (!isRunning()) return;
  if (pressTargetGraphic && pressTargetGraphic->object->activeInHierarchy()) switch (pressTransition) {
      case Transition::None: break;
      case Transition::ColorTint:
        StartColorTween(pressTargetGraphic.get(), isPointerDown ? pressPressColor : pressNormalColor,
                        instant ? 0 : pressTransitionDuration);
        break;
      case Transition::SpriteSwap:
        DoSpriteSwap(pressTargetGraphic.get(), isPointerDown ? pressOverrideSprite : Ref<Sprite>());
        break;
      case Transition::Animation:
        TriggerAnimation(pressTargetGraphic.get(), isPointerDown ? pressPressTrigger : pressNormalTrigger);
        break;
    }
  if (m_PressForceHoverNormal) EvaluateAndTransitionHoveredState(false);
}
void UISlotBase::StartColorTween(Graphic* g, Color to, f32 duration) {
  if (g) g->fade(to, duration);
}
void UISlotBase::DoSpriteSwap(Graphic* g, Ref<Sprite> s) {
  if (auto* image = dynamic_cast<Image*>(g)) image->setOverride(s);
}
void UISlotBase::TriggerAnimation(Graphic* g, const std::string& trigger) {
  auto* a = g->object->get<Animator>();
  if (a && a->isEnabled() && a->controller && !trigger.empty()) a->switchTo(stateHash(trigger));
}
void UISlotBase::onFirstFrame() {
  if (!IsAssigned()) setShown(iconGraphic, false);
}
void UISlotBase::onEnable() {
  if (_busyEnds && !_busyRoutine.running()) SetBusy(false);  // it was hidden meanwhile
  EvaluateAndTransitionHoveredState(true);
  EvaluateAndTransitionPressedState(true);
}
void UISlotBase::onDisable() {
  isPointerDown = isPointerInside = false;
  if (DraggingSlot() == this) EndDragging();
}
void UISlotBase::onDestroy() {
  if (DraggingSlot() == this) the<Dragging>().slot = {};
}
void UISlotBase::onPointerEnter(PointerEvent&) {
  if (_toolTipEnabled && IsAssigned()) BuildToolTip();
  isPointerInside = true;
  if (!m_IsBusy) EvaluateAndTransitionHoveredState(false);
}
void UISlotBase::onPointerExit(PointerEvent&) {
  isPointerInside = false;
  EvaluateAndTransitionHoveredState(false);
  if (auto* tips = UIToolTipManager::Instance(); tips && _toolTipEnabled) tips->DestroyToolTip(object);
}
void UISlotBase::onPointerDown(PointerEvent&) {
  if (m_IsBusy) return;
  isPointerDown = true;
  EvaluateAndTransitionPressedState(false);
}
void UISlotBase::onPointerUp(PointerEvent&) {
  isPointerDown = false;
  EvaluateAndTransitionPressedState(m_PressTransitionInstaOut);
}

// ---- drag and drop ------------------------------------------------------------------------------------------------
bool UISlotBase::DragKeyModifierIsDown() const {
  static constexpr Key keys[][2] = {{Key::None, Key::None},
                                    {Key::LeftControl, Key::RightControl},
                                    {Key::LeftAlt, Key::RightAlt},
                                    {Key::LeftShift, Key::RightShift}};
  auto& k = keys[size_t(m_DragKeyModifier)];
  return m_DragKeyModifier == DragKeyModifier::None || the<Input>().held(k[0]) || the<Input>().held(k[1]);
}
void UISlotBase::onBeginDrag(PointerEvent& e) {
  if (IsDraggingSlot()) return;  // another finger or button has one: its picture would stay
  if (!enabled || !IsAssigned() || !m_DragAndDropEnabled || !DragKeyModifierIsDown()) return;
  m_DragHasBegan = true;
  m_DropPreformed = false;
  the<Dragging>().slot = this;
  CreateTemporaryIcon(e);
}
void UISlotBase::CreateTemporaryIcon(const PointerEvent& e) {
  SceneObject* source = m_CloneTarget ? m_CloneTarget.get() : iconGraphic ? iconGraphic->object : nullptr;
  SceneObject* canvas = nullptr;  // the outermost: the picture may leave its window
  for (auto* o = object; o; o = o->parent())
    if (o->get<Canvas>()) canvas = o;
  if (!source || !canvas) return;
  Vec2 size = Rect::of(source)->extent();
  SceneObject* copy = copyTree(source, canvas);
  copy->setLocalScale({1, 1, 1});
  copy->getOrAdd<CanvasGroup>()->ignoreHits = true;
  if (!copy->get<Canvas>()) copy->add<Canvas>();  // the canvas below stays as it is while the picture moves
  Rect* r = Rect::of(copy);
  r->setAnchor({{0, 0}, {0, 0}});
  r->setPivot({0.5f, 0.5f});
  r->setSize(size);
  m_CurrentDraggedObject = copy;
  PointerEvent at = e;
  onDrag(at);
}
void UISlotBase::onDrag(PointerEvent& e) {
  if (m_DragHasBegan && m_CurrentDraggedObject) Rect::of(m_CurrentDraggedObject.get())->setAt(e.position);
}
void UISlotBase::EndDragging() {
  m_DragHasBegan = false;
  if (DraggingSlot() == this) the<Dragging>().slot = {};
  destroy(m_CurrentDraggedObject.get());
  m_CurrentDraggedObject = {};
}
void UISlotBase::onEndDrag(PointerEvent& e) {
  if (!m_DragHasBegan) return;
  EndDragging();
  if (e.cancelled || (e.over && e.over->isUnder(object))) return;
  if (std::exchange(m_DropPreformed, false)) return;
  OnThrowAway();
}
void UISlotBase::OnThrowAway() { m_AllowThrowAway ? Unassign() : OnThrowAwayDenied(); }

void UISlotBase::onDrop(PointerEvent& e) {
  UISlotBase* source = e.dragged ? e.dragged->get<UISlotBase>() : nullptr;
  if (!source || !source->IsAssigned() || !source->m_DragAndDropEnabled || !source->m_DragHasBegan) return;
  source->m_DropPreformed = true;  // whatever comes of it, the content was not thrown away
  if (source->EmptiesWhenDropped()) {
    if (source != this) source->Unassign();  // else a finger slipped
    return;
  }
  bool takes = enabled && m_DragAndDropEnabled && TakesDrops();
  if (OnDropFrom(*source, takes) == DropResult::Handled || source == this || !takes) return;
  if (!IsAssigned()) {
    if (Assign(*source) && !source->m_IsStatic) source->Unassign();
  } else if (!m_IsStatic) {
    if (source->m_IsStatic) Assign(*source);
    else if (CanSwapWith(*source) && source->CanSwapWith(*this)) source->PerformSlotSwap(*this);
  }
}
bool UISlotBase::PerformSlotSwap(UISlotBase& target) {
  Ref<Sprite> sprite = target.GetIconSprite();
  Ref<Texture> texture = target.GetIconTexture();
  bool there = target.Assign(*this), here = Assign(sprite) || Assign(texture);
  return there && here;
}
