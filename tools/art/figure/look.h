// What somebody wears, and the five parts that replace each other on the shared skeleton.
#pragma once
#include "figure/skeleton.h"
#include "kit/palette.h"

enum class Cut { Linen, Robe, Coat, Plate, Heavy, Wraps };
enum class Headgear {
  None,
  CandleBrim,
  Crest,
  Feathers,
  Horns,
  Hood,
  LampHoop,
  BellCap,
  FoolsCap,
  Cone,
  SquareCap,
  Crescent,
  Shavings,  // the trades
  LinenCap,
  RivetedHelm,
  CloverHelm,
  HarvestCrown  // for everybody
};
enum class HairCut { Short, Ponytail, SideLocks, Topknot, Fan, Knot, Bald };

struct Look {
  std::string name;
  bool woman = false;
  Cut cut = Cut::Linen;
  Headgear headgear = Headgear::None;
  HairCut hairCut = HairCut::Short;
  Dye dye = palette::petrol;
  vec3 second = palette::bone, skin = palette::skinLight, hair = palette::hairBrown;
  Paint metal = palette::steel, trim = palette::brass, leather = palette::leather;
  bool cape = false, mantle = false, highCollar = false, bareHands = false, beard = false, halfMask = false, motley = false,
       apron = false;

  bool hatted() const {  // nothing of the hair above the brow is seen
    return headgear != Headgear::None && headgear != Headgear::Feathers && headgear != Headgear::LampHoop &&
           headgear != Headgear::Crescent && headgear != Headgear::Shavings;
  }
  bool armoured() const { return cut == Cut::Plate || cut == Cut::Heavy; }
  Paint cloth() const { return {dye.main}; }
};

Model makeHelm(const Look&);
Model makeArmor(const Look&);
Model makePants(const Look&);
Model makeGloves(const Look&);
Model makeBoots(const Look&);

struct BodyPart {
  const char* name;  // as asset names spell it
  Model (*make)(const Look&);
};
inline constexpr BodyPart kBodyParts[] = {
    {"Helm", makeHelm}, {"Armor", makeArmor}, {"Pant", makePants}, {"Glove", makeGloves}, {"Boot", makeBoots}};

// Shared by the parts.
void addHead(Kit&, const Look&);  // face, neck and ears
void addHair(Kit&, const Look&);
void addHeadgear(Kit&, const Look&);
void addTorso(Kit&, const Look&);
void addSleeves(Kit&, const Look&);
void addApron(Kit&, const Look&);
void addBeltLamp(Kit&);  // every player carries one; the snuffed do not
void addCape(Kit&, const Look&);

struct Skirt {  // cloth around the hips: front and back follow the tabs, the sides the thighs
  f32 top, low;
  vec2 topRadius, lowRadius;
  Paint upper, lower;
  i32 pleats, rows;
  f32 open = 0;  // at the front, in radians
  std::optional<Paint> hem{};
  std::optional<Paint> every2nd{};  // motley
  Kit::Sides sides = Kit::Both;
};
void addSkirt(Kit&, const Skirt&);
// A strip that hangs in front of the hips; the last row has the colour of the end.
void addTab(Kit&, f32 x, vec2 width, vec2 height, vec2 depth, f32 bulge, Paint upper, Paint lower, std::optional<Paint> end = {});
