#include "realm/state.h"

#include "realm/tables.h"

RealmState::RealmState()
    : groups{{1,
              "Reedfolk",
              0,
              {{1, "1 Thornwater"}, {2, "2 Thornwater", 1}, {3, "3 Hoarcote", 0, 0, {"Ferry Store", "Seed House"}}}},
             {2, "Long Evening", 12, {{11, "11 Overeave"}, {12, "12 Overeave", 1}}}} {
  account("reeve", "thornwater");
}

constexpr u16 item(u16 group, u16 index) { return u16(group * 512 + index); }

static RealmStorage suit(u16 index) {
  RealmStorage worn;
  for (u8 slot = 2; slot <= 6; ++slot) worn[slot] = RealmTables::Get().fresh(item(u16(slot + 5), index), 1, 5);
  return worn;
}
static RealmStorage firstBag() {
  return {
      {0, {.id = item(14, 1), .durability = 25}},
      {1, {.id = item(14, 4), .durability = 18}},
      {2, {.id = item(14, 0), .durability = 3}},
      {3, {.id = item(14, 54)}},  // another name, another life, another account
      {10, {.id = item(14, 58)}},
      {11, {.id = item(14, 18)}},
      {4, {.id = item(0, 24), .durability = 31, .level = 7, .luck = 1, .option = 2}},
      {5, {.id = item(0, 0), .durability = 30}},
      {6, {.id = item(6, 0), .durability = 20, .level = 3}},
      {7, {.id = item(7, 0), .durability = 24, .excellent = 5}},
      {8, {.id = item(13, 8), .durability = 50, .option = 1}},
      {9, {.id = item(13, 12), .durability = 9}},
      {12, {.id = item(14, 13), .durability = 4}},
      {13, {.id = item(14, 14), .durability = 2}},
      {14, {.id = item(12, 101)}},
      {15, {.id = item(12, 0), .durability = 180, .option = 1}},
      {16, {.id = item(14, 16), .durability = 30}},
      {17, {.id = item(12, 60), .durability = 40}},
      {18, {.id = item(14, 53)}},
      {19, {.id = item(12, 221)}},
      {20, {.id = item(14, 55)}},  // to become one of another class
      {21, {.id = item(12, 200), .gems = {{{true}}}}},
      {22, {.id = item(12, 221), .sockets = 2, .inSockets = {{{1, 3}, {2, 1}}}}},
      {23, {.id = item(14, 313)}},  // opens the second socket of a pentagram
      {24, {.id = item(12, 103)}},
      {25, {.id = item(13, 2), .durability = 90}},  // to ride on
      {26, {.id = item(0, 10), .durability = 40, .level = 4, .broken = 3 * 86400}},
      {27, {.id = item(13, 8), .durability = 50, .expires = 86400, .isBound = true}},
      {28, {.id = item(14, 41), .durability = 10}},
      {29, {.id = item(14, 42), .durability = 10}},
      {30, {.id = item(13, 450), .durability = 60, .expires = 5 * 86400}},
  };
}
static RealmStorage firstChest() {
  return {{0, {.id = item(14, 16), .durability = 12}},
          {3, {.id = item(4, 15), .durability = 250}},
          {8, {.id = item(2, 0), .durability = 40}}};
}

