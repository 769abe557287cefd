/*
 * Reads beasts from a file of rows. readRows is handed set(), which finds the field for a key and
 * parses the value into it; the answer is the parser's own, or false for an unknown key.
 */
#include "beast/beast.h"
#include "kit/rows.h"

namespace art {
static bool set(Beast& b, sv key, sv v) {
  if (key == "horns") return parse(v, b.horns);
  if (key == "ridge") return parse(v, b.ridge);
  if (key == "saddle") return parse(v, b.saddle);
  // Member pointers tie names to fields, so a new size needs just one more entry.
  struct Size {
    sv name;
    float Beast::*size;
  };
  for (Size s : {Size{"leg", &Beast::leg}, {"body", &Beast::body}, {"girth", &Beast::girth}, {"neck", &Beast::neck},
                 {"neckUp", &Beast::neckUp}, {"head", &Beast::head}, {"tail", &Beast::tail}, {"limbs", &Beast::limbs},
                 {"scale", &Beast::scale}})
    if (s.name == key) return parse(v, b.*s.size);
  struct Named {
    sv name;
    vec3 Beast::*color;
  };
  for (Named c : {Named{"hide", &Beast::hide}, {"belly", &Beast::belly}, {"mane", &Beast::mane}, {"horn", &Beast::horn},
                  {"glow", &Beast::glow}})
    if (c.name == key) return parseColor(v, b.*c.color);
  return false;
}
std::vector<Beast> readBeasts(const std::string& file) { return readRows<Beast>(file, set); }
}  // namespace art
