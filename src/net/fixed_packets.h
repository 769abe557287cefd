// Opcodes whose handler never changes. Callbacks registered for them are not called.
#pragma once
#include "assets/open_ends.h"
#include "net/packet.h"

using FixedHandler = OpenEnd<void(InPacket&)>;

FixedHandler* fixedHandler(PacketCode);  // none for all others
bool isWithoutEffect(PacketCode);        // received and ignored

// For the table in src/client/open_ends.cpp: {handlerOf(PacketCode::SKILLS), to<&SkillManager::HandleSkillList>}
FixedHandler& handlerOf(PacketCode);
