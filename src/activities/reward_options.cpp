// Which options a reward can be given, as its build data and the tables say, and what the chosen ones make of it.
#include "activities/special_reward.h"
#include "items/option_text.h"

namespace {
using Options = std::vector<SpecialEventOptionData>;
constexpr i32 kAsked = -1;  // in place of a number: the player chooses
constexpr i32 kMostRows = 16;

void add(Options& all, std::string label, i32 value) {
  if (!label.empty()) all.push_back({std::move(label), value});
}

struct Builder {
  const Item& item;
  const Database::ItemInfo& info;
  const StoredItem& build;
  std::vector<RewardOptionGroup> groups = {};

  void Begin(i32 title, bool isDistinct) { groups.push_back({title, isDistinct}); }
  void AddRow(std::string property, Options options) {  // one after the other, so that no two begin with the same
    if (options.empty()) return;
    RewardOptionGroup& group = groups.back();
    const i32 place = i32(group.Rows.size()), count = i32(options.size());
    group.Rows.push_back({std::move(property), std::move(options), group.IsDistinct || place < count ? place : 0});
  }
  template <class F>  // options(i) are those of row i
  void AddRows(i32 title, size_t count, sv property, F options) {
    Begin(title, true);
    for (i32 i = 0; i < i32(std::min(count, size_t(kMostRows))); ++i) AddRow(str(property, i), options(i));
  }

  void AddWings() {
    const auto &graded = build.wings_graded_options, &elemental = build.wings_elemental_options;
    if (!graded.empty())
      AddRows(1662, graded.size(), "wings_graded_option_", [&](i32 i) {
        Options all;
        for (auto& row : DatabaseManager::GetItemWingsGradedOptions().rows())
          if (row.OptionCount() >= 1 && !item.HasWingsGradedOption(row.Id))
            add(all, OptionText::Get(LanguageFile::ItemWingsGradedOptionToolTip, row.Id, row.GetValue(graded[size_t(i)])),
                row.Id);
        return all;
      });
    if (elemental.empty()) return;
    Begin(2561, false);
    for (i32 type = 0; type < std::min(i32(elemental.size()), kMostRows); ++type) {
      const auto rows = DatabaseManager::GetItemWingsElementalOptions(type);
      if (rows.empty()) return;
      Options all;
      for (auto* row : rows)
        add(all,
            OptionText::Get(LanguageFile::ItemWingsElementalOptionsToolTip, row->Id,
                            row->GetValue(build.wings_elemental_option_level)),
            row->Id);
      AddRow(str("wings_elemental_option_", type), std::move(all));
    }
  }
  void AddEarring() {
    auto* earring = DatabaseManager::GetItemEarring(item.Id);
    if (!earring || build.earring_options <= 0) return;
    AddRows(2562, size_t(build.earring_options), "earring_option_", [&](i32) {
      Options all;
      for (auto& o : earring->Options)
        if (!item.HasEarringOption(o.Option)) add(all, OptionText::Earring(item, *earring, o), o.Option);
      return all;
    });
  }
  void AddMount() {
    if (build.guardian_mount_options > 0)
      AddRows(2563, size_t(build.guardian_mount_options), "guardian_mount_option_", [&](i32) {
        Options all;
        for (auto& row : DatabaseManager::GetItemGuardianOptionValue(info.Level))
          if (!item.HasGuardianMountOption(row.Id)) add(all, OptionText::Guardian(item, row), row.Id);
        return all;
      });
    if (build.guardian_mount_elite_option != kAsked) return;
    Begin(2560, false);
    Options all;
    for (auto* row : DatabaseManager::GetItemGuardianEliteOptionValue(info.Level)) {
      std::string label;
      for (size_t part = 0; part < row->Id.size(); ++part) {
        const std::string text = OptionText::GuardianElite(item, *row, part);
        if (!text.empty()) label += (label.empty() ? "" : ", ") + text;
      }
      add(all, std::move(label), row->Group);
    }
    AddRow("guardian_mount_elite_option", std::move(all));
  }
  void AddElement() {
    if (build.elemental_attribute != kAsked) return;
    constexpr i32 kNames = 111;  // before those of the elements
    Begin(1663, false);
    Options all;
    for (i32 element = 1; element <= 5; ++element) add(all, TextManager::GetText(kNames + element), element);
    AddRow("elemental_attribute", std::move(all));
  }
  void AddHarmony() {
    const auto& grades = build.harmony_options;
    if (grades.empty()) return;
    AddRows(1955, grades.size(), "harmony_option_", [&](i32 i) {
      Options all;
      for (auto& row : DatabaseManager::GetItemHarmonyEnhanced(item.GetHarmonyEnhancedType()))
        if (!item.HasHarmonyOption(row.Id)) add(all, OptionText::Harmony(row, grades[size_t(i)]), row.Id);
      return all;
    });
  }
  void AddExcellent() {
    if (build.excellent_options <= 0) return;
    AddRows(2585, size_t(build.excellent_options), "excellent_option_", [&](i32) {
      Options all;
      for (i32 bit = 0; bit < ItemDefine::MAX_EXCELLENT; ++bit)
        if (!(item.excellent >> bit & 1)) add(all, OptionText::Excellent(item, info, bit), bit);
      return all;
    });
  }
};

struct Choice {
  const ChosenOptions& all;
  std::optional<i32> Find(sv property) const {
    auto at = std::ranges::find(all, property, [](auto& o) { return sv(o.first); });
    return at == all.end() ? std::nullopt : std::optional(at->second);
  }
  template <class F>  // property 0, 1, … until there is none, each with its place
  void Each(sv property, F f) const {
    for (size_t i = 0;; ++i) {
      const auto value = Find(str(property, i));
      if (!value) return;
      if (*value >= 0 && *value <= 255) f(u8(*value), i);
    }
  }
};
u8 gradeAt(const std::vector<i32>& grades, size_t place) { return place < grades.size() ? saturate<u8>(grades[place]) : u8(0); }
}  // namespace

