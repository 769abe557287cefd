#include "net/link.h"

#include "engine/core/client.h"
#include "engine/core/frame.h"
#include "net/frame_codec.h"
#include "net/network_settings.h"

Link::Link(sv name, sv codeNames) : name_(name), codeNames_(codeNames) { the<Frame>().at(Moment::Inbox).on(this, &Link::update); }

void Link::connect(std::string host, u16 port) {
  disconnect();
  droppedBefore_.clear();
  connectTimeOut_.in(10);
  wanted_ = {std::move(host), port};
}

bool Link::disconnect() {
  connectTimeOut_.stop();
  wanted_.reset();
  ++number_;
  if (auto old = std::move(connection_)) {
    auto rest = old->news().packets;
    std::move(rest.begin(), rest.end(), std::back_inserter(queue_));
  }
  return std::exchange(connected_, false);
}

void Link::transmit(const OutPacket& packet) {
  if (connected_) connection_->send(the<PacketEncode>().Encode(packet.Code(), packet.Payload()));
  else dropped(packet.Code(), "not connected");
}

void Link::dropped(u16 code, const char* why) {
  if (!droppedBefore_.emplace(code, why).second) return;
  sv known = enumName(codeNames_, code);
  log(Log::Info, name_, ": dropped ", known.empty() ? str("opcode ", code) : std::string(known), ", ", why);
}

void Link::update() {
  TcpConnection::News news;
  if (connection_) news = connection_->news();
  u32 number = number_;
  if (news.opened) {
    connected_ = true;
    connectTimeOut_.stop();
    opened();
  }
  std::move(news.packets.begin(), news.packets.end(), std::back_inserter(queue_));
  for (auto& packet : std::exchange(queue_, {})) received(packet);
  if (!news.end.empty() && number == number_) {  // not when a handler has closed or replaced it
    log(Log::Warning, name_, ": ", connected_ ? "connection lost: " : "no connection: ", news.end);
    if (connected_) lost();  // else the time-out of the connect decides what is next
  }
  if (connectTimeOut_.passed()) connectTimedOut();
  eachFrame();
  if (wanted_) {
    auto [host, port] = *std::exchange(wanted_, {});
    connection_ = std::make_unique<TcpConnection>(std::move(host), port, the<NetworkSettings>().keys);
  }
}
