// What both links share: one connection at a time, received packets in order, the time-out of a connect, the log of what is
// dropped.
#pragma once
#include "engine/core/clock.h"
#include "engine/core/signal.h"
#include "net/tcp_connection.h"

struct Deadline {  // asked each frame
  void in(f64 seconds) { _at = Time::unscaledNow() + seconds; }
  void stop() { _at = kNever; }
  bool running() const { return _at != kNever; }
  bool passed() {  // true once
    if (Time::unscaledNow() < _at) return false;
    stop();
    return true;
  }

 private:
  static constexpr f64 kNever = 1e300;
  f64 _at = kNever;
};

class Link : public Thing {
 public:
  bool IsConnected() const { return _connected; }

 protected:
  Link(sv name, sv codeNames);

  void connect(std::string host, u16 port);  // in place of the current one; opened() or connectTimedOut() follows
  bool disconnect();                         // true when a connection was established
  bool connecting() const { return _connectTimeOut.running(); }
  void transmit(const OutPacket&);          // dropped while not connected
  void dropped(u16 code, const char* why);  // for the log, once per connection

  virtual void opened() = 0;
  virtual void connectTimedOut() = 0;
  virtual void received(InPacket&) = 0;
  virtual void lost() = 0;       // the established connection has ended by an error: to be closed
  virtual void eachFrame() = 0;  // after the packets at hand

 private:
  void update();
  sv _name, _codeNames;
  std::optional<std::pair<std::string, u16>> _wanted;  // opened after the packets at hand: a burst of moves makes one
  std::unique_ptr<TcpConnection> _connection;
  u32 _number = 0;  // of the connection
  bool _connected = false;
  Deadline _connectTimeOut;
  std::set<std::pair<u16, const char*>> _droppedBefore;
};
