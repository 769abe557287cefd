#include "engine/core/types.h"
