// A web server for tests.
#pragma once
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/log.h"

inline std::string page(sv body, sv status = "200 OK", sv more = "") {
  return str("HTTP/1.1 ", status, "\r\nContent-Length: ", body.size(), "\r\nConnection: close\r\n", more, "\r\n", body);
}

// Answers each connection with the same bytes, then closes or stalls.
class SmallServer {
 public:
  SmallServer(std::string answer, bool stalls = false) {
    socket_ = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in a{};
    a.sin_family = AF_INET;
    a.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    bind(socket_, reinterpret_cast<sockaddr*>(&a), sizeof a);
    listen(socket_, 8);
    socklen_t size = sizeof a;
    getsockname(socket_, reinterpret_cast<sockaddr*>(&a), &size);
    address = str("http://127.0.0.1:", ntohs(a.sin_port), "/");
    thread_ = std::thread([this, answer, stalls] {
      for (int c; (c = accept(socket_, nullptr, nullptr)) >= 0;) {
        char request[4096];
        if (recv(c, request, sizeof request, 0) > 0) (void)!send(c, answer.data(), answer.size(), MSG_NOSIGNAL);
        if (stalls) open_.push_back(c);
        else close(c);
      }
    });
  }
  ~SmallServer() {
    shutdown(socket_, SHUT_RDWR);
    close(socket_);
    thread_.join();
    for (int c : open_) close(c);
  }
  std::string address;

 private:
  int socket_;
  std::vector<int> open_;
  std::thread thread_;
};
