// The exchange of special events: gifts for everybody, and a fair that takes ribbons, of which each beast brings one.
#include <nlohmann/json.hpp>

#include "activities/special_reward.h"
#include "realm/costs.h"

using enum PacketCode;
using Json = nlohmann::json;

namespace {
enum Section : u32 { kGifts, kFair = 2 };
constexpr u16 kRibbon = 7289;
constexpr i32 kFairLasts = 3 * 86'400;

struct Reward {
  u32 id;
  RealmItem item;
  i32 price = 0;
  const char* build = "";  // what the player may choose about it
  u32 event = 0;
  const char* eventName = "";
  i32 lasts = 0;     // seconds that it is offered for; 0: as long as the section
  i32 limit = 0;     // how often it can be had; 0: always
  i32 cooldown = 0;  // seconds after which it can be had again
};
const Reward kRewards[2][10] = {
    {{.id = 101, .item = {.id = 7169, .durability = 20}, .event = 5, .eventName = "Anniversary"},
     {.id = 102, .item = {.id = 7281}, .lasts = 1800},
     {.id = 103, .item = {.id = 7398}, .event = 6, .eventName = "Hunters' week"}},
    {{.id = 1, .item = {.id = 7170, .durability = 20}, .price = 5},
     {.id = 2, .item = {.id = kRiverstone}, .price = 20, .limit = 3},
     {.id = 3, .item = {.id = 7281}, .price = 10, .limit = 1, .cooldown = 60},
     {.id = 4,
      .item = {.id = 0, .durability = 36, .level = 5},
      .price = 40,
      .build = R"({"items": [0, 512, 1024, 2560], "harmony_options": [0, 1], "excellent_options": 2})"},
     {.id = 5,
      .item = {.id = itemId(12, 0), .durability = 180},
      .price = 60,
      .build = R"({"wings_graded_options": [1, 2], "wings_elemental_options": [0, 0, 0], "wings_elemental_option_level": 3})"},
     {.id = 6, .item = {.id = itemId(13, 450), .durability = 100}, .price = 30, .build = R"({"earring_options": 2})"},
     {.id = 7,
      .item = {.id = itemId(13, 380), .durability = 255},
      .price = 80,
      .build = R"({"guardian_mount_options": 2, "guardian_mount_elite_option": -1})"},
     {.id = 8, .item = {.id = itemId(12, 200), .durability = 60}, .price = 50, .build = R"({"elemental_attribute": -1})"},
     {.id = 9, .item = {.id = 7398}, .price = 15, .lasts = 900},
     {.id = 10, .item = {.id = itemId(12, 3), .durability = 200}, .price = 2500}}};

std::span<const Reward> rewardsOf(u32 section) { return section == kGifts ? std::span(kRewards[0], 3) : std::span(kRewards[1]); }

// ---- what the player chose about it
struct Choices {
  Json build, chosen;
  bool isValid = true;

