// The realm's sockets. Included by its .cpp files only.
#pragma once
#include <asio.hpp>

#include "net/network_settings.h"
#include "realm/realm.h"

using asio::ip::tcp;

struct Realm::Network {
  asio::io_context io{1};
  std::deque<tcp::acceptor> acceptors;
  PacketEncode encode{NetworkSettings::kRealmKeys};
  void accept(Realm&, tcp::acceptor&, Service);
};

struct Peer::Wire : std::enable_shared_from_this<Wire> {
  Wire(std::shared_ptr<Peer> p, tcp::socket s) : peer(std::move(p)), socket(std::move(s)) {}
  std::shared_ptr<Peer> peer;  // until the connection ends
  tcp::socket socket;
  TcpReceive receive{NetworkSettings::kRealmKeys};
  std::array<u8, 16384> buffer;
  std::deque<Bytes> unsent;  // each piece is written on its own
  bool writing = false, closing = false, stalled = false;

  static void start(Realm&, tcp::socket, bool game);
  void read();
  void write(Bytes, bool joinLast = true);
  void flush();
  void end();
};

void serveHttp(Realm&, tcp::socket);  // one request
