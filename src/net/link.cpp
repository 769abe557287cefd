#include "net/link.h"

#include "engine/core/client.h"
#include "engine/core/frame.h"
#include "net/frame_codec.h"
#include "net/network_settings.h"

Link::Link(sv name, sv codeNames) : _name(name), _codeNames(codeNames) { the<Frame>().at(Moment::Inbox).on(this, &Link::update); }

void Link::connect(std::string host, u16 port) {
  disconnect();
  _droppedBefore.clear();
  _connectTimeOut.in(10);
  _wanted = {std::move(host), port};
}

bool Link::disconnect() {
  _connectTimeOut.stop();
  _wanted.reset();
  ++_number;
  _connection.reset();
  return std::exchange(_connected, false);
}

void Link::transmit(const OutPacket& packet) {
  if (_connected) _connection->send(the<PacketEncode>().Encode(packet.Code(), packet.Payload()));
  else dropped(packet.Code(), "not connected");
}

void Link::dropped(u16 code, const char* why) {
  if (!_droppedBefore.emplace(code, why).second) return;
  sv known = enumName(_codeNames, code);
  log(Log::Info, _name, ": dropped ", known.empty() ? str("opcode ", code) : std::string(known), ", ", why);
}

void Link::update() {
  TcpConnection::News news;
  if (_connection) news = _connection->news();
  u32 number = _number;
  if (news.opened) {
    _connected = true;
    _connectTimeOut.stop();
    opened();
  }
  for (auto& packet : news.packets) received(packet);
  eachFrame();
  if (!news.end.empty() && number == _number) {  // not when a handler has closed or replaced it
    log(Log::Warning, _name, ": ", _connected ? "connection lost: " : "no connection: ", news.end);
    if (_connected) lost();  // else the time-out of the connect decides what is next
  }
  if (_connectTimeOut.passed()) connectTimedOut();
  if (_wanted) {
    auto [host, port] = *std::exchange(_wanted, {});
    _connection = std::make_unique<TcpConnection>(std::move(host), port, the<NetworkSettings>().keys);
  }
}
