/*
 * Leads each request through a chain of callbacks. request() has the worker open a stored file, or
 * goes straight to fetch(), which downloads to a part file or to memory; check() then opens what
 * came, renames it into place and calls finish(). A Source travels along by value, and its unknown
 * address stands for the one further attempt that is left. The callbacks hold the request weakly,
 * so a caller who drops it ends the download, while files are still tidied up or stored.
 */
#include "engine/bundle/cache.h"

#include <signal.h>
#include <unistd.h>

#include "engine/core/client.h"
#include "engine/core/encode.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "engine/core/worker.h"
#include "engine/platform/device.h"

namespace fs = std::filesystem;
static constexpr u64 kMostBytes = u64(4) << 30, kMostInMemory = u64(1) << 29, kMostAboveSize = 64 << 20;

// The job fills this and the callback after it reads it, both through one shared pointer. An
// exception becomes a text here, so none leaves the job; without a bundle, error says why.
struct Opened {  // by the worker
  std::shared_ptr<Bundle> bundle;
  std::string error;
  template <class F>
  void attempt(F open) {
    try {
      bundle = open();
    } catch (const std::exception& e) { error = e.what(); }
  }
};
static void finish(BundleRequest& r, BundleRequest::End end, std::string error, std::shared_ptr<Bundle> bundle = nullptr) {
  r.end = end;
  r.error = std::move(error);
  r.bundle = std::move(bundle);
  r.done = true;
}

BundleRequest::~BundleRequest() {
  if (download) download->cancelled = true;
}

// Signal 0 only asks whether the process exists. Zero and negative numbers mean process groups to
// kill(), so they are sorted out first. A failure other than ESRCH, such as EPERM, means that the
// process lives, and its file stays.
static bool isLeft(const std::string& part) {  // by a program that was killed: NAME-VERSION-PROCESS-NUMBER
  auto words = split(part, '-');
  pid_t process;
  return words.size() != 4 || !parse(words[2], process) || process <= 0 || (kill(process, 0) != 0 && errno == ESRCH);
}

BundleCache::BundleCache() {
  // Made first, so that they outlive this cache: a Client destroys its parts in reverse order.
  the<Http>(), the<Worker>();
  auto& cache = Client::current().environment.cacheFolder;
  if (cache.empty()) return;
  folder_ = cache / "bundles";
  std::error_code ignored;
  fs::create_directories(folder_, ignored);
  for (auto& e : fs::directory_iterator(folder_, ignored))
    if (e.path().extension() == ".part" && isLeft(e.path().stem())) fs::remove(e.path(), ignored);
}

// Two versions of one name differ only after the first dash; removeVersions() finds its files by
// what stands before it.
fs::path BundleCache::place(sv name, sv version) const { return folder_ / str(md5(name), "-", md5(version)); }

bool BundleCache::has(sv name, sv version) const {
  std::error_code ignored;
  return !folder_.empty() && fs::exists(place(name, version), ignored);
}

// Files are collected first and removed after, so the folder does not change under the iterator.
// Part files are passed over, as a download that still runs may be writing them.
static bool removeVersions(const fs::path& like, const fs::path& except) {  // of the same name; false: there were none
  std::string start = like.filename();
  start.resize(start.find('-') + 1);
  std::vector<fs::path> found;
  std::error_code ignored;
  for (auto& e : fs::directory_iterator(like.parent_path(), ignored))
    if (e.path().filename().native().starts_with(start) && e.path() != except && e.path().extension() != ".part")
      found.push_back(e.path());
  for (auto& f : found) fs::remove(f, ignored);
  return !found.empty();
}
void BundleCache::clear(sv name) {
  if (!folder_.empty()) removeVersions(place(name, ""), {});
}

