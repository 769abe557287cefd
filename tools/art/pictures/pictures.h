#pragma once
#include "engine/render/sprite.h"

Picture figurePictures(size_t first, size_t count);
