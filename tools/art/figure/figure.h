// Whole figures on the shared skeleton, with their baked shade.
#pragma once
#include "figure/look.h"
#include "kit/shape.h"

namespace art {
Shape figure(const Look&);
Shape golem();  // a body of rocks that plays every human clip
}  // namespace art
