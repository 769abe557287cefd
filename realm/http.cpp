#include "engine/platform/http.h"
#include "realm/network.h"

namespace {
WebRequest parse(sv line) {  // GET /path?name=value&name=value HTTP/1.1
  WebRequest request;
  line.remove_prefix(std::min(line.find(' ') + 1, line.size()));
  line = line.substr(0, line.find(' '));
  request.path = unescapedFromAddress(line.substr(0, line.find('?')));
  request.query = queryOf(line);
  return request;
}

struct Exchange : std::enable_shared_from_this<Exchange> {
  Exchange(Realm& r, tcp::socket s) : realm(r), socket(std::move(s)) {}
  Realm& realm;
  tcp::socket socket;
  std::string text;

  void read() {
    asio::async_read_until(socket, asio::dynamic_buffer(text, 65536), "\r\n\r\n",
                           [self = shared_from_this()](asio::error_code error, size_t) {
                             if (!error) self->reply();
                           });
  }
  void reply() {
    WebAnswer answer = realm.answer(parse(sv(text).substr(0, text.find('\r'))));
    text = str("HTTP/1.1 ", answer.status, answer.status == 200 ? " OK" : " Error", "\r\nContent-Type: ", answer.type,
               "\r\nContent-Length: ", answer.body.size(), "\r\nConnection: close\r\n\r\n", answer.body);
    asio::async_write(socket, asio::buffer(text), [self = shared_from_this()](asio::error_code, size_t) {
      asio::error_code ignored;
      self->socket.shutdown(tcp::socket::shutdown_send, ignored);
    });
  }
};
}  // namespace

void serveHttp(Realm& realm, tcp::socket socket) { std::make_shared<Exchange>(realm, std::move(socket))->read(); }

WebAnswer Realm::answer(const WebRequest& request) const {
  for (auto path = http_.rbegin(); path != http_.rend(); ++path)
    if (request.path.starts_with(path->first)) return path->second(request);
  return {404, "not here"};
}
