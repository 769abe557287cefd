// Help: a button in a window's corner asks the server for the pages of its topic, the help window shows them.
#include "ui/help.h"
#include "data/database.h"
#include "data/language.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "ui/web_pages.h"
#include "ui/window.h"

COMPONENT(UIHelpButton, Component, ID, OnClick)
COMPONENT(UIHelp, Component, _helpID, _helpButton, _helpPartID, _OnTutorialShow, SendHelp, SetPartID)

void AskForHelp(i32 topic, i32 part) { OutPacket(PacketCode::TUTORIAL_DATA).AddInt32(topic).AddInt32(part).Send(); }

void UIHelpButton::onCreate() { object->setActive(DatabaseManager::GetTutorialState(ID)); }

void UIHelp::onCreate() {
  const bool isTold = DatabaseManager::GetTutorialState(_helpID);
  _helpButton->object->setActive(isTold);
  if (isTold) _helpButton->onClick.on(this, &UIHelp::SendHelp);
  if (_OnTutorialShow) _OnTutorialShow->OnEventRaised.on(this, [this](i32) { _helpButton->setInteractable(true); });
  NetworkManager::Get().OnDisconnect.on(this, [this] { _helpButton->setInteractable(true); });  // no answer comes any more
}
void UIHelp::SetPartID(i32 id) {  // also before the button itself is created
  _helpPartID = std::max(id, 0);
  _helpButton->object->setActive(id > 0 && DatabaseManager::GetTutorialState(_helpID));
}
void UIHelp::SendHelp() {
  if (_helpID < 0 || !NetworkManager::Get().IsConnected()) return;
  _helpButton->setInteractable(false);
  AskForHelp(_helpID, _helpPartID);
}

namespace {
struct UIWindowHelp : Component {
  Need<UIWindow> _window;
  Need<Text> _titleText, _descriptionText;
  Need<Button> _externalLinkButton;
  Need<SceneObject> _errorPanel;
  Need<WebPages> _pages;
  Ref<IntEventChannelSO> _OnTutorialShow{kTutorialShow};

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::TUTORIAL_DATA, this, &UIWindowHelp::HandleData);
    _externalLinkButton->onClick.on(this, [this] { the<UrlOpener>()(_link); });
    _pages->onDisplay.on(this, [this](const WebPage& p) {
      if (p.TextId >= 0) Write(*_descriptionText, p.TextId);
    });
  }
  static void Write(Text& to, i32 id) {
    to.write([id] { return LanguageManager::GetText(LanguageFile::Tutorial, id); });
  }
  void HandleData(InPacket& p) {
    bool hidden = !_window->IsOpen(), found = p.GetBool();
    if (hidden) _pages->Clear();
    _errorPanel->setActive(!found);
    _link.clear();
    if (found) {
      Write(*_titleText, p.GetInt32());
      _link = p.GetString();
      auto pages = p.GetList(p.GetUInt8(), [](InPacket& e) {
        WebPage w;
        w.TextId = e.GetInt32();
        w.ImageFile = e.GetString();
        return w;
      });
      const size_t before = _pages->Count();
      for (auto& w : pages) _pages->Add(w);
      if (!hidden && !pages.empty()) _pages->Display(before);  // of what was asked now: its title stands above
      _pages->Refresh();
    } else {
      _pages->Clear();
      _pages->Refresh();
      _pages->Display(0);
      _descriptionText->set("");
      _titleText->set(TextManager::GetText(2558));
    }
    _externalLinkButton->object->setActive(isWebAddress(_link));
    if (hidden && (!found || _pages->Count() > 0)) {
      _window->Show();
      _pages->Display(0);
    }
    if (_OnTutorialShow) _OnTutorialShow->RaiseEvent(0);
  }

 private:
  std::string _link;
};
COMPONENT(UIWindowHelp, Component, _window, _titleText, _descriptionText, _externalLinkButton, _errorPanel, _pages,
          _OnTutorialShow)
}  // namespace
