// A player in the world, and what comes and goes with it.
#pragma once
#include "tests/world/fixture.h"
#include "world/viewport_manager.h"
#include "world/world_player.h"

struct ExtrasTest : WorldTest {
  WorldPlayer& somebody(bool me = false) {
    auto& p = make<WorldPlayer>("Player");
    p.IsLive = p.IsVisible = p._usingPlayerSkeleton = true;
    p.SetClass(1 << 4);
    if (!p.BodyContainer) p.BodyContainer = object("body", p.object);
    if (me) ViewportManager::SetMe(&p);
    p.LoadModel();
    frames(3);
    return p;
  }
  static std::vector<SceneObject*> shown(const std::string& asset) {  // with its path
    std::vector<SceneObject*> found;
    auto* pool = PoolManager::Exist(asset);
    for (auto* r : the<Scenes>().all<PoolReference>())
      if (pool && r->Parent == pool->Parent) found.push_back(r->object);
    return found;
  }
};
