// How a class or an outfit is dressed; read from content/art/looks.txt.
#pragma once
#include "engine/core/parse.h"
#include "kit/noise.h"

namespace art {
ENUM(Headgear, Bare, Candles, Crest, Feathers, HairFan, Horns, Hood, Topknot, Hoop, BellCap, TwoPoints, Cone, FlatCap, Crescent,
     Shavings)
ENUM(Hair, Short, Ponytail, SideLocks, Bald)
ENUM(Outfit, Linen, Robe, Coat, Plate, Wraps, Heavy)
ENUM(Weapon, NoWeapon, Sword, Greatsword, Spear, Bow, Staff, Gun, Axe, Hooks, Mace, Knife, Rod, Crossbow, Pick)
ENUM(OffHand, NoOff, Shield, Book, Orb)
using enum Headgear;
using enum Outfit;
using enum Weapon;
using enum OffHand;

struct Look {
  std::string name;
  bool female = false, cape = false;
  Outfit outfit = Linen;
  Headgear headgear = Bare;
  Hair hairStyle = Hair::Short;
  Weapon weapon = NoWeapon;
  OffHand off = NoOff;
  int wings = 0;  // 1 feathers, 2 glowing ones
  vec3 skin = hex(0xD9A27E), hair = hex(0x4A2B22);
  vec3 main = hex(0x3A6E7A), dip = hex(0x2C4258), second = hex(0xDCCDB0);  // cloth, its hem, its lining
  vec3 metal = hex(0xA9AEB6), trim = hex(0xC2934E), leather = hex(0x6A4A3A);

  bool armoured() const { return outfit == Plate || outfit == Heavy; }
};
std::vector<Look> readLooks(const std::string& file);  // throws with file, line and value
}  // namespace art
