#include "ui/manager.h"

#include "assets/object_pool.h"
#include "engine/platform/input.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "ui/slot_base.h"
#include "ui/tooltip.h"
#include "ui/world_events.h"

COMPONENT(UIManager, Component)
COMPONENT(WindowEvent, Component, _window, _windowToggleEvent, _windowDisplayEvent)
COMPONENT(UIToggleWindowAndTab, Component, window, tab, Toggle)
COMPONENT(UIKeyBind, Component, _window, _key, _keyMod)
COMPONENT(UICloseAndShowWindow, Component, m_CloseWindow, m_ShowWindow, CloseAndShow)
COMPONENT(UIAlwaysOnTop, Component, m_Order)
COMPONENT(UISafeShow, Component, _canvasGroup)

namespace {
using Modifier = UIKeyBind::Modifier;

struct KeyBinds {  // the<KeyBinds>()
  struct Bind {
    Ref<UIKeyBind> owner;
    bool isDown = false;  // a key that is held repeats; it counts once
  };
  std::map<std::pair<Key, Modifier>, Bind> all;
};

Modifier heldModifier() {
  auto& in = the<Input>();
  auto held = [&](Key left, Key right) { return in.held(left) || in.held(right); };
  return held(Key::LeftControl, Key::RightControl) ? Modifier::Control
         : held(Key::LeftAlt, Key::RightAlt)       ? Modifier::Alt
         : held(Key::LeftShift, Key::RightShift)   ? Modifier::Shift
                                                   : Modifier::None;
}
void pressBoundKeys() {
  auto& in = the<Input>();
  const bool free = UIPopUpManager::KeysAreFree();
  const Modifier modifier = heldModifier();
  for (auto& [key, bind] : the<KeyBinds>().all) {
    const bool wasDown = std::exchange(bind.isDown, in.held(key.first));
    if (free && !wasDown && in.pressed(key.first) && key.second == modifier && bind.owner) bind.owner->Press();
  }
}
}  // namespace

void UIManager::RegisterKeyBind(UIKeyBind& bind) {
  if (bind._key.size() != 1) throw std::runtime_error(str("a window's key is one letter, not \"", bind._key, "\""));
  auto& owner = the<KeyBinds>().all[{Key(bind._key[0]), bind._keyMod}].owner;
  if (!owner) owner = &bind;
}
void UIManager::InitInstance() {
  PacketReceiver::RegisterCallback(PacketCode::MESSAGE_BOX, this, [](InPacket& p) {
    std::string title = p.GetString();
    UIPopUpManager::Show(title, p.GetString());
  });
  PacketReceiver::RegisterCallback(PacketCode::NOT_AUTHORIZED, this, [](InPacket&) { UIPopUpManager::Show(0, 1907); });
  PacketReceiver::RegisterCallback(PacketCode::MESSAGE_BOX_ID, this, [](InPacket& p) {
    i32 title = p.GetInt32();
    UIPopUpManager::Show(title, p.GetInt32());
  });
}
void UIManager::onFrame() {
  PoolManager::CleanUnusedPool();
  pressBoundKeys();
}
// Escape is for dialogs and whoever else has a use for it, then for the field that is typed in, then for windows.
void UIManager::onLateFrame() {
  if (!the<Input>().pressed("Cancel") || UIPopUpManager::TakesKeys()) return;
  if (UIPopUpManager::KeysAreFree()) UIUtility::CloseNewestWindow();
  else the<Pointers>().select(nullptr);
}
void UIManager::CreateQuitTimer() {
  if (auto* boxes = UIModalBoxManager::Instance()) boxes->Create(0);
}
void UIManager::CreateEffect(i32 id, SceneObject* rect) {
  if (auto* boxes = UIModalBoxManager::Instance(); boxes && rect) boxes->CreateEffect(id, rect);
}
bool UIManager::IsTerrainClickAllowed(bool tap) {
  if (!tap && MyUtil::IsPointerOverObject()) return false;
  return !UISlotBase::IsDraggingSlot() && !UIWindow::IsWindowOpen();
}
bool UIManager::IsAllowedToClickObject() { return !MyUtil::IsPointerOverObject(); }

void WindowEvent::onCreate() {
  if (!_window) _window = object->get<UIWindow>();
  if (_windowToggleEvent)
    _windowToggleEvent->OnEventRaised.on(this, [this](bool show) {
      if (_window && show != _window->IsOpen()) _window->Toggle(show);
    });
  if (_windowDisplayEvent)
    _windowDisplayEvent->OnEventRaised.on(this, [this] {
      if (_window) _window->Show();
    });
}
static void toggle(UIWindow& window, UITab& tab) {
  if (window.IsOpen() && tab.isOn) return window.Hide();
  window.Show();
  tab.Activate();
}
void UIToggleWindowAndTab::Toggle() {
  if (window && tab) toggle(*window, *tab);
}
void UIKeyBind::Press() {
  if (auto* tab = object->get<UITab>()) toggle(*_window, *tab);
  else _window->Toggle();
}
void UICloseAndShowWindow::CloseAndShow() {
  if (m_CloseWindow) m_CloseWindow->Hide();
  if (m_ShowWindow) m_ShowWindow->Show();
}
void UISafeShow::onCreate() {
  _canvasGroup->setAlpha(0);
  the<WorldEvents>().OnSceneSafeLoad.on(this, [this] { _canvasGroup->setAlpha(1); });
}

void UIUtility::BringToFront(SceneObject* o) {
  SceneObject* canvas = CanvasAbove(o);
  if (!canvas) return o->toLast();
  if (o->parent() != canvas) o->setParent(canvas, true);
  o->toLast();
  std::vector<UIAlwaysOnTop*> top;
  canvas->all(top);
  std::stable_sort(top.begin(), top.end(), [](auto* a, auto* b) { return a->m_Order < b->m_Order; });
  for (auto* t : top) t->object->toLast();
}
