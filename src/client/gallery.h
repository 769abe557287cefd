#pragma once
#include "client/start.h"

struct ClassInfo;

int runGallery(const Options&);  // status for the shell: 1 when a template has problems

class UsedClasses {  // of components, by the templates that are there
 public:
  UsedClasses();
  bool has(const ClassInfo&) const;  // or one that derives from it

 private:
  std::set<const ClassInfo*> all_;
};
