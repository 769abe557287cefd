// The program as a painter: pictures written to files, with or without a display.
#pragma once
#include "client/start.h"
#include "engine/render/sprite.h"

void savePicture(const std::filesystem::path&, const Picture&);
Picture drawFrame(int width, int height);  // the world and the interface as they are now
int drawScene(const Options&);             // pictures of its course, numbered
