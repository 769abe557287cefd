#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "items/item.h"

namespace {
constexpr i32 kDeepestGem = 4;  // gems in sockets of gems

std::vector<GradedOptionData> graded(InPacket& p) {
  return p.GetList(p.GetUInt8(), [](InPacket& p) { return GradedOptionData{p.GetUInt8(), p.GetUInt8()}; });
}
std::vector<u8> bytes(InPacket& p) {
  return p.GetList(p.GetUInt8(), [](InPacket& p) { return p.GetUInt8(); });
}
std::vector<ItemStatAttributeData> stats(InPacket& p) {
  return p.GetList(p.GetUInt8(),
                   [](InPacket& p) { return ItemStatAttributeData{p.GetUInt32(), p.GetInt32(), p.GetUInt8(), p.GetUInt8()}; });
}

ItemBagData bagEntry(InPacket& p) {
  ItemBagData d{p.GetUInt16(), p.GetUInt16()};
  if (d.IsFlag(ItemBagData::STACK)) d.StackMin = p.GetInt32(), d.StackMax = p.GetInt32();
  if (d.IsFlag(ItemBagData::LEVEL)) d.LevelMin = p.GetUInt8(), d.LevelMax = p.GetUInt8();
  if (d.IsFlag(ItemBagData::LUCK)) d.Luck = p.GetUInt8();
  if (d.IsFlag(ItemBagData::OPTION)) d.OptionMin = p.GetUInt8(), d.OptionMax = p.GetUInt8();
  if (d.IsFlag(ItemBagData::ANCIENT)) d.Ancient = p.GetUInt8();
  if (d.IsFlag(ItemBagData::SOCKET)) d.SocketMin = p.GetUInt8(), d.SocketMax = p.GetUInt8();
  if (d.IsFlag(ItemBagData::EXPIRATION_TIME)) d.ExpirationTime = p.GetInt64();
  return d;
}
ItemAttributeGroup attributeGroup(InPacket& p) {
  ItemAttributeGroup g{p.GetUInt32(), p.GetBool(), p.GetUInt8(), {}};
  g.Attributes =
      p.GetList(p.GetUInt8(), [](InPacket& p) { return ItemAttributeData{p.GetUInt32(), p.GetInt32(), p.GetUInt8()}; });
  return g;
}

template <class Map, class Key, class Value>
auto& addOnce(Map& map, const Item& item, sv what, Key key, Value value) {
  auto [at, isNew] = map.emplace(key, std::move(value));
  if (!isNew) throw std::runtime_error(str("item ", item.Id, " has ", what, " ", key, " twice"));
  return at->second;
}

Item read(InPacket& p, i32 depth) {
  if (depth > kDeepestGem) throw std::runtime_error("an item has gems in gems without end");
  Item i;
  i.Id = p.GetUInt16();
  i.level = p.GetUInt8();
  i.durability = p.GetUInt16();
  for (u8* v : {&i.luck, &i.Option, &i.excellent, &i.ancient, &i.harmony, &i.OptionPvP, &i.SocketBonus}) *v = p.GetUInt8();
  i.Flags.Read(p);
  const u8 kind = i.GetKind();
  auto has = [&](u32 flag) { return i.HasChainedId(flag); };
  auto timer = [&](ItemTimer::ID id) { i.Timers[id] = {p.GetInt32(), Time::wall()}; };

  if (has(ItemChainedFlag::BUFF_DURATION)) i.BuffDuration = p.GetInt32();
  if (has(ItemChainedFlag::EXPERIENCE)) i.Experience = p.GetInt64();
  if (has(ItemChainedFlag::CURRENCY_AMOUNT)) i.Amount = p.GetInt64();
  if (has(ItemChainedFlag::QUALITY)) i.Quality = p.GetUInt8();
  if (has(ItemChainedFlag::ITEM_BAG)) i.ItemsBagData = p.GetList(p.GetInt32(), bagEntry);
  if (has(ItemChainedFlag::REPAIR)) i.RepairCurrency = p.GetUInt16(), i.RepairPrice = p.GetInt64();
  if (has(ItemChainedFlag::EXPIRE) || has(ItemChainedFlag::EXCHANGE_TIME) || has(ItemChainedFlag::RETURN_NPC))
    timer(ItemTimer::EXPIRE);
  if (has(ItemChainedFlag::BROKEN)) timer(ItemTimer::BROKEN);
  if (i.Id == 6660 || i.Id == 6661)  // pets that learn
    i.PetExperience = p.GetInt32(), i.PetMaxExperience = p.GetInt32(), i.PetLevel = std::clamp(p.GetInt32(), 0, 100'000);
  if (kind == ItemKind2::PENTAGRAM)
    for (i32 sockets = p.GetUInt8(); sockets > 0 && !p.IsEmpty(); --sockets) {
      auto& ranks = addOnce(i.QueltList, i, "socket", i32(p.GetUInt8()), std::map<u8, QueltData>());
      for (i32 n = p.GetUInt8(); n > 0 && !p.IsEmpty(); --n) {
        i32 rank = p.GetUInt8();
        u8 option = p.GetUInt8();
        addOnce(ranks, i, "rank", rank, QueltData{option, p.GetUInt8()});
      }
    }
  if (kind == ItemKind2::FYRL || kind == ItemKind2::FYRL_MOUNT) timer(ItemTimer::FYRL_BONUS);
  if (has(ItemChainedFlag::RETURN_NPC)) i.VendorExtensionCurrency = p.GetUInt16(), i.VendorExtensionPrice = p.GetInt64();
  if (kind == ItemKind2::GUARDIAN_MOUNT)
    i.GuardianMountOptionChangeCount = p.GetUInt8(), i.GuardianMountOptionChangeCountMax = p.GetUInt8();

  i.HarmonyEnhanced = graded(p);
  if (!i.HarmonyEnhanced.empty()) i.HarmonyBonus = p.GetUInt8(), i.HarmonyValid = p.GetBool();
  i.WingsGradedOptions = graded(p);
  i.WingsElementalOptions = bytes(p);
  if (!i.WingsElementalOptions.empty()) i.WingsElementalLevel = p.GetUInt8();
  i.MasteryBonus = p.GetUInt8();
  i.EarringOptions = graded(p);
  i.GuardianMountOptions = bytes(p);
  if (!i.GuardianMountOptions.empty()) i.GuardianMountEliteOption = p.GetUInt8();
  i.ElementalAttribute = p.GetUInt8();
  i.QueltOptions = graded(p);
  i.SocketOptions = graded(p);
  if (i.Id == Item::kPickaxe)
    for (u16 map : p.GetList(p.GetUInt8(), [](InPacket& p) { return p.GetUInt16(); }))
      if (auto& all = i.PandoraPickaxeMaps; std::find(all.begin(), all.end(), map) == all.end()) all.push_back(map);

  if (has(ItemChainedFlag::ATTRIBUTES))
    for (auto& g : p.GetList(p.GetUInt8(), attributeGroup))
      if (!g.Attributes.empty()) addOnce(i.Attributes, i, "attribute group", g.Id, std::move(g));
  if (has(ItemChainedFlag::STAT_ATTRIBUTES)) i.StatAttributes = stats(p);
  if (has(ItemChainedFlag::RANDOM_ATTRIBUTES)) i.RandomAttributes = stats(p);
  if (has(ItemChainedFlag::GEM_SOCKET))
    i.GemSockets = p.GetList(p.GetUInt8(), [depth](InPacket& p) {
      GemSocketData socket{p.GetUInt8(), {}, false};
      if (p.GetBool()) {
        socket.GemItem = std::make_shared<Item>(read(p, depth + 1));
        socket.Available = p.GetBool();
      }
      return socket;
    });
  if (has(ItemChainedFlag::GEM_ATTRIBUTES)) i.GemAttributes = stats(p);
  return i;
}
}  // namespace

Item Item::ConvertFromPacket(InPacket& p) { return read(p, 0); }

void Item::ParseUpgradeAttribute(u32 group, InPacket& p) {
  UpgradeAttributeId = group;
  for (u8* v : {&UpgradeAttributeColorId, &UpgradeAttributesMin, &UpgradeAttributesMax}) *v = p.GetUInt8();
  UpgradeAttributes = p.GetList(p.GetUInt8(), [](InPacket& p) {
    return ItemUpgradeAttributeData{p.GetUInt32(), p.GetInt32(), p.GetInt32(), p.GetUInt8()};
  });
}
u8 Item::GetPreviewAttributes() const { return u8(level | (excellent ? 32 : 0) | (ancient ? 64 : 0)); }
