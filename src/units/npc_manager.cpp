#include "units/npc_manager.h"

#include "engine/core/chance.h"
#include "net/packet_receiver.h"
#include "ui/window.h"
#include "ui/world_events.h"
#include "units/animation_tables.h"
#include "units/world_creature.h"

CONTENT_COMPONENT(NpcIdle, Component, _controller, IdleCount)

void NpcManager::NpcTalk(const WorldCreature* npc) {
  if (npc) OutPacket(PacketCode::NPC_TALK).AddUInt32(npc->ID).Send();
}
void NpcManager::HandleNpcTalk(InPacket& p) {
  u16 id = the<NpcManager>()._windowId = p.GetUInt16();
  constexpr std::pair<u16, WindowId> windows[] = {{1, WindowId::Vendor}, {2, WindowId::Warehouse}, {8, WindowId::ClassTrainer}};
  for (auto [number, window] : windows)
    if (id == number) UIWindow::Open(window);
}
void NpcManager::TalkEndsWith(UIWindow& window) {
  auto& all = the<NpcManager>()._windows;
  std::erase_if(all, [](auto& w) { return !w; });
  all.push_back(&window);
  window.OnStateChangeEvent.on(&window, [](bool shown) {
    if (!shown && !std::exchange(the<NpcManager>()._goesOn, false)) CloseInterface();
  });
  the<WorldEvents>().OnWorldTeleport.on(&window, &UIWindow::Hide);  // whom one talks to is far away then
}
void NpcManager::TalkGoesOn() { the<NpcManager>()._goesOn = true; }
void NpcManager::CloseInterface() {
  OutPacket::SendSimple(PacketCode::CLOSE_INTERFACE);
  the<NpcManager>()._windowId = 0;
}
void NpcManager::CloseInterfaceUnlessTalking() {
  if (std::ranges::none_of(the<NpcManager>()._windows, [](auto& w) { return w && w->IsOpen(); })) CloseInterface();
}

bool NpcIdle::IsPlayingAnimation() const {
  auto* now = _controller->controller ? _controller->controller->state(_controller->current()) : nullptr;
  return !now || !now->clip || !now->clip->whole().loop || _controller->progress() < _controller->length();
}
void NpcIdle::onEnable() {
  if (!_controller) _controller = object->get<Animator>();
  if (_controller) start(UpdateC());
}
void NpcIdle::PlayAnimation(i32 variation) { _controller->restart(NpcAnimation::GetIdle(variation)); }
Routine NpcIdle::UpdateC() {
  for (;; co_await nextFrame()) {
    if (IsPlayingAnimation() || the<Chance>().below(100) > 10) continue;
    auto* unit = object->above<WorldUnit>();  // models come to it only after they have begun
    if (!unit || !unit->IsMove) PlayAnimation(1 + the<Chance>().below(IdleCount));
  }
}

PACKETS(Always, {NPC_TALK, NpcManager::HandleNpcTalk})
