// Packing takes nearly all of the packer's time, and most pictures are those of the last run. What they became is kept beside
// what the generators made (tools/remembered.sh), for all work trees.
#pragma once
#include "engine/render/sprite.h"

std::vector<u8> packedOrKept(const Picture&);
void forgetOldPictures();  // which nobody has asked for in the last days
