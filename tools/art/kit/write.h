// The one place where our right-handed, linear world becomes the engine's.
#pragma once
#include "engine/model/mesh.h"
#include "engine/model/skeleton.h"
#include "kit/skeleton.h"

enum class Turned {
  Figure,  // x changes its sign: a figure's left is −x
  Place    // x and z trade places and signs: the game's camera sees what ours did
};
Vec3 engineVector(vec3, Turned);
Quat engineTurn(const mat3&);  // of a bone
MeshData engineMesh(const Model&, Turned, sv material, bool skinned = false);
SkeletonData engineSkeleton(const Skeleton&);
