#include "engine/platform/http.h"

#include <curl/curl.h>

#include "engine/core/client.h"
#include "engine/core/inbox.h"
#include "engine/core/log.h"
#include "engine/platform/device.h"

namespace {
struct Transfer {
  HttpRequest request;
  std::shared_ptr<HttpAnswer> answer;
  RawRef owner;
  std::function<void(HttpAnswer&)> then;
  bool hasOwner = false, refused = false, diskFull = false;
  CURL* easy = nullptr;
  curl_slist* headers = nullptr;
  FILE* file = nullptr;
  Bytes body;
  std::string trouble;
  char message[CURL_ERROR_SIZE] = "";

  ~Transfer() {
    if (file) fclose(file);
    if (easy) curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }
  void noRoom() {
    trouble = str(request.file.string(), ": ", std::strerror(errno));
    diskFull = true;
  }
  bool hasRoom(size_t size) const { return request.leaveFree == 0 || freeBytes(request.file) >= request.leaveFree + size; }
  static size_t take(char* data, size_t one, size_t count, void* self) {
    auto& t = *static_cast<Transfer*>(self);
    size_t size = one * count;
    if (t.answer->received + size > t.request.mostBytes) return t.trouble = "too large", 0;
    if (t.file && !t.hasRoom(size)) return errno = ENOSPC, t.noRoom(), 0;
    if (t.file && fwrite(data, 1, size, t.file) != size) return t.noRoom(), 0;
    if (!t.file) t.body.insert(t.body.end(), data, data + size);
    t.answer->received += size;
    return size;
  }
  static int progress(void* self, curl_off_t total, curl_off_t, curl_off_t, curl_off_t) {
    auto& t = *static_cast<Transfer*>(self);
    t.answer->expected = u64(std::max<curl_off_t>(total, 0));
    return t.answer->cancelled;
  }
  bool begin() {
    if (!request.file.empty() && !(file = fopen(request.file.c_str(), "wb"))) return noRoom(), false;
    easy = curl_easy_init();
    auto set = [&](CURLoption o, auto v) { curl_easy_setopt(easy, o, v); };
    set(CURLOPT_URL, request.address.c_str());
    if (request.uncached) set(CURLOPT_HTTPHEADER, headers = curl_slist_append(nullptr, "Cache-Control: no-cache"));
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    bool safe = std::tolower(u8(request.address[4])) == 's';  // "https": what was asked for safely is not fetched in the open
    set(CURLOPT_REDIR_PROTOCOLS_STR, safe ? "https" : "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_FAILONERROR, 1L);
    set(CURLOPT_CONNECTTIMEOUT_MS, long(request.connectSeconds * 1000));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, std::max(1L, long(request.stallSeconds + 0.5)));
    set(CURLOPT_TIMEOUT_MS, long(request.wholeSeconds * 1000));
    set(CURLOPT_WRITEFUNCTION, &take);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_XFERINFOFUNCTION, &progress);
    set(CURLOPT_XFERINFODATA, this);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_ERRORBUFFER, message);
    set(CURLOPT_QUICK_EXIT, 1L);  // nobody waits for a name server that says nothing: neither other transfers, nor whoever quits
    set(CURLOPT_PRIVATE, this);
    return true;
  }
};
using Owned = std::shared_ptr<Transfer>;

void deliver(Transfer& t) {  // on the main thread
  t.answer->body = std::move(t.body);
  t.answer->error = t.trouble;
  t.answer->refused = t.refused;
  t.answer->diskFull = t.diskFull;
  t.answer->done = true;
  if (t.then && (!t.hasOwner || t.owner.thing())) t.then(*t.answer);
}
}  // namespace

struct Http::Body {
  Poster post = the<Inbox>().poster();
  CURLM* multi = nullptr;
  std::mutex lock;
  std::vector<Owned> fresh;
  std::atomic<bool> stop = false;
  std::thread thread;
  std::vector<Owned> running;  // of the thread

