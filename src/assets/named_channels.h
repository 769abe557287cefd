// Channels that code loads by name, whoever owns the subject later on.
#pragma once
#include "assets/channel.h"

inline const ChannelName<IntEventChannelSO> kLoadScene{"App/LoadSceneEvent"};
inline const ChannelName<StringEventChannelSO> kPlayClip{"Audio/PlayClipCommonEvent"};
inline const ChannelName<IntEventChannelSO> kInventoryBagSelect{"Inventory/InventoryExpansionBagSelectEvent"};
inline const ChannelName<IntEventChannelSO> kWarehouseBagSelect{"Warehouse/WarehouseExpansionBagSelectEvent"};
inline const ChannelName<IntEventChannelSO> kFyrlBagSelect{"Fyrl/FyrlExpansionBagSelectEvent"};
inline const ChannelName<IntEventChannelSO> kChangeClassOpen{"ChangeClass/ChangeClassWindowOpenEvent"};
inline const ChannelName<VoidEventChannelSO> kCharacterTransferDisplay{"AccountManager/CharacterTransferDisplayEvent"};
inline const ChannelName<VoidEventChannelSO> kCharacterNameDisplay{"AccountManager/CharacterChangeNameDisplayEvent"};
inline const ChannelName<IntEventChannelSO> kPvPWindowDisplay{"PvP/PvPWindowDisplayEvent"};
inline const ChannelName<UintEventChannelSO> kGuildWarSelector{"Guild/WarSelectorDisplayEvent"};  // unit of a player
inline const ChannelName<VoidEventChannelSO> kPlayerGuildChange{"Chat/PlayerGuildChangeEvent"};
inline const ChannelName<BoolEventChannelSO> kRedspireWeaponToggle{"Redspire/RedspireWeaponToggleEvent"};
inline const ChannelName<IntEventChannelSO> kRedspireWeaponType{"Redspire/RedspireWeaponTypeEvent"};
inline const ChannelName<VoidEventChannelSO> kPandoraDisplay{"Pandora/PandoraDisplayEvent"};
// True opens the character's window on the page of its stats.
inline const ChannelName<BoolEventChannelSO> kStatisticsWindow{"Character/MainStatisticsWindowStateEvent"};
