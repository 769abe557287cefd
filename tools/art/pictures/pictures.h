#pragma once
#include "engine/model/mesh.h"
#include "engine/render/sprite.h"
#include "kit/math.h"

MeshData floorOf(vec3 color);
Picture figurePictures(size_t first, size_t count);
Picture clipPictures(const std::vector<std::string>& names, i32 trade, sv right, sv left = {});
Picture beastPictures(size_t first, size_t count);
Picture otherCreaturePictures();
void drawPictures(const std::filesystem::path& folder);
