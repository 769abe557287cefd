// Functions of units that have not been written yet; each goes when its file comes.
#include "world/viewport_manager.h"

void ViewportManager::OnClickRest(AI_Rest*) {}
