// Bodies that have not been written yet. Whoever writes one takes it out here; the last one takes the file away.
#include "character/buffs.h"

PlayerBuffs::PlayerBuffs() {}
