#include "realm/realm.h"

#include <chrono>
#include <random>

#include "engine/bundle/bundle.h"
#include "map/tile_grid.h"
#include "realm/network.h"

i32 roll(i32 low, i32 high) {
  static std::minstd_rand chance(11);
  return low + i32(chance() % u32(std::max(high - low + 1, 1)));
}

Realm::Realm(RealmOptions options)
    : bundles(std::move(options.bundles)), pace(options.pace), network_(std::make_unique<Network>()) {
  auto port = [&](u16 fixed) { return options.fixedPorts ? fixed : u16(0); };
  httpPort = listen(Service::Http, port(44480));
  connectPort = listen(Service::Connect, port(44407));
  u16 next = 55901;
  for (auto& group : state.groups)
    for (auto& channel : group.channels) {
      channel.port = listen(Service::Game, port(next++));
      for (size_t i = 0; i < channel.mirrors.size(); ++i) channel.mirrorPorts.push_back(listen(Service::Game, port(next++)));
    }
  addContent(*this);
  addConnectServer(*this);
  addAccounts(*this);
  addGameServer(*this);
  addItems(*this);
  addUses(*this);
  addShops(*this);
  addUpgrades(*this);
  addImprovements(*this);
  addMakers(*this);
  addMarket(*this);
  addCharacterMarket(*this);
  addCashShop(*this);
  addWorld(*this);
  addGround(*this);
  addSocial(*this);
  addFactions(*this);
  addCompany(*this);
  addLetters(*this);
  addMining(*this);
  addSkillTrees(*this);
  addWars(*this);
  addTraining(*this);
  addFights(*this);
  addEvents(*this);
  addArenas(*this);
  addTournaments(*this);
  addHunting(*this);
  addActivities(*this);
  addSpecialEvents(*this);
  addErrands(*this);
  addGoals(*this);
  addCharacter(*this);
}
Realm::~Realm() {
  clientLeft = nullptr;
  for (auto& peer : std::vector(peers)) peer->wire_->end();
}

u16 Realm::listen(Service service, u16 port, const char* address) {
  tcp::endpoint place(asio::ip::make_address(address), port);
  auto& acceptor = network_->acceptors.emplace_back(network_->io, place);  // throws when somebody else has the port
  network_->accept(*this, acceptor, service);
  return acceptor.local_endpoint().port();
}

void Realm::Network::accept(Realm& realm, tcp::acceptor& acceptor, Service service) {
  acceptor.async_accept([this, &realm, &acceptor, service](asio::error_code error, tcp::socket socket) {
    if (error) return;
    if (service == Service::Http) serveHttp(realm, std::move(socket));
    else Peer::Wire::start(realm, std::move(socket), service == Service::Game);
    accept(realm, acceptor, service);
  });
}

void Realm::run(f64 seconds) {
  now_ += seconds;
  for (auto& peer : std::vector(peers)) lookAtDues(*peer);
  network_->io.poll();
  for (size_t i = 0; i < later_.size();) {
    if (later_[i].at > now_) {
      ++i;
      continue;
    }
    Later due = std::move(later_[i]);
    later_.erase(later_.begin() + i64(i));
    if (auto peer = due.peer.lock(); peer && peer->visits == due.visit) due.call(*peer);
  }
}
void Realm::lookAtDues(Peer& peer) {
  if (!peer.character) peer.isThere = false;  // another link plays it now
  for (auto& look : dues)
    if (peer.game && peer.account) look(peer);
}
void Realm::wait() { network_->io.run_one_for(std::chrono::milliseconds(10)); }

void Realm::dispatch(Peer& peer, InPacket& packet) {
  if (log_.size() == 100000) log_.pop_front();
  log_.push_back({peer.game, packet.Code(), packet.Payload()});
  if (packet.Code() != u16(PacketCode::PING)) peer.heardAt = now_;
  auto& handlers = handlers_[peer.game];
  if (auto handler = handlers.find(packet.Code()); handler != handlers.end()) handler->second(peer, packet);
}

std::vector<Bytes> Realm::received(bool game, u16 code) const {
  std::vector<Bytes> found;
  for (auto& r : log_)
    if (r.game == game && r.code == code) found.push_back(r.payload);
  return found;
}

void Realm::sendAll(const OutPacket& packet, bool game) {
  for (auto& peer : std::vector(peers))
    if (peer->game == game) peer->send(packet);
}

std::tm Realm::clockAt(f64 time) const {
  const std::time_t then = opened_ + std::time_t(time);
  std::tm parts{};
  localtime_r(&then, &parts);
  return parts;
}
i64 Realm::today() const {
  using namespace std::chrono;
  const std::tm now = clockAt(now_);
  const year_month_day date(year(now.tm_year + 1900), month(unsigned(now.tm_mon + 1)), day(unsigned(now.tm_mday)));
  return sys_days(date).time_since_epoch().count();
}
std::tuple<u16, u8, u8> Realm::dateIn(i32 more) const {
  using namespace std::chrono;
  const year_month_day d(sys_days(days(today() + more)));
  return {u16(i32(d.year())), u8(unsigned(d.month())), u8(unsigned(d.day()))};
}
i64 Realm::leftOfDay(i64 more) const {
  std::tm midnight = clockAt(now_);
  midnight.tm_mday += i32(more) + 1;
  midnight.tm_hour = midnight.tm_min = midnight.tm_sec = 0;
  midnight.tm_isdst = -1;  // summer time may begin or end until then
  return std::mktime(&midnight) - opened_ - i64(now_);
}

const TileGrid& Realm::ground(u16 world) {
  auto [place, isNew] = grounds_.try_emplace(world);
  if (!isNew) return *place->second;
  place->second = std::make_unique<TileGrid>();
  const auto file = bundles / str("world", world + 1);
  if (bundles.empty() || !std::filesystem::exists(file)) return *place->second;
  auto map = Bundle::open(file);
  if (auto* tiles = map->find("tiles", EntryType::Data)) place->second->Load(tiles->bytes);
  return *place->second;
}
