#pragma once
#include "engine/core/object.h"

void copyFields(Component& from, Component& to);  // the fields that from's class lists