  u8 number(const std::string& property) {
    const bool is = chosen.is_object() && chosen.contains(property) && chosen[property].is_number_unsigned() &&
                    chosen[property].get<u64>() <= 255;
    isValid &= is;
    return is ? chosen[property].get<u8>() : u8(0);
  }
  Bytes numbers(sv property, size_t count, bool isDistinct = true) {
    Bytes all;
    for (size_t i = 0; i < count; ++i) {
      all.push_back(number(str(property, i)));
      isValid &= !isDistinct || std::count(all.begin(), all.end(), all.back()) == 1;
    }
    return all;
  }
  std::vector<RealmItem::Socket> graded(const char* offered, sv property) {
    std::vector<RealmItem::Socket> all;
    if (!build.contains(offered)) return all;
    const Json& grades = build[offered];
    for (u8 id : numbers(property, grades.size())) all.push_back({id, grades[all.size()].get<u8>()});
    return all;
  }
  size_t count(const char* offered) const { return build.value(offered, size_t(0)); }
};
std::optional<RealmItem> made(const Reward& r, const std::string& options) {  // none: not as the reward allows
  RealmItem item = r.item;
  if (!*r.build) return options.empty() ? std::optional(item) : std::nullopt;
  Choices c{Json::parse(r.build), Json::parse(options, nullptr, false)};
  if (c.build.contains("items")) {
    const Json wanted = c.chosen.is_object() ? c.chosen.value("item", Json()) : Json();
    if (std::ranges::find(c.build["items"], wanted) == c.build["items"].end()) return {};
    item.id = wanted.get<u16>();
  }
  auto& o = item.options;
  o.harmony = c.graded("harmony_options", "harmony_option_");
  o.wings = c.graded("wings_graded_options", "wings_graded_option_");
  if (c.build.contains("wings_elemental_options")) {
    o.elemental = c.numbers("wings_elemental_option_", c.build["wings_elemental_options"].size());
    o.elementalLevel = c.build["wings_elemental_option_level"].get<u8>();
  }
  const std::map<u8, u8> kValues{{1, 10}, {3, 30}, {28, 50}, {30, 70}};  // of what this earring can have
  for (u8 id : c.numbers("earring_option_", c.count("earring_options"))) {
    c.isValid &= kValues.contains(id);
    if (c.isValid) o.earring.push_back({id, kValues.at(id)});
  }
  item.mountOptions = c.numbers("guardian_mount_option_", c.count("guardian_mount_options"));
  if (c.build.contains("guardian_mount_elite_option")) o.elite = c.number("guardian_mount_elite_option");
  if (c.build.contains("elemental_attribute")) o.element = c.number("elemental_attribute");
  for (u8 bit : c.numbers("excellent_option_", c.count("excellent_options"))) {
    c.isValid &= bit < 6;
    item.excellent |= u8(c.isValid ? 1 << bit : 0);
  }
  return c.isValid ? std::optional(item) : std::nullopt;
}

// ---- how it stands for one who looks at it
struct Standing {
  i32 bought = 0, wait = 0;  // seconds
};
Standing standing(Peer& p, const Reward& r) {
  auto& fair = p.character->fair;
  const i32 wait = std::max(i32(fair.ready[r.id] - p.realm.now()), 0);
  if (r.cooldown && !wait) fair.bought[r.id] = 0;
  return {fair.bought[r.id], wait};
}
i32 leftOf(const Peer& p, const Reward& r) { return r.lasts - i32(p.realm.now()); }
bool isOffered(Peer& p, const Reward& r) {
  const auto [bought, wait] = standing(p, r);
  const i32 limit = r.price ? r.limit : 1;  // gifts are for once
  return (!r.lasts || leftOf(p, r) > 0) && (!limit || bought < limit);
}
OutPacket& addReward(OutPacket& packet, Peer& p, const Reward& r) {
  namespace Kinds = SpecialRewardFlags;
  const auto [bought, wait] = standing(p, r);
  ChainedFlags flags;
  if (r.price) flags.Add(Kinds::PRICE);
  if (*r.build) flags.Add(Kinds::BUILD_DATA);
  if (r.event) flags.Add(Kinds::EVENT);
  if (r.lasts) flags.Add(Kinds::EXPIRATION_DATE);
  if (r.limit) flags.Add(Kinds::PURCHASE_LIMIT);
  if (wait) flags.Add(Kinds::PURCHASE_COOLDOWN);
  flags.Write(addRecord(packet.AddUInt32(r.id), r.item));
  if (r.price) packet.AddInt32(r.price);
  if (*r.build) packet.AddString(r.build);
  if (r.event) packet.AddUInt32(r.event).AddString(r.eventName);
  if (r.lasts) packet.AddInt32(std::max(leftOf(p, r), 0));
  if (r.limit) packet.AddInt32(bought).AddInt32(r.limit);
  return wait ? packet.AddInt32(wait) : packet;
}

void showSections(Peer& p, InPacket&) {
  p.send(OutPacket(SPECIAL_REWARD_LIST)
             .AddUInt8(2)
             .AddUInt32(kGifts)
             .AddUInt32(kFair)
             .AddString("")
             .AddInt32(i32(p.realm.leftOf(kFairLasts))));
}
void showRewards(Peer& p, InPacket& in) {
  const u32 section = in.GetUInt32();
  if (!p.character || (section != kGifts && section != kFair)) return;
  std::vector<const Reward*> all;
  for (auto& r : rewardsOf(section))
    if (section != kGifts || isOffered(p, r)) all.push_back(&r);
  OutPacket rewards(SPECIAL_REWARD_ITEMS);
  rewards.AddUInt32(section);
  if (section != kGifts) rewards.AddInt32(p.character->fair.points).AddUInt16(kRibbon);
  rewards.AddUInt8(u8(all.size()));
  for (auto* r : all) addReward(rewards, p, *r);
  p.send(rewards);
}
void buy(Peer& p, InPacket& in) {
  enum Result : u8 { kDone, kFailed, kTooFewPoints, kBagFull };
  const u32 section = in.GetUInt32(), id = in.GetUInt32();
  const std::string options = in.GetString();
  auto refuse = [&](Result r) { p.send(OutPacket(SPECIAL_REWARD_EXCHANGE).AddUInt8(r)); };
  if (!p.character || (section != kGifts && section != kFair)) return refuse(kFailed);
  const auto all = rewardsOf(section);
  const auto at = std::ranges::find(all, id, &Reward::id);
  const auto item = at == all.end() || !isOffered(p, *at) ? std::nullopt : made(*at, options);
  if (!item) return refuse(kFailed);
  auto& fair = p.character->fair;
  const Missing missing = exchange(p, {.comes = {*item}, .money = {{Purse::FairPoints, -at->price}}});
  if (missing != Missing::Nothing) return refuse(missing == Missing::Money ? kTooFewPoints : kBagFull);
  if (++fair.bought[id] == at->limit && at->cooldown) fair.ready[id] = p.realm.now() + at->cooldown;
  OutPacket done(SPECIAL_REWARD_EXCHANGE);
  done.AddUInt8(kDone).AddUInt32(section);
  p.send(section == kGifts ? done.AddUInt32(id) : addReward(done.AddInt32(fair.points), p, *at));
}
}  // namespace

void earnRibbon(Peer& p) { p.send(OutPacket(SPECIAL_REWARD_POINTS).AddUInt32(kFair).AddInt32(++p.character->fair.points)); }

void addSpecialEvents(Realm& realm) {
  realm.on(SPECIAL_REWARD_LIST, showSections);
  realm.on(SPECIAL_REWARD_ITEMS, showRewards);
  realm.on(SPECIAL_REWARD_EXCHANGE, buy);
  realm.on(SPECIAL_REWARD_CLOSE, [](Peer&, InPacket&) {});
}