  void finish(Owned t, sv trouble) {
    if (t->file && fclose(std::exchange(t->file, nullptr)) != 0 && t->trouble.empty()) t->noRoom();
    t->refused = !t->trouble.empty();
    if (t->trouble.empty()) t->trouble = trouble;
    post([t] { deliver(*t); });
  }
  void work() {
    while (!stop) {
      std::vector<Owned> now;
      {
        std::lock_guard hold(lock);
        now.swap(fresh);
      }
      for (auto& t : now) {
        if (!t->begin()) finish(t, "");
        else curl_multi_add_handle(multi, t->easy), running.push_back(t);
      }
      int open = 0, left = 0;
      curl_multi_perform(multi, &open);
      while (CURLMsg* m = curl_multi_info_read(multi, &left)) {
        if (m->msg != CURLMSG_DONE) continue;
        auto i = std::find_if(running.begin(), running.end(), [&](auto& t) { return t->easy == m->easy_handle; });
        CURLcode code = m->data.result;
        Owned t = *i;
        running.erase(i);
        long status = 0;
        curl_easy_getinfo(t->easy, CURLINFO_RESPONSE_CODE, &status);
        t->answer->status = i32(status);
        curl_multi_remove_handle(multi, t->easy);
        finish(t, code == CURLE_OK ? "" : *t->message ? t->message : curl_easy_strerror(code));
      }
      curl_multi_poll(multi, nullptr, 0, 500, nullptr);
    }
    for (auto& t : running) curl_multi_remove_handle(multi, t->easy);
    running.clear();
  }
};

Http::Http() : body_(std::make_unique<Body>()) {
  static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
  (void)once;
  body_->multi = curl_multi_init();
  body_->thread = std::thread([b = body_.get()] { b->work(); });
}
Http::~Http() {
  body_->stop = true;
  curl_multi_wakeup(body_->multi);
  body_->thread.join();
  curl_multi_cleanup(body_->multi);
}

static std::shared_ptr<HttpAnswer> begin(HttpRequest r, Thing* owner, std::function<void(HttpAnswer&)> then, std::mutex& lock,
                                         std::vector<Owned>& fresh) {
  auto t = std::make_shared<Transfer>();
  t->answer = std::make_shared<HttpAnswer>();
  t->request = std::move(r);
  t->owner = RawRef(owner);
  t->hasOwner = owner;
  t->then = std::move(then);
  if (!isWebAddress(t->request.address)) {
    t->trouble = "not a web address";
    t->refused = true;
    the<Inbox>().poster()([t] { deliver(*t); });
    return t->answer;
  }
  std::lock_guard hold(lock);
  fresh.push_back(t);
  return t->answer;
}
std::shared_ptr<HttpAnswer> Http::get(HttpRequest r) { return get(std::move(r), nullptr, nullptr); }
std::shared_ptr<HttpAnswer> Http::get(HttpRequest r, Thing* owner, std::function<void(HttpAnswer&)> then) {
  auto a = begin(std::move(r), owner, std::move(then), body_->lock, body_->fresh);
  curl_multi_wakeup(body_->multi);
  return a;
}

std::string escapedForAddress(sv s) {
  std::string out;
  for (char c : s) {
    if (std::isalnum(u8(c)) || sv("-_.~").find(c) != sv::npos) out += c;
    else {
      char hex[4];
      std::snprintf(hex, sizeof hex, "%%%02X", u8(c));
      out += hex;
    }
  }
  return out;
}
bool isWebAddress(sv s) {
  for (sv scheme : {"http://", "https://"}) {
    if (s.size() <= scheme.size()) continue;
    bool same = std::equal(scheme.begin(), scheme.end(), s.begin(), [](char a, char b) { return a == std::tolower(u8(b)); });
    if (same && s[scheme.size()] != '/' && std::none_of(s.begin(), s.end(), [](char c) { return u8(c) <= 32; })) return true;
  }
  return false;
}

std::string unescapedFromAddress(sv text) {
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
std::map<std::string, std::string, std::less<>> queryOf(sv address) {
  std::map<std::string, std::string, std::less<>> query;
  address.remove_prefix(std::min(address.find('?'), address.size()));
  address.remove_prefix(std::min<size_t>(1, address.size()));
  while (!address.empty()) {
    sv pair = address.substr(0, address.find('&'));
    address.remove_prefix(std::min(pair.size() + 1, address.size()));
    size_t equals = std::min(pair.find('='), pair.size());
    if (equals > 0)
      query.emplace(unescapedFromAddress(pair.substr(0, equals)),
                    unescapedFromAddress(pair.substr(std::min(equals + 1, pair.size()))));
  }
  return query;
}