std::vector<RewardOptionGroup> GetRewardOptions(const Item& item, const StoredItem& build) {
  auto* info = item.GetItemInfo();
  if (!info) return {};
  Builder b{item, *info, build};
  b.AddWings();
  b.AddEarring();
  b.AddMount();
  b.AddElement();
  b.AddHarmony();
  b.AddExcellent();
  return std::move(b.groups);
}

std::string ToJSON(const ChosenOptions& all) {
  std::string text;
  for (auto& [property, value] : all) text += str(text.empty() ? "{\n" : ",\n", "  \"", property, "\": ", value);
  return text.empty() ? "{}" : text + "\n}";
}

void ApplyOptions(Item& item, const StoredItem& build, const ChosenOptions& all) {
  auto* info = item.GetItemInfo();
  if (!info) return;
  const Choice chosen{all};
  if (const auto element = chosen.Find("elemental_attribute"); element && *element >= 1 && *element <= 5)
    item.ElementalAttribute = u8(*element);
  if (const auto elite = chosen.Find("guardian_mount_elite_option");
      elite && DatabaseManager::GetItemGuardianEliteOptionValue(info->Level, *elite))
    item.GuardianMountEliteOption = u8(*elite);
  chosen.Each("wings_graded_option_", [&](u8 id, size_t i) {
    if (DatabaseManager::GetItemWingsGradedOption(id))
      item.WingsGradedOptions.push_back({id, gradeAt(build.wings_graded_options, i)});
  });
  chosen.Each("wings_elemental_option_", [&](u8 id, size_t) {
    if (!DatabaseManager::GetItemWingsElementalOption(id)) return;
    item.WingsElementalOptions.push_back(id);
    item.WingsElementalLevel = saturate<u8>(build.wings_elemental_option_level);
  });
  if (auto* earring = DatabaseManager::GetItemEarring(item.Id))
    chosen.Each("earring_option_", [&](u8 id, size_t) {
      for (auto& o : earring->Options)
        if (o.Option == id) item.EarringOptions.push_back({id, saturate<u8>(o.Value)});
    });
  chosen.Each("guardian_mount_option_", [&](u8 id, size_t) {
    if (DatabaseManager::GetItemGuardianOptionValue(info->Level, id)) item.GuardianMountOptions.push_back(id);
  });
  chosen.Each("harmony_option_", [&](u8 id, size_t i) {
    if (DatabaseManager::GetItemHarmonyEnhanced(item.GetHarmonyEnhancedType(), id))
      item.HarmonyEnhanced.push_back({id, gradeAt(build.harmony_options, i)}), item.HarmonyValid = true;
  });
  chosen.Each("excellent_option_", [&](u8 bit, size_t) {
    if (bit < ItemDefine::MAX_EXCELLENT && DatabaseManager::GetItemExcellent(info->ExcellentType(), bit + 1))
      item.excellent |= u8(1 << bit);
  });
}
