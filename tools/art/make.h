// What is made, one function a kind. Each writes its files and their lines in the list.
#pragma once
#include "kit/output.h"

void makeFigures(Output&);
void makeClips(Output&);
void makeGear(Output&);
void makeCreatures(Output&);
void makeScenery(Output&);   // painted textures, and what grows on all maps
void makeClearing(Output&);  // where figures stand while the player signs in
void makeMaps(Output&);
