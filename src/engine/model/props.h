// What stands on a map, as its bundle lists it in "props":
//   prop TYPE ID NAME               each kind once; the name is that of a template, or of a mesh
//   at TYPE ID X Y Z YAW SIZE       each one
#pragma once
#include "engine/core/math.h"

struct PropList {
  struct Kind {
    std::string type;  // "Object", "Effect"
    i32 id = 0;
    std::string name;
  };
  struct Placed {
    size_t kind;
    Vec3 at;
    f32 yaw, size;  // degrees; times the template's own size
  };
  std::vector<Kind> kinds;
  std::vector<Placed> placed;
};
PropList readProps(sv text);  // throws with the line that cannot be used
