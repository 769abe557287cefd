// What is made. Each part writes its files and their lines in the list.
#pragma once
#include "kit/output.h"

extern const std::vector<void (*)(Output&)> kParts;
void makeClearing(Output&);  // where figures stand while the player signs in