std::shared_ptr<BundleRequest> BundleCache::request(std::string address, sv name, sv version, std::optional<u64> size) {
  auto r = std::make_shared<BundleRequest>();
  // Built before address is moved away. For version 7, "a.bin" becomes "a.bin?7" and "a.bin?b=1"
  // becomes "a.bin?b=1&7".
  std::string unknown = str(address, address.find('?') == address.npos ? "?" : "&", escapedForAddress(version));
  Source from{std::move(address), std::move(unknown), size};
  if (!has(name, version)) return fetch(r, std::move(from), folder_.empty() ? fs::path() : place(name, version)), r;
  auto opened = std::make_shared<Opened>();
  the<Worker>().run([=, file = place(name, version)] { opened->attempt([&] { return Bundle::open(file); }); },
                    [=, this, waiting = Waiting(r), file = place(name, version)] {
                      if (opened->bundle) {
                        if (auto r = waiting.lock()) finish(*r, BundleRequest::End::Opened, "", opened->bundle);
                        return;
                      }
                      log(Log::Warning, opened->error, "; it is fetched again");
                      std::error_code ignored;
                      // Removed even when nobody waits any more, or has() would go on offering the
                      // broken file.
                      fs::remove(file, ignored);
                      if (auto r = waiting.lock()) fetch(r, from, file);
                    });
  return r;
}

// The new Source has an empty unknown, which is what keeps a second failure from leading to a
// third attempt.
void BundleCache::fetchPastProxies(const std::shared_ptr<BundleRequest>& r, const Source& from, fs::path file) {
  log(Log::Warning, from.address, " brought something else; it is fetched from ", from.unknown);
  fetch(r, {from.unknown, "", from.size}, std::move(file));
}

void BundleCache::fetch(const std::shared_ptr<BundleRequest>& r, Source from, fs::path file) {
  fs::path part;
  // Process number and counter keep two downloads of the same bundle apart. The four words between
  // dashes are what isLeft() expects.
  if (!file.empty()) part = str(file.string(), "-", getpid(), "-", ++parts_, ".part");
  // With a told size of 100 MiB the download may reach 164 MiB. With none, the first limit
  // decides: 4 GiB on disk, 512 MiB in memory.
  const u64 most = std::min(part.empty() ? kMostInMemory : kMostBytes, from.size.value_or(kMostBytes) + kMostAboveSize);
  r->download = the<Http>().get(
      {.address = from.address, .file = part, .uncached = true, .mostBytes = most, .leaveFree = kLeftFree}, nullptr,
      [=, this, waiting = Waiting(r)](HttpAnswer& a) {
        auto r = waiting.lock();
        // A complete answer is other when its length differs from the told size. Since that size
        // may be rough, the second attempt, with no unknown address left, goes to check() whatever
        // its length.
        const bool isOther = a.error.empty() ? from.size && a.received != *from.size : a.refused && !a.diskFull;
        const bool again = isOther && !from.unknown.empty();
        if (r && a.error.empty() && !again) return check(waiting, from, part, file);
        std::error_code ignored;
        if (!part.empty()) fs::remove(part, ignored);
        if (!r) return;
        if (again) return fetchPastProxies(r, from, file);
        if (a.diskFull) {
          log(Log::Warning, a.error);
          // If versions of this name were there to remove, the disk is tried again. Once none is
          // found, the empty path sends the download to memory.
          return fetch(r, from, removeVersions(file, {}) ? file : fs::path());
        }
        using End = BundleRequest::End;
        finish(*r, a.refused ? End::Unusable : a.status >= 400 ? End::ProtocolError : End::ConnectionError, a.error);
      });
}

void BundleCache::check(Waiting waiting, Source from, fs::path part, fs::path file) {
  auto opened = std::make_shared<Opened>();
  auto body = std::make_shared<Bytes>();
  if (auto r = waiting.lock()) *body = std::move(r->download->body);
  auto work = [=] {
    if (part.empty()) return opened->attempt([&] { return Bundle::read(std::move(*body), "that came"); });
    opened->attempt([&] { return Bundle::open(part); });
    std::error_code error;
    // Renamed only after it opened, so the final name never stands for an unchecked download. If
    // renaming fails, that is logged and the caller still gets the opened bundle.
    if (opened->bundle) fs::rename(part, file, error);
    else fs::remove(part, error);
    if (error) log(Log::Error, file.string(), ": ", error.message());
    else if (opened->bundle) removeVersions(file, file);
  };
  the<Worker>().run(work, [=, this] {
    auto r = waiting.lock();
    if (!r) return;
    if (!opened->bundle && !from.unknown.empty()) return fetchPastProxies(r, from, file);
    finish(*r, opened->bundle ? BundleRequest::End::Opened : BundleRequest::End::Unusable, opened->error, opened->bundle);
  });
}
