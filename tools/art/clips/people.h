// Movements of everything on the figure skeleton.
#pragma once
#include "clips/curves.h"
#include "clips/solve.h"

namespace art {
Movement solve(const Curves&, const Carry&);
// A weapon hangs on its grip bone as it stands; these turn a shield or a held thing so that it sits right in the left hand.
mat4 shieldInHand();
mat4 heldInHand();
}  // namespace art
