// The channels that are open right now, for a player who wants to another one.
#include "login/channel_change.h"
#include "data/language.h"
#include "data/my_util.h"
#include "login/channels.h"
#include "login/windows/server_list.h"
#include "net/login_data.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/popup.h"
#include "ui/request.h"

namespace {
// Opening the window empties both lists and asks for CHANNEL_LIST; the rows then come one at a
// time through the events of ServerData. A click on a channel arrives through kServerChosen, and
// OnClickSelect asks before it requests the change.
struct UIChangeChannel : Component {
  Need<UIWindow> _window;
  Need<ScrollView> _channelGroupScrollRect, _channelsScrollRect;
  Need<UIPool> _channelGroupPool, _channelPool;
  Need<SceneObject> _spinner;
  Need<Button> _selectButton;

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, &UIChangeChannel::HandleWindowState);
    auto& data = ServerData::Get();
    data.OnAddServerGroup.on(this, &UIChangeChannel::HandleAddGroup);
    data.OnAddServer.on(this, &UIChangeChannel::HandleAddChannel);
    // Gives the rows back to the pool, from which HandleAddGroup takes them again.
    data.OnRemoveServerGroup.on(this, [this] { _channelGroupPool->AddAll(_channelGroupScrollRect.get()); });
    data.OnRemoveServers.on(this, [this] { _channelPool->AddAll(_channelsScrollRect.get()); });
    the<ChannelChange>().OnList.on(this, [this] {
      _channelGroupPool->AddAll(_channelGroupScrollRect.get());  // those of an earlier answer
    });
    _list.Listen(PacketCode::CHANNEL_LIST);
    _list.Shows(*_spinner);
    kServerChosen->OnEventRaised.on(this, [this](u32 id) {
      ServerData::SelectServer(id);
      _selectButton->setInteractable(the<ChannelChange>().CanRequest());
    });
  }
  void OnClickSelect() {
    auto* channel = ServerData::GetServer(ServerData::Get().SelectedServer);
    // CanRequest is asked again, because its answer may have changed since the button was enabled.
    if (!channel || !the<ChannelChange>().CanRequest()) return;
    PopUpData d{.TypePopUp = PopUpData::FULL, .Title = 1800, .Content = MyUtil::BuildString(1801, channel->Name)};
    d.Source = Ref<SceneObject>(_window->object);
    // Ties the question to the selection, so that it does not outlast the choice it names.
    d.While = Unchanged([] { return ServerData::Get().SelectedServer; });
    // Keeps the id and not the pointer, because the list of servers can be refilled while the
    // popup is open.
    d.OnAccept = [self = Ref<UIChangeChannel>(this), asked = channel->ID] {
      // Request takes no channel as an argument, so the one the player agreed to is selected again
      // first.
      ServerData::SelectServer(asked);
      the<ChannelChange>().Request();
      self->_window->Hide();
    };
    UIPopUpManager::Show(std::move(d));
  }

 private:
  // Closing empties the lists and locks the button just as opening does; only opening asks the
  // server.
  void HandleWindowState(bool shown) {
    _channelGroupPool->AddAll(_channelGroupScrollRect.get());
    _channelPool->AddAll(_channelsScrollRect.get());
    _selectButton->setInteractable(false);
    if (shown) _list.Ask(OutPacket(PacketCode::CHANNEL_LIST));
  }
  void HandleAddGroup(const ServerGroup& group) {
    // The events of ServerData also arrive while this window is closed, and rows must not be added
    // then. Groups whose Rush differs from the player's own are left out.
    if (!_window->IsOpen() || group.Rush != the<LoginData>().isServerRush) return;  // players stay among their kind
    auto* row = _channelGroupPool->Get<UIServerGroup>(_channelGroupScrollRect.get());
    if (!row) return;
    row->SetData(group);
    // The row that lands at index 0 is switched on and the others off, so the list starts with one
    // group chosen.
    row->SetOn(row->object->index() == 0);
  }
  void HandleAddChannel(const Server& channel) {
    if (!_window->IsOpen()) return;
    auto* row = _channelPool->Get<UIServer>(_channelsScrollRect.get());
    if (!row) return;
    row->SetData(channel);
    // The channel the player is on now is marked by text 204420 and colour 0 in place of what
    // SetData wrote there.
    if (channel.ID == ServerData::Get().CurrentChannel) {
      Say(*row->Type, 204420);
      EngineExtensions::SetColorId(*row->Type, 0);
    }
    row->SetOn(row->object->index() == 0);
  }
  Request _list{this};
};
COMPONENT(UIChangeChannel, Component, _window, _channelGroupScrollRect, _channelsScrollRect, _channelGroupPool, _channelPool,
          _spinner, _selectButton, OnClickSelect)
}  // namespace
