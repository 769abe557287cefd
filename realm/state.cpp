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
  std::vector<RealmCharacter> all;
  struct Start {
    const char* name;
    u8 classId;
    i32 level;
  };
  for (auto [name, classId, level] : {Start{"Alder", 1, 64}, {"Tansy", 0, 12}, {"Linnet", 2, 7}, {"Yarrow", 12, 1}}) {
    RealmCharacter c;
    c.id = account * 100 + u32(all.size()) + 1;
    c.name = name;
    c.classId = classId;
    c.level = level;
    all.push_back(c);
  }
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
