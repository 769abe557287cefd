#include "events/battle_soccer.h"

#include "app/audio_manager.h"
#include "net/packet_receiver.h"
#include "ui/result_texts.h"

void BattleSoccer::HandleRequest(InPacket& p) {
  constexpr ResultText kTexts[] = {
      {1, 1937}, {2, 1938}, {3, 1938}, {4, 1939}, {5, 1940}, {9, 1941, ResultText::Number}, {10, 1942, ResultText::Number},
      {11, 1943}};
  ShowResult(p, 1936, kTexts);
}
void BattleSoccer::HandleStart(InPacket& p) {
  AudioManager::PlayClip({"BattleSoccer/", str("BattleSoccer_", int(p.GetUInt8()))});
}

PACKETS(Always, {BATTLE_SOCCER_REQUEST, BattleSoccer::HandleRequest}, {BATTLE_SOCCER_START, BattleSoccer::HandleStart})
