// Announcements: after each scene change the connect server is asked for the pictures of that scene.
#include "assets/scene_loader.h"
#include "net/network_manager_css.h"
#include "ui/tab.h"
#include "ui/web_pages.h"

namespace {
struct UINotice : Component {
  Need<UIWindow> _window;
  Need<CanvasGroup> _canvasGroupPage;
  Need<WebPages> _pages;

  void onCreate() override {
    SceneLoader::OnLoadScene().on(this, [](i32 scene) {
      if (scene != SceneLoader::kUpdate) OutPacket(PacketCodeCSS::ANNOUNCEMENT_REQUEST).AddUInt8(u8(scene)).SendCSS();
    });
    NetworkManagerCSS::RegisterCallback(PacketCodeCSS::ANNOUNCEMENT_DATA, this, &UINotice::HandleData);
  }
  void HandleData(InPacket& p) {
    bool hidden = !_window->IsOpen();
    if (hidden) _pages->Clear();
    auto list = p.GetList(p.GetUInt8(), [](InPacket& e) {
      e.GetUInt32();  // its id
      return e.GetString();
    });
    for (auto& address : list) _pages->Add({.ImageFile = address});
    MyUtil::SetCanvasGroup(_canvasGroupPage.get(), list.size() > 1, false);
    _pages->Refresh();
    if (!hidden || _pages->Count() == 0) return;
    _window->Show();
    _pages->Display(0);
  }
};
COMPONENT(UINotice, Component, _window, _canvasGroupPage, _pages)
}  // namespace
