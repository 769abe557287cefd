#include "realm/network.h"

void Peer::Wire::start(Realm& realm, tcp::socket socket, bool game) {
  asio::error_code gone;
  u16 port = socket.local_endpoint(gone).port();
  socket.set_option(tcp::no_delay(true), gone);
  if (gone) return;
  std::shared_ptr<Peer> peer(new Peer(realm, game, port));
  peer->wire_ = std::make_shared<Wire>(peer, std::move(socket));
  realm.peers.push_back(peer);
  peer->wire_->read();
  if (auto& greet = game ? realm.greetGame : realm.greetConnect) greet(*peer);
}

void Peer::Wire::read() {
  socket.async_read_some(asio::buffer(buffer), [self = shared_from_this()](asio::error_code error, size_t n) {
    if (!self->peer) return;
    std::vector<InPacket> packets;
    if (error || !self->receive.WriteData({self->buffer.data(), n}, packets)) return self->end();
    for (auto& packet : packets)
      if (auto who = self->peer) who->realm.dispatch(*who, packet);  // a handler may close it
    if (self->peer) self->read();
  });
}

void Peer::Wire::write(Bytes bytes, bool joinLast) {
  if (joinLast && unsent.size() > size_t(writing)) unsent.back().insert(unsent.back().end(), bytes.begin(), bytes.end());
  else unsent.push_back(std::move(bytes));
  flush();
}
void Peer::Wire::flush() {
  if (writing) return;
  if (unsent.empty()) {
    if (closing) end();
    return;
  }
  writing = true;
  asio::async_write(socket, asio::buffer(unsent.front()), [self = shared_from_this()](asio::error_code error, size_t) {
    self->writing = false;
    if (!self->peer) return;
    if (error) return self->end();
    self->unsent.pop_front();
    self->flush();
  });
}

void Peer::Wire::end() {
  auto gone = std::exchange(peer, nullptr);  // lives until this function returns
  if (!gone) return;
  asio::error_code ignored;
  socket.close(ignored);
  std::erase(gone->realm.peers, gone);
  if (gone->realm.clientLeft) gone->realm.clientLeft(*gone);
}

void Peer::close() {
  wire_->closing = true;
  wire_->flush();
}

void Peer::after(f64 seconds, std::function<void(Peer&)> call) {
  if (wire_->peer) realm.later_.push_back({realm.now_ + seconds, wire_->peer, visits, std::move(call)});
}

void Peer::send(const OutPacket& packet) {
  if (!wire_->peer || wire_->closing || wire_->stalled) return;
  auto frameOf = [&](u16 code) { return realm.network_->encode.Encode(code, packet.Payload()); };
  Bytes frame = frameOf(packet.Code());
  auto cut = [&](size_t length) {
    frame.resize(length);
    wire_->write(std::move(frame));
    close();
  };
  switch (realm.fault ? realm.fault(packet.Code(), game) : Fault::None) {
    case Fault::None: break;
    case Fault::ByteByByte:
      for (u8 b : frame) wire_->write({b}, false);
      return;
    case Fault::CutHeader: return cut(7);
    case Fault::CutPayload: return cut(12 + packet.Payload().size() / 2);
    case Fault::Stall: wire_->stalled = true; return;
    case Fault::Reset: {
      asio::error_code ignored;
      wire_->socket.set_option(asio::socket_base::linger(true, 0), ignored);
      return wire_->end();
    }
    case Fault::WrongLength: frame[11] ^= 0x80; break;  // the shift keeps this bit's meaning: the length turns negative
    case Fault::UnknownOpcode: wire_->write(frameOf(60000)); break;
    case Fault::Twice: wire_->write(frame); break;
    case Fault::Flood:
      for (int i = 0; i < 10000; ++i) wire_->write(frameOf(60000));
      break;
  }
  wire_->write(std::move(frame));
}
