#include "items/stored_item.h"

#include "assets/json.h"
#include "engine/core/log.h"

std::optional<StoredItem> StoredItem::FromJSON(sv text) {
  try {
    return FromJson<StoredItem>(text);
  } catch (const std::exception& e) {
    log(Log::Error, "item of a reward: ", e.what(), " in ", text);
    return {};
  }
}
bool StoredItem::IsOptionAvailable() const {
  return !wings_graded_options.empty() || !wings_elemental_options.empty() || !harmony_options.empty() ||
         !quelt_options.empty() || wings_elemental_option_level || earring_options || guardian_mount_options ||
         guardian_mount_elite_option != 255 || elemental_attribute || excellent_options;
}
