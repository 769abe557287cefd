#include "engine/platform/app_links.h"

#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <fstream>
#include <sstream>

#include "engine/core/client.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/platform/device.h"

namespace fs = std::filesystem;

AppLinks::AppLinks() {
  if (auto& folder = Client::current().environment.dataFolder; !folder.empty()) place_ = folder / "links";
  the<Frame>().at(Moment::Inbox).on(this, &AppLinks::update);
}
AppLinks::~AppLinks() {
  for (int v : visitors_) close(v);
  if (socket_ < 0) return;
  close(socket_);
  unlink(place_.c_str());
}

// One message is one link.
template <class Use>
static bool withSocket(const fs::path& place, int& s, Use use) {
  sockaddr_un address{AF_UNIX, {}};
  if (place.empty() || place.native().size() >= sizeof address.sun_path) return false;
  std::memcpy(address.sun_path, place.c_str(), place.native().size());
  s = socket(AF_UNIX, SOCK_SEQPACKET | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  if (s >= 0 && use(reinterpret_cast<sockaddr*>(&address), socklen_t(sizeof address)) == 0) return true;
  if (s >= 0) close(std::exchange(s, -1));
  return false;
}
static bool knock(const fs::path& place, int& s) {
  return withSocket(place, s, [&](sockaddr* a, socklen_t size) { return connect(s, a, size); });
}

bool AppLinks::handOver(const std::string& link) {
  int s;
  if (link.size() > kLongest || !knock(place_, s)) return false;
  bool sent = send(s, link.data(), link.size(), MSG_NOSIGNAL) == ssize_t(link.size());
  close(s);
  return sent;
}

void AppLinks::listen() {
  int other;
  if (socket_ >= 0 || place_.empty()) return;
  if (knock(place_, other)) return void(close(other));  // somebody else is the one that runs
  std::error_code ignored;
  fs::create_directories(place_.parent_path(), ignored);
  unlink(place_.c_str());  // of one that was killed
  bool ready = withSocket(place_, socket_, [&](sockaddr* a, socklen_t size) {
    mode_t before = umask(0077);  // the player's own programs only
    int failed = bind(socket_, a, size);
    umask(before);
    return failed ? failed : ::listen(socket_, 4);
  });
  if (!ready) log(Log::Warning, "links cannot be received at ", place_.string());
}

void AppLinks::update() {
  for (int v;
       socket_ >= 0 && visitors_.size() < 8 && (v = accept4(socket_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;)
    visitors_.push_back(v);
  std::vector<std::string> links;
  std::erase_if(visitors_, [&](int v) {
    std::string link(kLongest, '\0');
    ssize_t size = recv(v, link.data(), link.size(), 0);
    if (size < 0 && (errno == EAGAIN || errno == EINTR)) return false;
    close(v);
    if (size > 0) links.push_back(link.substr(0, size_t(size)));
    return true;
  });
  for (auto& link : links) deliver(link);
  if (waiting_.empty() || activated_.empty()) return;
  for (auto& link : std::exchange(waiting_, {})) activated_.raise(link);
}

void AppLinks::deliver(const std::string& link) {
  bool own = link.starts_with(str(kScheme, ":")) && std::none_of(link.begin(), link.end(), [](char c) { return u8(c) < 32; });
  if (!own) return log(Log::Warning, "what came as a link is none");
  if (waiting_.size() < 16) waiting_.push_back(link);
}

// ---- the desktop's side

void AppLinks::registerScheme() {
  auto& environment = Client::current().environment;
  if (environment.dataFolder.empty()) return;
  std::error_code ignored;
  std::string program;
  for (char c : fs::read_symlink("/proc/self/exe", ignored).string()) {
    if (sv("\"`$\\").find(c) != sv::npos) program += "\\\\";
    program += c == '%' ? "%%" : std::string(1, c);
  }
  std::string name = environment.applicationId + ".desktop", type = str("x-scheme-handler/", kScheme);
  std::string entry = str("[Desktop Entry]\nType=Application\nName=", environment.productName, "\nExec=\"", program,
                          "\" %u\nMimeType=", type, ";\nNoDisplay=true\nTerminal=false\n");
  fs::path file = environment.dataFolder.parent_path() / "applications" / name;
  std::ifstream in(file);
  std::stringstream now;
  now << in.rdbuf();
  if (now.str() == entry) return;
  fs::create_directories(file.parent_path(), ignored);
  if (std::ofstream(file) << entry) startProgram({"xdg-mime", "default", name, type});
}
