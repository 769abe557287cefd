/*
 * Reads a list of looks from a text file: readRows gets set as its callback, which stores one
 * value under its key.
 */
#include "figure/look.h"
#include "kit/rows.h"

namespace art {
static bool set(Look& l, sv key, sv v) {
  if (key == "female") return parse(v, l.female);
  if (key == "cape") return parse(v, l.cape);
  if (key == "outfit") return parse(v, l.outfit);
  if (key == "headgear") return parse(v, l.headgear);
  if (key == "hairStyle") return parse(v, l.hairStyle);
  if (key == "weapon") return parse(v, l.weapon);
  if (key == "off") return parse(v, l.off);
  if (key == "wings") return parse(v, l.wings);
  struct Named {
    sv name;
    vec3 Look::*color;
  };
  // Colours share one path through member pointers. An unknown key returns false, just as a value
  // that fails to parse does.
  for (Named c : {Named{"skin", &Look::skin}, {"hair", &Look::hair}, {"main", &Look::main}, {"dip", &Look::dip},
                  {"second", &Look::second}, {"metal", &Look::metal}, {"trim", &Look::trim}, {"leather", &Look::leather}})
    if (c.name == key) return parseColor(v, l.*c.color);
  return false;
}
std::vector<Look> readLooks(const std::string& file) { return readRows<Look>(file, set); }
}  // namespace art
