// Gives a map its sounds, its air and the keeper of its roofs, as the table "maps" of the bundle "world" has them.
#pragma once
#include "engine/core/object.h"

void AddMapMood(SceneObject& map, sv table, i32 number);  // a map that the table does not name is silent; reports what is wrong
