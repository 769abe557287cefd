/*
 * Lays out the standing skeleton of a four-legged beast from its measurements. Names, parents and
 * positions sit in three arrays that share the bone number as index. Positions are measured from
 * the origin, where the root lies, not from the parent, so whoever poses the bones has to subtract
 * the parent's place.
 */
#include "beast/beast.h"

namespace art {
Skeleton beastBones(const Beast& b) {
  Skeleton s{std::vector<const char*>(QBoneCount), std::vector<int>(QBoneCount), std::vector<vec3>(QBoneCount)};
  auto add = [&](int bone, const char* name, int parent, vec3 at) {
    s.name[size_t(bone)] = name;
    s.parent[size_t(bone)] = parent;
    s.at[size_t(bone)] = at;
  };
  float y = b.leg, z = b.body / 2;
  // neckUp counts in degrees from level: 0 points the neck straight ahead along z, 90 straight up.
  vec3 up(0, std::sin(rad(b.neckUp)), std::cos(rad(b.neckUp))), neck(0, y + b.girth * .45f, z + .08f);
  vec3 tail(0, y + b.girth * .5f, -z - b.girth * .7f);
  add(QRoot, "root", -1, vec3(0));
  add(QHips, "hips", QRoot, {0, y, -z});
  add(QSpine, "spine", QHips, {0, y + .02f, 0});
  add(QChest, "chest", QSpine, {0, y + .02f, z * .8f});
  add(QNeck1, "neck", QChest, neck);
  add(QNeck2, "neck-2", QNeck1, neck + up * b.neck * .55f);
  add(QHead, "head", QNeck2, neck + up * b.neck);
  add(QJaw, "jaw", QHead, neck + up * b.neck + vec3(0, -.05, .06));
  add(QTail1, "tail-1", QHips, tail);
  add(QTail2, "tail-2", QTail1, tail + vec3(0, -.1f, -.35f) * b.tail);
  add(QTail3, "tail-3", QTail2, tail + vec3(0, -.4f, -.6f) * b.tail);
  static const char* legs[] = {"foreleg-left",  "foreknee-left",  "forefoot-left",  "foreleg-right", "foreknee-right", "forefoot-right",
                               "hindleg-left", "hindknee-left", "hindfoot-left", "hindleg-right", "hindknee-right", "hindfoot-right"};
  for (int leg = 0; leg < 4; ++leg) {
    bool front = leg < 2;
    int bone = QLeg + leg * 3;
    // Even legs stand at positive x, odd ones at negative x; a girth of .27 puts them .157 from
    // the middle.
    float x = (leg & 1 ? -1 : 1) * b.girth * .58f, at = front ? z * .92f : -z * 1.05f;
    add(bone, legs[leg * 3], front ? QChest : QHips, {x, y - .05f, at});
    add(bone + 1, legs[leg * 3 + 1], bone, {x, y * .52f, at + (front ? .03f : .08f)});
    add(bone + 2, legs[leg * 3 + 2], bone + 1, {x, .08f, at + (front ? .0f : -.06f)});
  }
  return s;
}
}  // namespace art
