// HTTP GET, never blocking a frame. http and https only, also after redirects; https stays https.
//   auto answer = the<Http>().get({.address = "https://…"});   co_await answer;   if (answer->ok()) use(answer->body);
#pragma once
#include "engine/core/routine.h"

struct HttpRequest {
  std::string address;
  std::filesystem::path file;  // the body goes there, growing while it arrives; none: into memory
  bool uncached = false;       // proxies must not answer by themselves
  u64 mostBytes = 64 << 20;    // more is an error
  u64 leaveFree = 0;           // bytes on the file's disk: below that it counts as full
  f64 connectSeconds = 10;
  f64 stallSeconds = 15;  // without a byte
  f64 wholeSeconds = 0;   // 0: no limit
};

struct HttpAnswer : Operation {
  i32 status = 0;         // 0: nothing arrived
  std::string error;      // empty when all went well
  bool refused = false;   // this side ended it: address, size or disk
  bool diskFull = false;  // the file could not be written
  Bytes body;
  std::atomic<u64> received = 0, expected = 0;  // while it runs; 0 expected: not told
  std::atomic<bool> cancelled = false;          // may be set at any time
  bool ok() const { return done && error.empty(); }
  sv text() const { return {reinterpret_cast<const char*>(body.data()), body.size()}; }
};

class Http {  // the<Http>()
 public:
  Http();
  ~Http();
  std::shared_ptr<HttpAnswer> get(HttpRequest);
  // The same with a call when it is done; not when the owner is gone by then. None: nobody's.
  std::shared_ptr<HttpAnswer> get(HttpRequest, Thing* owner, std::function<void(HttpAnswer&)>);

 private:
  struct Body;
  std::unique_ptr<Body> body_;
};

std::string escapedForAddress(sv);     // percent-encoded
std::string unescapedFromAddress(sv);  // "+" is a blank
// name=value behind the "?", decoded; the first of a name counts
std::map<std::string, std::string, std::less<>> queryOf(sv address);
bool isWebAddress(sv);  // http or https, with a host
