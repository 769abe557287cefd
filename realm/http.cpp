#include "realm/network.h"

namespace {
std::string decoded(sv text) {  // %2B and the like; "+" is a blank
  std::string out;
  for (size_t i = 0; i < text.size(); ++i) {
    u8 value;
    if (text[i] == '%' && i + 2 < text.size() && std::from_chars(&text[i + 1], &text[i + 3], value, 16).ptr == &text[i + 3]) {
      out += char(value);
      i += 2;
    } else {
      out += text[i] == '+' ? ' ' : text[i];
    }
  }
  return out;
}

WebRequest parse(sv line) {  // GET /path?name=value&name=value HTTP/1.1
  WebRequest request;
  line.remove_prefix(std::min(line.find(' ') + 1, line.size()));
  line = line.substr(0, line.find(' '));
  request.path = decoded(line.substr(0, line.find('?')));
  line.remove_prefix(std::min(line.find('?'), line.size()));
  for (sv pair : split(line.substr(std::min<size_t>(1, line.size())), '&')) {
    sv name = pair.substr(0, pair.find('='));
    request.query[decoded(name)] = decoded(pair.substr(std::min(name.size() + 1, pair.size())));
  }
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
