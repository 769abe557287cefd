// The parts of a figure. They replace each other: nothing is worn over a hidden body.
#pragma once
#include "figure/bones.h"
#include "figure/look.h"
#include "kit/shape.h"

namespace art {
Shape head(const Look&);  // neck, face, hair and headgear
Shape armor(const Look&);
Shape pants(const Look&);
Shape gloves(const Look&);
Shape boots(const Look&);
Shape wings(const Look&);
Shape weapon(const Look&);   // stands along +y, grip at the origin
Shape offHand(const Look&);  // faces +z, grip at the origin

void hair(Kit&, const Look&);
void headgear(Kit&, const Look&);  // worn on the unscaled head: brow at y 1.69, 0.14 wide and 0.145 deep
bool coversHead(const Look&);      // no face and no hair below
bool coversHair(const Look&);
mat4 moved(vec3 to);
mat4 turned(float degrees, vec3 axis);
constexpr vec3 kX(1, 0, 0), kY(0, 1, 0), kZ(0, 0, 1);
}  // namespace art
