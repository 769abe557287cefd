// Asks the account service where the connect servers are, and opens that link once the launch is done too. Outlives scenes.
#pragma once
#include "app/channels.h"
#include "assets/channel.h"
#include "engine/core/object.h"
#include "engine/ui/text.h"

class ConnectServerService : public Component {
 public:
  void onCreate() override;
  void SendConnect();

  Ref<VoidEventChannelSO> _updateInitEvent{kUpdateInit};  // the launch is done
  Ref<Text> _updateText;                                  // status line

 private:
  void Ask();
  void TellOfSilence();
  void show(i32 text, sv otherwise);
  bool _connected = false, _dataReceived = false, _readyToConnect = false;
};
