// Turns and the solver that legs, arms and paws share.
#pragma once
#include "kit/noise.h"
#include <glm/gtc/matrix_transform.hpp>
#include <vector>

namespace art {
inline mat3 RX(float degrees) { return mat3(glm::rotate(mat4(1), rad(degrees), vec3(1, 0, 0))); }
inline mat3 RY(float degrees) { return mat3(glm::rotate(mat4(1), rad(degrees), vec3(0, 1, 0))); }
inline mat3 RZ(float degrees) { return mat3(glm::rotate(mat4(1), rad(degrees), vec3(0, 0, 1))); }
inline mat4 placed(const mat3& turn, vec3 at) {
  mat4 m(turn);
  m[3] = vec4(at, 1);
  return m;
}
mat3 alongWithPole(vec3 direction, vec3 pole);      // y along the direction, z towards the pole
mat3 turnOf(vec3 bind, vec3 bindPole, vec3 now, vec3 pole);  // how a bone must turn to lie so

// Where the middle joint of a limb is that reaches from a to b, bent towards the pole. Pulls b in when it is out of reach.
vec3 middleJoint(vec3 a, vec3& b, float upper, float lower, vec3 pole);

struct Movement {  // as it is stored: frames of bones in the figure's space
  std::string name;
  float seconds = 0, speed = 0;
  bool loop = false;
  std::vector<std::pair<std::string, float>> marks;
  std::vector<std::vector<mat4>> frames;  // 30 a second; loops end before the first frame comes again
};
}  // namespace art
