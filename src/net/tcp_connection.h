// One TCP connection, from its start to its end. The socket lives on the network thread; the owner asks for news each frame.
// Destroying it ends it, and nothing of it arrives any more.
#pragma once
#include "net/packet.h"

struct FrameKeys;

class TcpConnection {
 public:
  TcpConnection(std::string host, u16 port, const FrameKeys&);
  ~TcpConnection();
  TcpConnection(const TcpConnection&) = delete;

  struct News {
    bool opened = false;
    std::vector<InPacket> packets;
    std::string end;  // why it ended; empty while it lives
  };
  News news();
  void send(Bytes frame);

 private:
  struct Wire;
  std::shared_ptr<void> _io;  // what the socket works on: must go after it
  std::shared_ptr<Wire> _wire;
};
