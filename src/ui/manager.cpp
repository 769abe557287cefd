#include "ui/manager.h"

#include "assets/object_pool.h"
#include "engine/core/scene.h"
#include "net/packet_receiver.h"
#include "ui/key_turn.h"
#include "ui/language_listener.h"
#include "ui/popup.h"
#include "ui/slot_base.h"
#include "ui/tooltip.h"
#include "ui/world_events.h"

COMPONENT(UIManager, Component)
COMPONENT(WindowEvent, Component, _window, _windowToggleEvent, _windowDisplayEvent)
COMPONENT(UIToggleWindowAndTab, Component, window, tab, Toggle)
COMPONENT(UIKeyBind, Component, _window, _key)
COMPONENT(UICloseAndShowWindow, Component, m_CloseWindow, m_ShowWindow, CloseAndShow)
COMPONENT(UIAlwaysOnTop, Component, m_Order)
COMPONENT(UISafeShow, Component, _canvasGroup)

namespace {
struct KeyBinds {  // the<KeyBinds>()
  std::map<KeyUse, Ref<UIKeyBind>> all;
};

void pressBoundKeys() {
  for (auto& [use, owner] : the<KeyBinds>().all)
    if (owner && Keys::Take(use)) owner->Press();
}
}  // namespace

void UIManager::RegisterKeyBind(UIKeyBind& bind) {
  if (Keys::Of(bind._key).keys.empty()) throw std::runtime_error("no key opens this window");
  auto& owner = the<KeyBinds>().all[bind._key];
  if (!owner) owner = &bind;
}
void UIManager::InitInstance() {
  FollowLanguage(this, [] {  // windows write their texts as they open; the HUD and the one where it was chosen stay
    for (auto* w : the<Scenes>().all<UIWindow>())
      if (w->IsOpen() && w->IsCloseOnEscape() && w != UIWindow::FocusedWindow()) w->Hide();
  });
  KeyTurn::On(*object, KeyLayer::Window).onEscape.on(this, [] { UIUtility::CloseNewestWindow(); });
  auto tell = [](PopUpText title, PopUpText content) {
    PopUpData d = PopUpData::Simple(std::move(title), std::move(content));
    d.IsUnasked = true;
    UIPopUpManager::Show(std::move(d));
  };
  PacketReceiver::RegisterCallback(PacketCode::MESSAGE_BOX, this, [tell](InPacket& p) {
    std::string title = p.GetString();
    tell(title, p.GetString());
  });
  PacketReceiver::RegisterCallback(PacketCode::NOT_AUTHORIZED, this, [](InPacket&) { UIPopUpManager::Show(0, 1907); });
  PacketReceiver::RegisterCallback(PacketCode::MESSAGE_BOX_ID, this, [tell](InPacket& p) {
    i32 title = p.GetInt32();
    tell(title, p.GetInt32());
  });
}
void UIManager::onFrame() {
  PoolManager::CleanUnusedPool();
  pressBoundKeys();
}
void UIManager::CreateQuitTimer() {
  if (auto* boxes = UIModalBoxManager::Instance()) boxes->Create(0);
}
void UIManager::CreateEffect(i32 id, SceneObject* rect) {
  auto* boxes = UIModalBoxManager::Instance();
  if (boxes && rect && rect->activeInHierarchy()) boxes->CreateEffect(id, rect);  // in a hidden window it would stay
}
bool UIManager::IsTerrainClickAllowed(bool tap) {
  if (auto* ui = Instance(); ui && ui->InputDisabled) return false;  // also for a thumb that was there before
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
