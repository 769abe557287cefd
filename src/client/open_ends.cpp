// What the layers below the models call of them, see assets/open_ends.h. ./test lists the ends that nobody has connected yet.
//   {Above::RemoveAllUnits, to<&ViewportManager::RemoveAllUnits>},
//   {handlerOf(PacketCode::SKILLS), to<&SkillManager::HandleSkillList>},
#include "assets/open_ends.h"

[[maybe_unused]] static const ConnectedEnds connectedEnds = {};
