// What nearly every test needs: a Client of its own, thrown away afterwards, and frames stepped by hand.
#pragma once
#include <gtest/gtest.h>

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"

struct ClientTest : testing::Test {
  explicit ClientTest(Environment e = {}) : client(std::move(e)) {}
  Client client;
  SceneObject* scene() { return the<Scenes>().current(); }
  SceneObject* object(std::string name = "object", SceneObject* parent = nullptr) {
    auto* o = new SceneObject(std::move(name));
    o->setParent(parent ? parent : scene());
    return o;
  }
  void frames(int n, f64 seconds = 1 / 60.0) {
    while (n--) the<Frame>().run(seconds);
  }
};

struct TemporaryFolder {
  std::filesystem::path path;
  TemporaryFolder() {
    std::string pattern = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
    path = mkdtemp(pattern.data());
  }
  ~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
  }
};
