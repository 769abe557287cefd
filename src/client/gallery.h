#pragma once
#include "client/start.h"

int runGallery(const Options&);  // status for the shell: 1 when a template has problems
