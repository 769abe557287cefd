// A player in the world, and what comes and goes with it.
#pragma once
#include "character/user_manager.h"
#include "tests/units/fixture.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

struct ExtrasTest : WorldTest {
  WorldPlayer& somebody(bool me = false) {
    u32 index = ++last_;
    if (me) the<UserManager>().Index = index;
    WorldPlayer& p = *ViewportManager::CreatePlayer(index);
    if (me) ViewportManager::SetMe(&p);
    p.IsVisible = true;
    p.SetClass(1 << 4);
    p.LoadModel();
    p.PlayIdle();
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

 private:
  u32 last_ = 0;
};
