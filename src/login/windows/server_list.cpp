#include "login/windows/server_list.h"

#include "data/language.h"
#include "login/channels.h"
#include "net/channels.h"
#include "ui/extensions.h"
#include "ui/key_turn.h"
#include "ui/language_listener.h"

COMPONENT(UIServerGroup, Component, _toggle, _name, _days, _images, _defaultColor)
COMPONENT(UIServer, Component, _toggle, Name, Type, _selectChannelEvent)
COMPONENT(UIServerList, Component, _window, _serverGroupScrollRect, ServerScrollRect, _channelGroupPool, _channelPool, _gameLogo,
          _spinner, _hint, _selectButton, OnClose, OnClickClose, HandleClickSelect)

void EnterList(Toggle& toggle) {
  toggle.join(nullptr);  // a group would keep the one that is on
  toggle.set(false, false);
  if (auto* parent = toggle.object->parent()) toggle.join(parent->above<ToggleGroup>());
}

// ---- rows

void UIServerGroup::onCreate() { _toggle->onValueChanged.on(this, &UIServerGroup::OnValueChange); }
void UIServerGroup::SetData(const ServerGroup& group) {
  EnterList(*_toggle);
  _id = group.ID;
  _isServerRush = group.Rush;
  _name->set(group.Name);
  _days->write([days = group.Left_days] { return str(days, " ", TextManager::GetText(2233)); });
  _days->object->setActive(group.Rush);
  Color color = _defaultColor;
  if (Color own; group.Rush && parse(str("#", group.Color), own)) color = own;
  for (auto& image : _images) image->setColor(color);
}
void UIServerGroup::SetOn(bool on) {
  _toggle->set(on, false);
  OnValueChange(on);
}
void UIServerGroup::OnValueChange(bool on) {
  if (on) ServerData::SelectServerGroup(_id, _isServerRush);
}

void UIServer::onCreate() { _toggle->onValueChanged.on(this, &UIServer::OnValueChange); }
void UIServer::SetData(const Server& server) {
  static constexpr struct {
    i32 textId, color;
  } types[] = {{2422, 2}, {2423, 4}};
  EnterList(*_toggle);
  _id = server.ID;
  Name->set(server.Name);
  bool known = server.Type < std::size(types);
  if (!known) Type->set("");
  else Say(*Type, types[server.Type].textId), EngineExtensions::SetColorId(*Type, types[server.Type].color);
  _toggle->setInteractable(server.IsEnabled);
}
void UIServer::SetOn(bool on) {
  _toggle->set(on, false);
  OnValueChange(on);
}
void UIServer::OnValueChange(bool on) {
  if (on) _selectChannelEvent->RaiseEvent(_id);
}

// ---- the window

void UIServerList::onCreate() {
  auto& data = ServerData::Get();
  data.OnAddServerGroup.on(this, &UIServerList::HandleAddServerGroup);
  data.OnAddServer.on(this, &UIServerList::HandleAddServer);
  data.OnRemoveServerGroup.on(this, [this] {
    _channelGroupPool->AddAll(_serverGroupScrollRect.get());
    channelAndServerID = {-1, -1};  // the new list may not have them
  });
  data.OnRemoveServers.on(this, [this] {
    _channelPool->AddAll(ServerScrollRect.get());
    _selectedChannel = ServerData::kNone;
    LetConnect(false);
  });
  kServerChosen->OnEventRaised.on(this, [this](u32 id) {
    _selectedChannel = id;
    LetConnect(true);
  });
  _selectButton->onClick.on(this, &UIServerList::HandleClickSelect);
  KeyTurn::On(*_window->object, KeyLayer::Window).onEnter.on(this, [this] {
    if (UIWindow::FocusedWindow() == _window.get()) HandleClickSelect();  // else it waits behind another one
  });
  Display(false, false);
}
void UIServerList::InitListener() {
  channelAndServerID = {-1, -1};
  kStoredChannelAndServer->OnEventRaised.on(this, [this](Vec2i stored) { channelAndServerID = stored; });
}

void UIServerList::Display(bool value, bool alreadyLoaded) {
  if (_gameLogo) _gameLogo->setActive(!value);
  _window->Toggle(value);
  if (!value || HasStoredServer || alreadyLoaded) return;
  _spinner->setActive(true);
  LetConnect(false);
}

void UIServerList::LetConnect(bool on) {  // on: a server is chosen
  _selectButton->setInteractable(on);
  _hint->setActive(!on);
}

void UIServerList::HandleAddServerGroup(const ServerGroup& group) {
  _spinner->setActive(false);
  auto* row = _channelGroupPool->Get<UIServerGroup>(_serverGroupScrollRect.get());
  if (!row) return;
  row->SetData(group);
  bool first = row->object->index() == 0;
  row->SetOn(channelAndServerID.x == -1 ? first : i32(group.ID) == channelAndServerID.x);
}
void UIServerList::HandleAddServer(const Server& server) {
  auto* row = _channelPool->Get<UIServer>(ServerScrollRect.get());
  if (!row) return;
  row->SetData(server);
  row->SetOn(channelAndServerID.y != -1 && i32(server.ID) == channelAndServerID.y);
}

void UIServerList::HandleClickSelect() {
  if (_selectedChannel == ServerData::kNone) return;
  ServerData::SelectServer(_selectedChannel);
  OnConnect.raise();
}
