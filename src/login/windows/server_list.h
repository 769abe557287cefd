// The groups of servers and the servers of the chosen one. The rows also serve the change of channel in the world.
#pragma once
#include "assets/channel.h"
#include "engine/ui/control.h"
#include "login/channels.h"
#include "net/server_data.h"
#include "ui/pool.h"
#include "ui/window.h"

void EnterList(Toggle&);  // a row that was just taken from its pool: off, whatever it was before

struct UIServerGroup : Component {
  Need<Toggle> _toggle;
  Need<Text> _name, _days;
  std::vector<Ref<Graphic>> _images;  // take the colour of a rush group
  Color _defaultColor{0, 0, 0, 0};

  u32 ID() const { return _id; }
  void SetData(const ServerGroup&);
  void SetOn(bool);
  void OnValueChange(bool);
  void onCreate() override;

 private:
  u32 _id = 0;
  bool _isServerRush = false;
};

struct UIServer : Component {
  Need<Toggle> _toggle;
  Need<Text> Name, Type;
  Need<UintEventChannelSO> _selectChannelEvent{kServerChosen};

  u32 ID() const { return _id; }
  void SetData(const Server&);
  void SetOn(bool);
  void OnValueChange(bool);
  void onCreate() override;

 private:
  u32 _id = 0;
};

struct UIServerList : Component {
  Need<UIWindow> _window;
  Need<ScrollView> _serverGroupScrollRect, ServerScrollRect;
  Need<UIPool> _channelGroupPool, _channelPool;
  Ref<SceneObject> _gameLogo;  // shown while the list is not
  Need<SceneObject> _spinner, _hint;
  Need<Button> _selectButton;
  Event<> OnClose;
  Signal<> OnConnect;  // to the server that ServerData has as the selected one

  void Display(bool value, bool alreadyLoaded);
  void NotifyStoredServer() { HasStoredServer = true; }
  void InitListener();
  bool IsOpen() const { return _window->IsOpen(); }
  void OnClickClose() { OnClose.raise(); }
  void HandleClickSelect();
  void onCreate() override;

 private:
  void LetConnect(bool);
  void HandleAddServerGroup(const ServerGroup&);
  void HandleAddServer(const Server&);
  bool HasStoredServer = false;
  Vec2i channelAndServerID{-1, -1};  // group and server of the last time
  u32 _selectedChannel = ServerData::kNone;
};
