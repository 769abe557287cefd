#pragma once
#include "engine/model/mesh.h"
#include "engine/render/sprite.h"
#include "kit/math.h"

struct Mood;

MeshData floorOf(vec3 color);
Picture facePictures();
Picture weaponPictures();
Picture backPictures();
Picture thingPictures();
Picture figurePictures(size_t first, size_t count);
Picture clipPictures(const std::vector<std::string>& names, i32 trade, sv right, sv left = {});
Picture beastPictures(size_t first, size_t count);
Picture otherCreaturePictures();
Picture placePicture(const std::filesystem::path& made, const std::string& world, Vec2 at, i32 width, i32 height, f32 away, const Mood&);
void drawPictures(const std::filesystem::path& made, const std::filesystem::path& to);