// A new account has somebody of four trades, so that there is something to choose from.
static std::deque<RealmCharacter> firstCharacters(u32 account) {
  std::deque<RealmCharacter> all(4);
  all[0] = {.classId = 1 << 4 | 7, .level = 214, .name = "Alder", .stats = {612, 344, 498, 120, 0}, .worn = suit(1)};
  all[0].worn[0] = {.id = item(0, 3), .durability = 60, .level = 5};
  all[1] = {.classId = 0,
            .level = 96,
            .name = "Tansy",
            .stats = {60, 80, 120, 410, 0},
            .worn = {{0, {.id = item(5, 0), .durability = 46}}}};
  all[2] = {.classId = 2 << 4,
            .level = 41,
            .name = "Linnet",
            .stats = {90, 190, 80, 60, 0},
            .worn = {{0, {.id = item(4, 0), .durability = 48}}, {1, {.id = item(4, 15), .durability = 250}}}};
  all[3] = {.classId = 12 << 4, .level = 7, .name = "Yarrow", .stats = {10, 18, 26, 44, 0}};
  for (size_t i = 0; i < all.size(); ++i) {
    all[i].id = account * 100 + u32(i) + 1;
    all[i].bag = firstBag();
    all[i].chest = firstChest();
    all[i].rewards = {{1, {.id = item(14, 113)}, 7 * 86400},
                      {2, {.id = item(14, 2), .durability = 50}, 5000},
                      {3, {.id = item(14, 4), .durability = 10}, 240}};
    all[i].effects = {{u16(2), {12, 1800}}, {u16(29), {50, 7200}}};
    all[i].pets = {{2, {8192, 255, 4}}, {3, {8212, 180, 1}}, {4, {8194, 100, 2}}};
  }
  return all;
}

std::vector<RealmCharacter> charactersForSale() {
  std::vector<RealmCharacter> all(7);
  all[0] = {.classId = 1 << 4 | 7, .level = 268, .name = "Corin", .stats = {780, 410, 520, 140, 0}, .worn = suit(2)};
  all[0].worn[0] = {.id = item(0, 10), .durability = 50, .level = 9, .luck = 1};
  all[0].worn[1] = {.id = item(6, 8), .durability = 50, .level = 7};
  all[0].masterTree = {{1, 20}, {2, 12}, {5, 10}, {6, 6}, {37, 8}, {73, 4}};
  all[0].grandTree = {{{0, 0, 20}, 1}, {{0, 0, 21}, 10}, {{0, 0, 22}, 4}, {{1, 0, 0}, 6}};
  all[1] = {.classId = 0, .level = 187, .name = "Isolde", .stats = {70, 90, 160, 690, 0}, .worn = suit(1)};
  all[1].worn[0] = {.id = item(5, 0), .durability = 46, .level = 8};
  all[2] = {.classId = 2 << 4, .level = 142, .name = "Fen", .stats = {130, 480, 140, 90, 0}, .worn = suit(0)};
  all[2].worn[0] = {.id = item(4, 0), .durability = 48, .level = 6};
  all[3] = {.classId = 1 << 4, .level = 96, .name = "Barley", .stats = {310, 160, 220, 30, 0}, .worn = suit(0)};
  all[3].worn[0] = {.id = item(0, 3), .durability = 60, .level = 3};
  all[3].masterTree = {{1, 5}, {3, 2}};
  all[4] = {.classId = 4 << 4, .level = 231, .name = "Marrow", .stats = {340, 260, 280, 190, 310}, .worn = suit(1)};
  all[5] = {.classId = 6 << 4, .level = 74, .name = "Wren", .stats = {230, 130, 180, 20, 0}, .worn = suit(0)};
  all[6] = {.classId = 12 << 4, .level = 52, .name = "Sedge", .stats = {20, 40, 90, 200, 0}, .worn = suit(0)};
  for (auto& c : all) {
    c.bag = firstBag();
    c.pets = {{0, {8212, 180, 1}}, {3, {8192, 255, 4}}, {4, {8194, 100, 2}}};
    c.gold = 90 * c.level;
  }
  return all;
}

RealmAccount* RealmState::account(sv name, sv password) {
  if (auto* known = accountNamed(name)) return known->password == password ? known : nullptr;
  u32 id = u32(accounts.size()) + 1;
  auto& account = accounts.emplace_back(RealmAccount{id, std::string(name), std::string(password), firstCharacters(id)});
  account.made = u32(account.characters.size());
  return &account;
}
RealmAccount* RealmState::account(u32 id) { return id && id <= accounts.size() ? &accounts[id - 1] : nullptr; }
RealmAccount* RealmState::accountNamed(sv name) {
  for (auto& a : accounts)
    if (a.name == name) return &a;
  return nullptr;
}
RealmAccount* RealmState::accountOf(u8 provider, sv identity) {
  for (auto& a : accounts)
    for (auto& [p, i] : a.services)
      if (p == provider && i == identity) return &a;
  return nullptr;
}
