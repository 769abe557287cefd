// Sanitizer builds only: graphics drivers leak on purpose, and would be unloaded before anybody can tell whose leaks they are.
#ifdef SANITIZED
extern "C" {
int dlclose(void*) { return 0; }
const char* __lsan_default_suppressions() {
  return "leak:libgallium\nleak:swrast_dri\nleak:libEGL\nleak:libGL\nleak:libLLVM\nleak:libdbus\n";
}
}
#endif
