// Pictures as small as a PNG holds them without loss: for content, which is packed once and downloaded often.
#pragma once
#include "engine/render/sprite.h"

std::vector<u8> packPng(const Picture&);  // slow; writePng is for what a player saves
