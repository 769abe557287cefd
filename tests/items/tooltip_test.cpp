#include "items/tooltip.h"
#include "data/item_color.h"
#include "tests/items/fixture.h"

namespace {
// One line each, with the name of its colour in front unless it is white.
std::string told(const ItemToolTipData& data) {
  static constexpr std::pair<u8, sv> names[] = {
      {ItemColorType::OPTION, "option"},       {ItemColorType::LOW_LEVEL, "low"},   {ItemColorType::LEVEL, "level"},
      {ItemColorType::EXCELLENT, "excellent"}, {ItemColorType::DISABLED, "off"},    {ItemColorType::PVP, "pvp"},
      {ItemColorType::SOCKET, "socket"},       {ItemColorType::ANCIENT, "ancient"}, {ItemColorType::ARCHANGEL, "archangel"}};
  std::string all;
  for (auto& line : ItemToolTipManager::GetLines(data)) {
    if (line.Color != Color() && !line.Text.empty()) {
      auto name = std::find_if(std::begin(names), std::end(names),
                               [&](auto& n) { return ItemColorType::GetColor(n.first) == line.Color; });
      all += str(name == std::end(names) ? "other" : name->second, ": ");
    }
    all += line.Text + '\n';
  }
  return all;
}
}  // namespace

struct Sample {
  const char* name;
  u8 storage;
  std::function<void(Item&)> fill;
  u16 id;
  sv expected;
};

TEST_F(StorageTest, TheWholeToolTipOfAnItem) {
  character(1, 100, "240 80 0 0 0");
  game("NPC_TALK u16 1");
  constexpr u16 kBlade = Item::Get(0, 3), kHelm = Item::Get(7, 1);
  const Sample samples[] = {
      {"a blade to sell", StorageType::Inventory,
       [](Item& i) {
         i.level = 9, i.durability = 60, i.luck = 1, i.Option = 3, i.excellent = 0b11001, i.harmony = 0x1A, i.OptionPvP = 1;
         i.Price = 300;
         i.Flags.Add(ItemChainedFlag::EXCHANGE);
         i.SocketOptions = {{0, 2}, {255, 0}};
       },
       kBlade, R"(
other: Sells for 100 Gold

Can't be traded

option: Damage 92 – 108
Attack speed 30
Durability 60 / 89
low: Needs level 120
low: Missing levels 20
low: Needs strength 408
low: Missing strength 168
low: Needs agility 134
low: Missing agility 54

Wearable by Reeve
low: Wearable by Glazier
low: Wearable by Drover
low: Wearable by Sawyer


pvp: Against players: damage +220
pvp: Against players: hit rate +10


off: Minimum damage +12


option: Luck
option: More critical hits

option: Damage +12

excellent: Mana for each monster: 1/8
excellent: Physical damage +2%
excellent: Physical damage +38

socket: Sockets

Socket 1: Fire, level 3
option: Damage +30
off: Socket 2: empty

)"},
      {"a worn piece of a set", StorageType::Wardrobe,
       [this](Item& i) {
         i.level = 5, i.ancient = 0x21, i.durability = 80;
         worn.AddItem(2, std::make_shared<Item>(i));
         Item other(Item::Get(8, 1));
         other.ancient = 0x21, other.durability = 80;
         other.Convert();
         worn.AddItem(3, std::make_shared<Item>(other));
       },
       kHelm, R"(
Defence 71
Block rate 39
Durability 80 / 80
Fire resistance 10
Ice resistance 10
Earth resistance 8
low: Needs level 110
low: Missing levels 10
low: Needs strength 251
low: Missing strength 11
Needs agility 53

Wearable by Reeve
low: Wearable by Drover
low: Wearable by Sawyer

option: Vitality +10


level: Ancient set

ancient: Set: Ford Watch
option: Ford Watch Riveted Helm
option: Ford Watch Riveted Cuirass
off: Ford Watch Riveted Greaves
off: Ford Watch Riveted Gauntlets
off: Ford Watch Riveted Boots
off: Ford Watch Ferryman's Blade

level: Set bonuses

ancient: With 2 pieces:
option: Strength +15
option: Vitality +15
ancient: With 3 pieces:
off: Defence +20
ancient: With 4 pieces:
off: Life +120
ancient: With 5 pieces:
off: Critical chance +8%
off: Damage +25
ancient: With 6 pieces:
off: Double damage chance +5%
off: Ignores defence: chance 4%

)"},
      {"a pentagram with a weak first gem", StorageType::None,
       [](Item& i) {
         i.QueltList[0] = {{0, {1, 3}}, {1, {2, 0}}};
         i.QueltList[1];
       },
       Item::Get(12, 200), R"(
option: One of these elements:

other: Fire element
other: Water element
other: Earth element
other: Wind element
other: Darkness element

Elemental damage 20 – 30
Elemental defence 14
Elemental block rate 18
Needs level 60



off: Elemental damage +10%
off: Needs Ember rank 1, level 1
off: Needs Grace rank 1, level 1

off: Elemental defence +10%
off: Needs Grace rank 1, level 3
off: Needs Oath rank 1, level 3

Socket 1: Ember
option: Level 3: Elemental damage +66
off: Level 0: Elemental damage against monsters +2%
Socket 2: Grace
option: Empty
Socket 3: Oath
option: Closed
Socket 4: Crown
option: Closed
Socket 5: Dawn
option: Closed
)"},
      {"an earring", StorageType::None, [](Item& i) { i.EarringOptions = {{1, 10}}, i.durability = 100; }, Item::Get(13, 450), R"(
Damage 30 – 42
Elemental defence 20
Elemental block rate 26
Durability 100 / 100
low: Needs level 200
low: Missing levels 100



option: Damage +20

level: Bonus for a matching pair

off: Damage +30
off: Defence +24
off: Life +220
)"},
      {"a companion", StorageType::Fyrl,
       [](Item& i) {
         i.durability = 7;
         i.level = 1;
       },
       8192, R"(
option: Rank 5
excellent: Level 1, evolves at level 5
Durability 7

level: Pet bonus
option: Damage +20
)"},
      {"a sealed crate", StorageType::None, [](Item&) {}, Item::Get(14, 210), R"(

option: The upgrade window makes a weapon of it, under New form



------------------

option: Damage 292 – 350
Attack speed 40
Durability 105 / 105
low: Needs level 400
low: Missing levels 300
low: Needs strength 717 or energy 520
low: Missing strength 477 or energy 520
low: Needs agility 262
low: Missing agility 182

Wearable by Reeve
low: Wearable by Sawyer

low: Needs the class quest of level 400


option: Luck possible


excellent: One or more of these excellent options:

excellent: Mana for each monster: 1/7
excellent: Life for each monster: 1/7
excellent: Attack speed +9
excellent: Physical damage +68
excellent: Physical damage +3%, and 2.4 for each level
excellent: Excellent damage chance +12%

)"},
      {"a bag", StorageType::None,
       [](Item& i) {
         ItemBagData d{kBlade, ItemBagData::STACK | ItemBagData::LEVEL};
         d.StackMin = 1, d.StackMax = 3;
         i.ItemsBagData = {d, d};
       },
       Item::Get(14, 53), R"(

Uses left 0
option: Upgrades and mixtures succeed more often with it



Contents

Ferryman's Blade x(1 ~ 3) +0
Ferryman's Blade x(1 ~ 3) +0
)"},
  };
  for (auto& s : samples) {
    Item i(s.id);
    s.fill(i);
    EXPECT_EQ("\n" + told({.Item = &i, .StorageType = s.storage}), s.expected) << s.name;
  }
}
