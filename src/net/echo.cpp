#include "net/echo.h"

#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/clock.h"

namespace {
struct Socket {
  int fd;
  Socket(const addrinfo& to, int type, int protocol, int seconds) : fd(socket(to.ai_family, type | SOCK_CLOEXEC, protocol)) {
    timeval limit{seconds, 0};
    if (fd >= 0)
      setsockopt(fd, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit),
          setsockopt(fd, SOL_SOCKET, SO_SNDTIMEO, &limit, sizeof limit);
  }
  ~Socket() {
    if (fd >= 0) close(fd);
  }
  bool connectTo(const addrinfo& to) const { return fd >= 0 && connect(fd, to.ai_addr, to.ai_addrlen) == 0; }
};

bool echo(const addrinfo& to) {  // the system fills in identity and checksum; it may forbid such sockets
  bool v6 = to.ai_family == AF_INET6;
  u8 request[16] = {u8(v6 ? 128 : 8)}, reply[64];
  Socket s(to, SOCK_DGRAM, v6 ? int(IPPROTO_ICMPV6) : int(IPPROTO_ICMP), 1);
  return s.connectTo(to) && send(s.fd, request, sizeof request, 0) == sizeof request && recv(s.fd, reply, sizeof reply, 0) > 0 &&
         reply[0] == (v6 ? 129 : 0);
}

i32 measure(const std::string& host, u16 port, std::atomic<bool>& byConnection) {
  addrinfo wanted{}, *found = nullptr;
  wanted.ai_socktype = SOCK_STREAM;
  if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0) return EchoTime::kFailed;
  std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> list(found, freeaddrinfo);
  f64 start = Clock::real();
  auto passed = [&] { return i32((Clock::real() - start) * 1000); };
  if (echo(*found)) return passed();
  byConnection = true;
  start = Clock::real();
  return Socket(*found, SOCK_STREAM, 0, 5).connectTo(*found) ? passed() : EchoTime::kFailed;
}
}  // namespace

std::shared_ptr<const EchoTime> MeasureEcho(std::string host, u16 port) {
  auto time = std::make_shared<EchoTime>();
  std::thread([time, host = std::move(host), port] { time->milliseconds = measure(host, port, time->byConnection); }).detach();
  return time;
}
