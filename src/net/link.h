// What both links share: one connection at a time, received packets in order, the time-out of a connect, the log of what is
// dropped.
#pragma once
#include "engine/core/clock.h"
#include "engine/core/signal.h"
#include "net/tcp_connection.h"

struct Deadline {  // asked each frame
  void in(f64 seconds) { at_ = Time::unscaledNow() + seconds; }
  void stop() { at_ = kNever; }
  bool running() const { return at_ != kNever; }
  bool passed() {  // true once
    if (Time::unscaledNow() < at_) return false;
    stop();
    return true;
  }

 private:
  static constexpr f64 kNever = 1e300;
  f64 at_ = kNever;
};

class Link : public Thing {
 public:
  bool IsConnected() const { return connected_; }

 protected:
  Link(sv name, sv codeNames);

  void connect(std::string host, u16 port);  // in place of the current one; opened() or connectTimedOut() follows
  bool disconnect();                         // true when a connection was established; what it had received is still dispatched
  bool connecting() const { return connectTimeOut_.running(); }
  void transmit(const OutPacket&);          // dropped while not connected
  void dropped(u16 code, const char* why);  // for the log, once per connection

  virtual void opened() = 0;
  virtual void connectTimedOut() = 0;
  virtual void received(InPacket&) = 0;
  virtual void lost() = 0;  // the established connection has ended by an error: to be closed
  virtual void eachFrame() = 0;

 private:
  void update();
  sv name_, codeNames_;
  std::optional<std::pair<std::string, u16>> wanted_;  // opened after the packets at hand: a burst of moves makes one
  std::unique_ptr<TcpConnection> connection_;
  u32 number_ = 0;  // of the connection
  bool connected_ = false;
  Deadline connectTimeOut_;
  std::vector<InPacket> queue_;
  std::set<std::pair<u16, const char*>> droppedBefore_;
};
