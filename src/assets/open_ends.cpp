/*
 * Lists each open end as it is constructed; the list is made on first use, so the order of static
 * constructors does not matter.
 */
#include "assets/open_ends.h"

static std::vector<AnyOpenEnd*>& ends() {
  static std::vector<AnyOpenEnd*> all;
  return all;
}
AnyOpenEnd::AnyOpenEnd(const char* n, const char* o) : name(n), owner(o) { ends().push_back(this); }
const std::vector<AnyOpenEnd*>& AnyOpenEnd::all() { return ends(); }
