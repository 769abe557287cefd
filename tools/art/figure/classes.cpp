// The fourteen trades as they stand at the start. Sex and weapons are fixed by the game.
#include "figure/classes.h"

const std::vector<Look>& classLooks() {
  using namespace palette;
  static const std::vector<Look> looks{
      {.name = "Chandler", .cut = Cut::Robe, .headgear = Headgear::CandleBrim, .dye = indigo, .second = rgb(0xE8D9B4), .skin = skinTan, .beard = true},
      {.name = "Reeve", .cut = Cut::Plate, .headgear = Headgear::Crest, .dye = madder, .cape = true},
      {.name = "Fletcher", .woman = true, .cut = Cut::Coat, .headgear = Headgear::Feathers, .hairCut = HairCut::Ponytail, .dye = moss, .hair = hairRed, .mantle = true},
      {.name = "Glazier", .cut = Cut::Coat, .hairCut = HairCut::Fan, .dye = petrol, .second = rgb(0x8FC4BE), .skin = skinLight, .hair = rgb(0x7FB8BC), .highCollar = true},
      {.name = "Drover", .cut = Cut::Heavy, .headgear = Headgear::Horns, .dye = petrol, .skin = skinTan, .hair = hairBrown, .metal = darkSteel, .cape = true, .beard = true},
      {.name = "Sexton", .woman = true, .cut = Cut::Robe, .headgear = Headgear::Hood, .dye = wine, .second = rgb(0xB9A88E), .skin = rgb(0xC79A80), .hair = hairBlack},
      {.name = "Stevedore", .cut = Cut::Wraps, .hairCut = HairCut::Topknot, .dye = saffron, .skin = skinDark, .bareHands = true},
      {.name = "Lamplighter", .woman = true, .cut = Cut::Plate, .headgear = Headgear::LampHoop, .hairCut = HairCut::Ponytail, .dye = straw, .second = rgb(0xF0E6D0), .hair = hairBlack, .metal = paleSteel},
      {.name = "Bellwright", .woman = true, .cut = Cut::Robe, .headgear = Headgear::BellCap, .hairCut = HairCut::SideLocks, .dye = {rgb(0x8A4A52), rgb(0x5A3A62)}, .second = brass.color * 1.2f, .skin = skinDark, .hair = hairBrown},
      {.name = "Mummer", .woman = true, .cut = Cut::Coat, .headgear = Headgear::FoolsCap, .hairCut = HairCut::Knot, .dye = plum, .second = rgb(0xD9953E), .skin = skinLight, .hair = hairBlack, .halfMask = true, .motley = true},
      {.name = "Fowler", .cut = Cut::Coat, .headgear = Headgear::Cone, .dye = {rgb(0x6B6A48), rgb(0x4A4636)}, .second = rgb(0xB9A684), .skin = skinTan, .mantle = true},
      {.name = "Scrivener", .cut = Cut::Robe, .headgear = Headgear::SquareCap, .dye = {rgb(0x474A66), rgb(0x2E3048)}, .second = rgb(0xE9E0C8), .skin = skinLight, .hair = hairGrey, .beard = true},
      {.name = "Almoner", .woman = true, .cut = Cut::Robe, .headgear = Headgear::Crescent, .hairCut = HairCut::SideLocks, .dye = {rgb(0xBFC6CE), rgb(0x6F9CB4)}, .second = rgb(0x5B86A8), .hair = hairFair},
      {.name = "Sawyer", .cut = Cut::Linen, .headgear = Headgear::Shavings, .dye = {rgb(0x7C8A5A), rgb(0x57603E)}, .skin = skinTan, .hair = hairRed, .beard = true, .apron = true},
  };
  return looks;
}
