// The picture of a tournament's brackets, made ready to be shown.
#pragma once
#include "engine/render/sprite.h"

// Without the empty rows at its lower end, except for a margin of that many; pure magenta becomes clear.
Picture CropTexture(const Picture&, int margin);
