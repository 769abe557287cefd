#include "ui/window.h"

#include "engine/core/log.h"
#include "ui/manager.h"
#include "ui/world_events.h"

namespace {
struct Registry {  // the<Registry>()
  std::map<WindowId, Ref<UIWindow>> windows;
  Ref<UIWindow> focused;
  std::vector<Ref<UIWindow>> open;  // those that Escape closes, the one on top last
};
}  // namespace

COMPONENT(NestedCanvas, Component, Canvas, RayCaster)
COMPONENT(UIWindow, PointerTarget, m_StartingState, _windowId, m_ToggleEvent, m_DisplayEvent, _disconnectEvent, _playClipEvent,
          m_OpenClip, m_CloseClip, m_CloseOnEscape, m_CloseOnMoveOn, m_FocusAllowReparent, m_FocusOnShow, OnStateChangeEvent,
          Show, Hide)

void NestedCanvas::onCreate() {
  if (!Canvas) Canvas = object->get<::Canvas>();
  if (!RayCaster) RayCaster = object->get<PointerCaster>();
}
void NestedCanvas::SetEnabled(bool on) {
  if (Canvas) Canvas->setEnabled(on);
  if (RayCaster) RayCaster->setEnabled(on);
}

// ---- life ---------------------------------------------------------------------------------------------------------
void UIWindow::onCreate() {
  NestedCanvas = object->get<::NestedCanvas>();
  if (NestedCanvas && !NestedCanvas->Canvas) NestedCanvas->onCreate();  // whichever stands first in the template
  UpdateVisualState(m_StartingState);
  if (m_ToggleEvent)
    m_ToggleEvent->OnEventRaised.on(this, [this](bool show) {
      if (show != IsOpen()) Toggle(show);
    });
  if (m_DisplayEvent) m_DisplayEvent->OnEventRaised.on(this, [this] { Show(); });
  if (_disconnectEvent)
    _disconnectEvent->OnEventRaised.on(this, [this] {
      if (IsOpen()) Hide();
    });
  if (m_CloseOnMoveOn) {
    OnStateChangeEvent.on(this, [this](bool) { _journeys = 0; });
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) {
      if (++_journeys > 1) Hide();  // the first one leads home, wherever that is
    });
    the<WorldEvents>().OnMoveOn.on(this, [this] {
      if (_journeys == 0) Hide();  // the next round is on the same map
    });
  }
  if (_windowId == WindowId::None) return;
  auto& place = the<Registry>().windows[_windowId];
  if (place)
    log(Log::Error, object->path(), ": another window is registered as ", nameOf(_windowId), ": ", place->object->path());
  else place = this;
}
void UIWindow::onFirstFrame() { SetCanvas(IsOpen(), true); }
void UIWindow::onDestroy() {
  if (m_ToggleEvent) m_ToggleEvent->OnEventRaised.off(this);
  if (m_DisplayEvent) m_DisplayEvent->OnEventRaised.off(this);
  if (_disconnectEvent) _disconnectEvent->OnEventRaised.off(this);
  auto& windows = the<Registry>().windows;
  if (auto i = windows.find(_windowId); i != windows.end() && i->second == this) windows.erase(i);
}

// ---- showing ------------------------------------------------------------------------------------------------------
void UIWindow::SetCanvas(bool on, bool objectToo) {
  if (!NestedCanvas) return;
  NestedCanvas->SetEnabled(on);
  if (objectToo) NestedCanvas->object->setActive(on);
}
void UIWindow::UpdateVisualState(VisualState s) {
  SetCanvas(s == VisualState::Shown, false);
  m_CurrentVisualState = s;
}
void UIWindow::PlayClip(UIClip c) {
  if (c != UIClip::None && _playClipEvent) _playClipEvent->RaiseEvent(std::string(nameOf(c)));
}
void UIWindow::Show() {
  if (m_FocusOnShow) Focus();
  if (IsOpen()) return;
  if (m_CloseOnEscape) the<Registry>().open.push_back(this);
  PlayClip(m_OpenClip);
  SetCanvas(true, true);
  m_CurrentVisualState = VisualState::Shown;
  OnStateChangeEvent.raise(true);
  if (OnShow) OnShow();
}
void UIWindow::Hide() {
  if (!IsOpen()) return;
  std::erase_if(the<Registry>().open, [this](auto& w) { return !w || w == this; });
  PlayClip(m_CloseClip);
  SetCanvas(false, true);
  m_CurrentVisualState = VisualState::Hidden;
  OnStateChangeEvent.raise(false);
  if (OnHide) OnHide();
}

// ---- focus --------------------------------------------------------------------------------------------------------
static SceneObject* canvasAt(SceneObject* o) {
  for (; o; o = o->parent())
    if (o->get<Canvas>()) return o;
  return nullptr;
}
void UIWindow::Focus() {
  if (m_IsFocused) return;
  m_IsFocused = true;
  auto& focused = the<Registry>().focused;
  if (focused) focused->m_IsFocused = false;
  focused = this;
  auto& open = the<Registry>().open;
  if (auto own = std::ranges::find(open, this, &Ref<UIWindow>::get); own != open.end()) std::rotate(own, own + 1, open.end());
  // The window carries a canvas of its own: what it stands on is the one above.
  if (m_FocusAllowReparent)
    if (auto* canvas = UIUtility::CanvasAbove(object); canvas && canvas != object->parent()) object->setParent(canvas, true);
  object->toLast();
}

UIWindow* UIWindow::FocusedWindow() { return the<Registry>().focused.get(); }
UIWindow* UIWindow::GetWindow(WindowId id) {
  auto& windows = the<Registry>().windows;
  auto i = windows.find(id);
  return i == windows.end() ? nullptr : i->second.get();
}
bool UIWindow::IsWindowOpen(WindowId id) {
  UIWindow* w = GetWindow(id);
  return w && w->IsOpen();
}
bool UIWindow::IsWindowOpen() {
  for (auto& [id, w] : the<Registry>().windows)
    if (w && w->IsOpen()) return true;
  return false;
}
UIWindow* UIUtility::NewestWindow() {
  auto& open = the<Registry>().open;
  std::erase_if(open, [](auto& w) { return !w; });
  return open.empty() ? nullptr : open.back().get();
}
void UIUtility::CloseNewestWindow() {
  if (auto* window = NewestWindow(); window && window->IsCloseOnEscape()) window->Hide();
}
void UIWindow::Open(WindowId id) {
  if (UIWindow* w = GetWindow(id); w && !w->IsOpen()) w->Show();
}

SceneObject* UIUtility::CanvasAbove(SceneObject* o) { return o->parent() ? canvasAt(o->parent()) : nullptr; }
