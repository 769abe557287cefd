// The link to the game server, which is one channel of the world: a connect in at most three attempts, pings, and moves to
// another channel. What is said at its beginning stands in login/session.cpp.
#pragma once
#include "net/link.h"

enum class ConnectionType : u8 { None, ConnectChannel, ChangeChannel, ReconnectChannel };  // why the link is opened

class NetworkManager : public Link {
 public:
  NetworkManager();
  static NetworkManager& Get();

  static void StartConnection(std::string ipAddress, u16 port, bool init);  // nothing while connected; init: three new attempts
  static void CloseConnection(bool onExit);
  static void ChangeChannel(u16 port, std::string token);  // to another port of the same host
  static void Reconnect();
  static void SendPacket(const OutPacket&);
  void Accepted();         // by the server, which is told who we are: pings begin
  void LoginAnswered();    // in time, as the first packet on a new channel is
  void CharacterChosen();  // again: the server answers whatever is asked from the world
  // After a move or a lost link only once the new server has our character: until then it hears nothing but what leads there.
  bool IsConnected() const;
  bool IsLost() const { return CurrentConnectionType != ConnectionType::None && !IsConnected(); }

  ConnectionType CurrentConnectionType = ConnectionType::None;
  std::string ChannelChangeToken;
  f32 Ping = 0;  // seconds from a ping to its echo

  Signal<> OnBeginConnect;
  Signal<> OnConnect;         // accepted by the server; the login has been sent
  Signal<> OnConnectTimeOut;  // the attempts are used up, or the new server of a channel change did not take us
  Signal<const std::string&> OnAuthorizationTimeout;  // connected, but no login result came: what to tell
  Signal<> OnDisconnect;                              // an established connection has ended, whoever ended it

 private:
  void opened() override;
  void connectTimedOut() override;
  void received(InPacket&) override;
  void lost() override;
  void eachFrame() override;
  void close(bool onExit);
  void giveUp();
  void move(u16 port);
  void handlePing(InPacket&);
  void sceneLoaded(i32 scene);

  std::string _ipAddress;
  u16 _port = 0;
  i32 _connectTimeoutAttempts = 0;
  bool _returns = false;         // to the world, without a character yet
  std::optional<u16> _nextPort;  // of a channel change that begins after the packets at hand
  bool _moving = false;          // to a server that has not confirmed the channel change yet
  Deadline _authorization, _ping;
  f64 _silence = 0;  // seconds since the last packet
};
