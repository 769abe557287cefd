// Pictures as small as they get without loss: for content, which is packed once and downloaded often.
#pragma once
#include "engine/render/sprite.h"

std::vector<u8> packPicture(const Picture&);  // slow; writePng is for what a player saves
