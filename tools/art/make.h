// What is made, one function a kind. Each writes its files and their lines in the list.
#pragma once
#include "kit/output.h"

void makeFigures(Output&);
void makeClips(Output&);
void makeGear(Output&);
void makeCreatures(Output&);
