// Who is around Ringwell Square besides the players.
#pragma once
#include "realm/realm.h"

struct Inhabitant {
  u16 creature;
  u8 kind;
  f32 x, z, direction;  // where it lives
  i16 level;
  f32 speed;  // 0: stays where it is
};
std::span<const Inhabitant> inhabitants();
constexpr u32 kFirstInhabitant = 100000;  // index of its unit; the others follow

void showInhabitant(Peer& to, u32 which);
OutPacket creatureView(u32 unit, const Inhabitant&, f32 x, f32 z, u8 lifePercent);
void tellWorld(Peer& near, const OutPacket&);  // everybody on the same map

void greetFighter(Peer&);  // somebody has come to a map: its powers, its skills

void arrive(Peer&, u16 world, f32 x, f32 z);  // it is taken there

const char* neighbourName(u32 unit);  // of the players who live here; none: it is nobody of them

void talkOfWars(Peer&, u16 creature);  // wars.cpp: with those who look after what guilds fight for
void greetWarrior(Peer&);              // somebody has come to a map: a battle may be on
