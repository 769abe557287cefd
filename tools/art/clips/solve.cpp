/*
 * Works out by geometry how a bone turns from its bind direction to a new one, and where a limb's
 * middle joint lies.
 */
#include "clips/solve.h"

namespace art {
mat3 alongWithPole(vec3 direction, vec3 pole) {
  vec3 y = normalize(direction), x = normalize(cross(y, pole));
  return mat3(x, y, cross(x, y));
}
mat3 turnOf(vec3 bind, vec3 bindPole, vec3 now, vec3 pole) {
  return alongWithPole(now, pole) * transpose(alongWithPole(bind, bindPole));
}
vec3 middleJoint(vec3 a, vec3& b, float upper, float lower, vec3 pole) {
  vec3 d = b - a;
  float far = length(d), most = (upper + lower) * .999f;
  // Staying .1 % short of straight keeps a bend, so out does not drop to 0.
  if (far > most) {
    d *= most / far;
    far = most;
    b = a + d;
  }
  float along = (upper * upper - lower * lower + far * far) / (2 * far), out = std::sqrt(std::max(0.f, upper * upper - along * along));
  vec3 n = d / far;
  return a + n * along + normalize(pole - n * dot(pole, n)) * out;
}
}  // namespace art
