// Downloaded bundles on disk, by name and version. A bundle is stored only after it could be opened, and opened from there
// until it cannot be any more: then it is fetched again. An older version goes when the new one is there. Names come from a
// server, so files are called by their hashes. What has another length than the server has told, or cannot be opened, may be an
// older copy or a page of somebody on the way: it is fetched once more, from an address that nobody there knows. When the disk
// has no room even without the older versions, a bundle is used from memory and fetched again by the next start.
#pragma once
#include "engine/bundle/bundle.h"
#include "engine/platform/http.h"

struct BundleRequest : Operation {
  enum class End : u8 {
    Opened,
    ConnectionError,
    ProtocolError,  // the server answered with an error
    Unusable        // what came is no bundle, or the disk refused it
  };
  End end = End::Opened;
  std::string error;
  std::shared_ptr<Bundle> bundle;                                            // when opened
  u64 received() const { return download ? download->received.load() : 0; }  // bytes over the network

  std::shared_ptr<HttpAnswer> download;
  ~BundleRequest() override;  // nobody waits any more: the download ends
};

class BundleCache {  // the<BundleCache>()
 public:
  BundleCache();
  bool has(sv name, sv version) const;
  void clear(sv name);  // every version
  // The size is what the server tells of this version, in bytes; it may be rough.
  std::shared_ptr<BundleRequest> request(std::string address, sv name, sv version, std::optional<u64> size = {});

 private:
  using Waiting = std::weak_ptr<BundleRequest>;
  struct Source {
    std::string address, unknown;  // unknown: to proxies, for the second attempt; empty in that one
    std::optional<u64> size;
  };
  std::filesystem::path place(sv name, sv version) const;
  void fetch(const std::shared_ptr<BundleRequest>&, Source, std::filesystem::path);
  void fetchPastProxies(const std::shared_ptr<BundleRequest>&, const Source&, std::filesystem::path);
  void check(Waiting, Source, std::filesystem::path part, std::filesystem::path);
  std::filesystem::path folder_;  // none: nothing is stored
  u32 parts_ = 0;
};
