#include "realm/state.h"

RealmState::RealmState()
    : groups{{1,
              "Reedfolk",
              0,
              {{1, "1 Thornwater"}, {2, "2 Thornwater", 1}, {3, "3 Hoarcote", 0, 0, {"Ferry Store", "Seed House"}}}},
             {2, "Long Evening", 12, {{11, "11 Overeave"}, {12, "12 Overeave", 1}}}} {
  account("reeve", "thornwater");
}

// A new account has somebody of four trades, so that there is something to choose from.
static std::vector<RealmCharacter> firstCharacters(u32 account) {
  auto item = [](u16 group, u16 index) { return u16(group * 512 + index); };
  auto suit = [&](u16 index) {
    std::vector<RealmCharacter::Worn> worn;
    for (u8 slot = 2; slot <= 6; ++slot) worn.push_back({slot, item(u16(slot + 5), index)});
    return worn;
  };
  std::vector<RealmCharacter> all(4);
  all[0] = {.classId = 1 << 4, .level = 214, .name = "Alder", .stats = {612, 344, 498, 120, 0}, .worn = suit(1)};
  all[0].worn.push_back({0, item(0, 3)});
  all[1] = {.classId = 0, .level = 96, .name = "Tansy", .stats = {60, 80, 120, 410, 0}, .worn = {{0, item(5, 0)}}};
  all[2] = {.classId = 2 << 4, .level = 41, .name = "Linnet", .stats = {90, 190, 80, 60, 0}, .worn = {{0, item(4, 0)}}};
  all[3] = {.classId = 12 << 4, .level = 7, .name = "Yarrow", .stats = {10, 18, 26, 44, 0}};
  for (size_t i = 0; i < all.size(); ++i) all[i].id = account * 100 + u32(i) + 1;
  return all;
}

RealmAccount* RealmState::account(sv name, sv password) {
  if (auto* known = accountNamed(name)) return known->password == password ? known : nullptr;
  u32 id = u32(accounts.size()) + 1;
  accounts.push_back({id, std::string(name), std::string(password), firstCharacters(id)});
  return &accounts.back();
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
