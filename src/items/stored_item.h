// An item's build as the special rewards describe it: a JSON text of option numbers.
#pragma once
#include "engine/core/fields.h"

struct StoredItemGradedOption {
  i32 id = 0, level = 0;
};
RECORD(StoredItemGradedOption, id, level)

struct StoredItem {
  std::vector<i32> wings_graded_options, wings_elemental_options, harmony_options, quelt_options, items;
  i32 wings_elemental_option_level = 0, earring_options = 0, guardian_mount_options = 0, guardian_mount_elite_option = 255;
  i32 elemental_attribute = 0, excellent_options = 0;

  static std::optional<StoredItem> FromJSON(sv text);  // none, and a report, when it can not be read
  bool IsOptionAvailable() const;                      // it has any
};
RECORD(StoredItem, wings_graded_options, wings_elemental_options, harmony_options, quelt_options, items,
       wings_elemental_option_level, earring_options, guardian_mount_options, guardian_mount_elite_option, elemental_attribute,
       excellent_options)
