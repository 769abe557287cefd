// The effects of skills, by the names of their templates.
#pragma once
#include "assets/asset_loader.h"

namespace SkillAssets {
constexpr sv Skills = "Skills/", Effects = "Skills/Skill FBX/";

// Placed or attached as the data says. Without data: where one says, upright.
void Spawn(sv effect, std::shared_ptr<AsyncData>, AssetCallback = {});
void Spawn(sv effect, Vec3 at, Quat turn = {});
}  // namespace SkillAssets
