// One Client holds everything that is there once: clocks, registries, managers, stores. A test builds one per case,
// a restart is a second one on the same folders. the<T>() makes T at its first use and keeps it for the Client's life.
#pragma once
#include "engine/core/signal.h"

struct Environment {                                            // facts the program was started with
  std::filesystem::path configFolder, dataFolder, cacheFolder;  // empty: none of the stores writes anything
  std::filesystem::path contentFolder;                          // templates read as files, live; empty: from bundles only
  std::string productName = "Hollow Reach", applicationId = "game";
  bool isMobile = false;  // phone or tablet: canvas, HUD table, AppHelper::IsMobile
  bool headless = true;   // no window, no graphics, no sound card
  struct {
    f32 left = 0, bottom = 0, right = 0, top = 0;
  } cutOuts;  // pixels that a phone's camera or corners take from its display; may change when it is turned
};

class Client {
 public:
  explicit Client(Environment = {});
  ~Client();  // in reverse order of making
  Client(const Client&) = delete;

  static Client& current();  // throws when there is none
  static bool exists();

  Environment environment;

  template <class T>
  T& get() {
    static const size_t index = nextIndex();
    if (index < parts_.size() && parts_[index]) return *static_cast<T*>(parts_[index]);
    return make<T>(index);
  }
  Signal<> ending;  // the Client is about to go: scenes and their objects end now, while everything else still stands

 private:
  template <class T>
  T& make(size_t index) {
    auto* part = new Part<T>;
    put(index, &part->value, std::unique_ptr<AnyPart>(part));
    return part->value;
  }
  struct AnyPart {
    size_t index = 0;
    virtual ~AnyPart() = default;
  };
  template <class T>
  struct Part : AnyPart {
    T value;
  };
  static size_t nextIndex();
  void put(size_t index, void*, std::unique_ptr<AnyPart>);
  std::vector<void*> parts_;
  std::vector<std::unique_ptr<AnyPart>> order_;
  Client* before_;
};

template <class T>
T& the() {
  return Client::current().get<T>();
}
