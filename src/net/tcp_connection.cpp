#include "net/tcp_connection.h"

#include <netinet/tcp.h>

#include <asio.hpp>

#include "engine/core/client.h"
#include "net/frame_codec.h"

using asio::ip::tcp;

namespace {
struct NetworkThread {
  // Shared: connections and name look-ups may outlive the thread by a moment. What it has queued never holds it itself.
  std::shared_ptr<asio::io_context> io = std::make_shared<asio::io_context>(1);
  asio::executor_work_guard<asio::io_context::executor_type> work{io->get_executor()};
  std::thread thread{[io = io] { io->run(); }};
  ~NetworkThread() {
    io->stop();
    thread.join();
  }
};
constexpr size_t kMostHeld = 4 << 20;  // received bytes that wait for the main thread; then the socket is left alone
}  // namespace

struct TcpConnection::Wire : std::enable_shared_from_this<Wire> {
  Wire(asio::io_context& io, const FrameKeys& keys) : socket(io), receive(keys) {}

  std::mutex lock;  // for these three
  News fresh;
  size_t held = 0;
  bool paused = false;

  // All else belongs to the network thread.
  tcp::socket socket;
  TcpReceive receive;
  std::array<u8, 65536> buffer;
  Bytes unsent;
  bool open = false, over = false, blocked = false;

  template <class F>
  auto guarded(F f) {  // a completion, unless the connection has ended meanwhile
    return [self = shared_from_this(), f](asio::error_code error, auto... rest) {
      if (self->over) return;
      if (error) self->end(error == asio::error::eof ? "closed by the server" : error.message());
      else f(rest...);
    };
  }
  void connect(const std::vector<tcp::endpoint>& to) {
    asio::async_connect(socket, to, guarded([this](const tcp::endpoint&) { connected(); }));
  }
  void connected() {
    asio::error_code ignored;
    socket.set_option(tcp::no_delay(true), ignored);
    socket.non_blocking(true, ignored);
    endWhenCut();
    open = true;
    {
      std::lock_guard hold(lock);
      fresh.opened = true;
    }
    flush();
    read();
  }
  void endWhenCut() {  // a pulled cable says nothing: without this the system goes on for a quarter of an hour
    constexpr int kOn = 1, kSeconds = 30, kMilliseconds = kSeconds * 1000, kAgain = 10;
    auto set = [&](int level, int option, const int& value) {
      setsockopt(socket.native_handle(), level, option, &value, sizeof value);
    };
    set(SOL_SOCKET, SO_KEEPALIVE, kOn);
    set(IPPROTO_TCP, TCP_KEEPIDLE, kSeconds);
    set(IPPROTO_TCP, TCP_KEEPINTVL, kAgain);
    set(IPPROTO_TCP, TCP_USER_TIMEOUT, kMilliseconds);
  }
  void read() {
    socket.async_read_some(asio::buffer(buffer), guarded([this](size_t n) { take(n); }));
  }
  void take(size_t n) {
    std::vector<InPacket> packets;
    bool wellFormed = receive.WriteData({buffer.data(), n}, packets), goOn;
    {
      std::lock_guard hold(lock);
      std::move(packets.begin(), packets.end(), std::back_inserter(fresh.packets));
      held += n;
      paused = held > kMostHeld;
      goOn = !paused;
    }
    if (!wellFormed) end("received what is no frame");
    else if (goOn) read();
  }
  void flush() {  // what the system takes now; the rest as soon as it takes more
    while (open && !over && !blocked && !unsent.empty()) {
      asio::error_code error;
      size_t n = socket.write_some(asio::buffer(unsent), error);
      unsent.erase(unsent.begin(), unsent.begin() + i64(n));
      if (error == asio::error::would_block) {
        blocked = true;
        socket.async_wait(tcp::socket::wait_write, guarded([this] { blocked = false, flush(); }));
      } else if (error) {
        end(error.message());
      }
    }
  }
  void end(std::string why) {
    if (over) return;
    over = true;
    asio::error_code ignored;
    socket.shutdown(tcp::socket::shutdown_both, ignored);
    socket.close(ignored);
    std::lock_guard hold(lock);
    fresh.end = std::move(why);
  }
};

// Looked up by a thread of its own: the system's look-up can neither be stopped nor given a time-out.
static void resolve(std::string host, u16 port, std::function<void(std::vector<tcp::endpoint>, std::string error)> then) {
  asio::error_code error;
  if (auto address = asio::ip::make_address(host, error); !error) return then({{address, port}}, "");
  std::thread([host = std::move(host), port, then = std::move(then)] {
    asio::io_context own;
    asio::error_code failed;
    std::vector<tcp::endpoint> found;
    for (auto& entry : tcp::resolver(own).resolve(host, std::to_string(port), failed)) found.push_back(entry.endpoint());
    // They are tried in turn. In many networks IPv6 leads nowhere, and the link would be given up before the next one's turn.
    std::ranges::stable_partition(found, [](auto& e) { return e.address().is_v4(); });
    then(std::move(found), failed ? failed.message() : "");
  }).detach();
}

TcpConnection::TcpConnection(std::string host, u16 port, const FrameKeys& keys) {
  auto io = the<NetworkThread>().io;
  _wire = std::make_shared<Wire>(*io, keys);
  _io = io;
  resolve(std::move(host), port, [both = std::pair(io, _wire)](std::vector<tcp::endpoint> found, std::string error) {
    asio::post(*both.first, [wire = both.second, found = std::move(found), error = std::move(error)] {
      if (wire->over) return;
      if (found.empty()) wire->end(error);
      else wire->connect(found);
    });
  });
}
TcpConnection::~TcpConnection() {
  asio::post(_wire->socket.get_executor(), [wire = _wire] { wire->end("closed"); });
}

TcpConnection::News TcpConnection::news() {
  std::lock_guard hold(_wire->lock);
  if (std::exchange(_wire->paused, false))
    asio::post(_wire->socket.get_executor(), [wire = _wire] {
      if (!wire->over) wire->read();
    });
  _wire->held = 0;
  News now = std::move(_wire->fresh);
  _wire->fresh = {};
  return now;
}

void TcpConnection::send(Bytes frame) {
  asio::post(_wire->socket.get_executor(), [wire = _wire, frame = std::move(frame)] {
    wire->unsent.insert(wire->unsent.end(), frame.begin(), frame.end());
    wire->flush();
  });
}
