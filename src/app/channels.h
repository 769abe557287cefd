// Event channels of the start-up and the settings.
#pragma once
#include "assets/named_channels.h"

inline const ChannelName<VoidEventChannelSO> kUpdateInit{"App/UpdateInitEvent"};  // the launch is done

// One a setting: raised after the new value has been stored.
namespace SettingChannel {
inline const ChannelName<BoolEventChannelSO> DialogDisplay{"Settings/DialogDisplay"};
inline const ChannelName<BoolEventChannelSO> ItemNameFloor{"Settings/ItemNameFloor"};
inline const ChannelName<BoolEventChannelSO> MapDisplay{"Settings/MapDisplay"};
inline const ChannelName<BoolEventChannelSO> MapEnvironmentDisplay{"Settings/MapEnvironmentDisplay"};
inline const ChannelName<BoolEventChannelSO> MapObjectDisplay{"Settings/MapObjectDisplay"};
inline const ChannelName<BoolEventChannelSO> MapGrassDisplay{"Settings/MapGrassDisplay"};
inline const ChannelName<BoolEventChannelSO> DisplayExperienceGain{"Settings/DisplayExperienceGain"};
inline const ChannelName<BoolEventChannelSO> DisplayZenLoot{"Settings/DisplayZenLoot"};
inline const ChannelName<BoolEventChannelSO> DisplayDamageEnemies{"Settings/DisplayDamageEnemies"};
inline const ChannelName<BoolEventChannelSO> MovementType{"Settings/MovementType"};
inline const ChannelName<BoolEventChannelSO> ZoomEnabled{"Settings/ZoomEnabled"};
inline const ChannelName<BoolEventChannelSO> ItemVisualEffect{"Settings/ItemVisualEffect"};
inline const ChannelName<BoolEventChannelSO> Gamma{"Settings/Gamma"};
inline const ChannelName<BoolEventChannelSO> Bloom{"Settings/Bloom"};
inline const ChannelName<IntEventChannelSO> MapObjectDistance{"Settings/MapObjectDistance"};
inline const ChannelName<IntEventChannelSO> TerrainQuality{"Settings/TerrainQuality"};
inline const ChannelName<IntEventChannelSO> FyrlDisplay{"Settings/FyrlDisplay"};
inline const ChannelName<IntEventChannelSO> EquipmentDisplay{"Settings/EquipmentDisplay"};
inline const ChannelName<IntEventChannelSO> ShadowDisplay{"Settings/ShadowDisplay"};
inline const ChannelName<IntEventChannelSO> PlayerSoulDisplay{"Settings/PlayerSoulDisplay"};
inline const ChannelName<IntEventChannelSO> MonsterSoulDisplay{"Settings/MonsterSoulDisplay"};
inline const ChannelName<IntEventChannelSO> PlayerVisualEffectDisplay{"Settings/PlayerVisualEffectDisplay"};
inline const ChannelName<IntEventChannelSO> NameDisplay{"Settings/NameDisplay"};
inline const ChannelName<IntEventChannelSO> HPDisplay{"Settings/HPDisplay"};
inline const ChannelName<IntEventChannelSO> MountDisplay{"Settings/MountDisplay"};
inline const ChannelName<IntEventChannelSO> MusicVolume{"Settings/MusicVolume"};
inline const ChannelName<IntEventChannelSO> SoundVolume{"Settings/SoundVolume"};
inline const ChannelName<IntEventChannelSO> AmbientVolume{"Settings/AmbientVolume"};
inline const ChannelName<IntEventChannelSO> FPS{"Settings/FPS"};
inline const ChannelName<IntEventChannelSO> DPI{"Settings/DPI"};
inline const ChannelName<IntEventChannelSO> GammaValue{"Settings/GammaValue"};
}  // namespace SettingChannel
inline const ChannelName<BoolEventChannelSO> kBatterySaver{"App/BatterySaverDisplayEvent"};
inline const ChannelName<BoolEventChannelSO> kToggleSettings{"Settings/ToggleWindow"};
inline const ChannelName<VoidEventChannelSO> kRateApp{"App/RateAppEvent"};
