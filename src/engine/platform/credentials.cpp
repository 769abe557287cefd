#include "engine/platform/credentials.h"

#include <libsecret/secret.h>

#include "engine/core/client.h"
#include "engine/core/log.h"

static const SecretSchema* schema() {
  static const SecretSchema s = [] {
    SecretSchema made{};
    made.name = "game.Credentials";
    made.attributes[0] = {"application", SECRET_SCHEMA_ATTRIBUTE_STRING};
    made.attributes[1] = {"key", SECRET_SCHEMA_ATTRIBUTE_STRING};
    return made;
  }();
  return &s;
}
static void report(GError* error) {  // never what was to be kept
  if (!error) return;
  log(Log::Info, "secret service: ", error->message);
  g_error_free(error);
}

Credentials::Credentials()
    : cancelled_(g_cancellable_new(), g_object_unref),
      lasting_(!Client::current().environment.configFolder.empty()),
      application_(Client::current().environment.applicationId) {}
Credentials::~Credentials() {
  for (int i = 0; i < 200 && waiting_; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  g_cancellable_cancel(cancelled_.get());
}

void Credentials::run(std::function<void()> job, std::function<void()> then) {
  ++waiting_;
  auto counted = [this, job = std::move(job)] {
    struct End {
      std::atomic<int>& waiting;
      ~End() { --waiting; }
    } end{waiting_};
    job();
  };
  worker_.run(std::move(counted), std::move(then));
}

void Credentials::load(std::vector<std::string> keys, Thing* owner, std::function<void(const Entries&)> then) {
  auto found = std::make_shared<Entries>();
  auto job = [this, keys = std::move(keys), found] {
    for (auto& key : keys) {
      if (auto i = memory_.find(key); i != memory_.end()) found->insert(*i);
      if (!lasting_ || found->contains(key)) continue;
      GError* error = nullptr;
      char* secret = secret_password_lookup_sync(schema(), cancelled_.get(), &error, "application", application_.c_str(), "key",
                                                 key.c_str(), nullptr);
      if (secret) (*found)[key] = secret;
      if (secret) secret_password_free(secret);
      report(error);
    }
  };
  run(std::move(job), [owner = Ref<Thing>(owner), then = std::move(then), found] {
    if (owner) then(*found);
  });
}
void Credentials::save(Entries entries) {
  run([this, entries = std::move(entries)] {
    for (auto& [key, value] : entries) {
      memory_[key] = value;
      if (!lasting_) continue;
      GError* error = nullptr;
      secret_password_store_sync(schema(), SECRET_COLLECTION_DEFAULT, str(application_, ": ", key).c_str(), value.c_str(),
                                 cancelled_.get(), &error, "application", application_.c_str(), "key", key.c_str(), nullptr);
      report(error);
    }
  });
}
void Credentials::forget(std::vector<std::string> keys) {
  run([this, keys = std::move(keys)] {
    for (auto& key : keys) {
      memory_.erase(key);
      if (!lasting_) continue;
      GError* error = nullptr;
      secret_password_clear_sync(schema(), cancelled_.get(), &error, "application", application_.c_str(), "key", key.c_str(),
                                 nullptr);
      report(error);
    }
  });
}
