// What the game server and the client say to each other before the list of characters: the greeting, the login, and the moves
// to another channel. The link itself is NetworkManager's.
#pragma once

class InPacket;

namespace Session {
void HandleConnectSuccess(InPacket&);
void HandleLoginResult(InPacket&);
void HandleServerMoveData(InPacket&);
void HandleServerMoveAuth(InPacket&);
void HandleServerChange(InPacket&);
}  // namespace Session
