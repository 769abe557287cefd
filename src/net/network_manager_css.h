// The link to the connect server: handshake, accounts, server list, content catalogue, exception reports. It goes from host to
// host until one answers; requests made before the handshake wait for it.
#pragma once
#include "net/link.h"
#include "net/packet_callbacks.h"

struct UserDataConnect {           // the account service's answer, as far as it is used
  std::vector<std::string> hosts;  // connect_ip, then servers
  u16 port = 0;
};

class NetworkManagerCSS : public Link {
 public:
  NetworkManagerCSS();
  static NetworkManagerCSS& Get();

  template <class C, class F>
  static void RegisterCallback(PacketCodeCSS code, C* owner, F handler) {
    Get()._callback.add(code, owner, handler);
  }
  static void RemoveCallback(PacketCodeCSS code, const Thing* owner) { Get()._callback.remove(code, owner); }

  static void ReceivePacket(InPacket&);      // to its handlers; an exception ends here and is reported
  static void SendPacket(const OutPacket&);  // before the handshake at most one per opcode waits
  static bool IsQueued(PacketCodeCSS);       // one of those
  static void CleanQueue();                  // drops them
  static void StartConnection();             // to the next host; nothing while connected or under way
  static void CloseConnection();
  static void ReceivedData(std::string json);
  static void SetTest();

  bool IsReady() const { return _isHandShake; }  // packets leave at once

  bool IsUpdate = true;
  Signal<> OnConnect, OnConnectHandShake;
  Signal<> OnDisconnect;  // by an error only

 private:
  void opened() override;
  void connectTimedOut() override;
  void received(InPacket&) override;
  void lost() override;
  void eachFrame() override;
  void close();
  void handleHandShake(InPacket&);
  void sendSuccessConnectService();

  PacketCallbacks<PacketCodeCSS> _callback;
  std::optional<UserDataConnect> _userDataConnect;
  std::string _userDataConnectJson;
  size_t _ipPoolIndex = 0;  // of the next host
  bool isTest = false;
  bool _isHandShake = false;
  Deadline _handShake, _pause;
  std::vector<OutPacket> _sendQueue;
};
