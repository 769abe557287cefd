// Event channels of the login, of the account and of the list of characters.
#pragma once
#include "assets/channel.h"

inline const ChannelName<BoolEventChannelSO> kAccountButton{
    "AccountManager/ButtonDisplayEvent"};                                                 // shown while somebody is signed in
inline const ChannelName<BoolEventChannelSO> kAccountTabs{"AccountManager/DisplayTabs"};  // may change password and e-mail
inline const ChannelName<VoidEventChannelSO> kCancelWait{"Login/CancelWaitEvent"};
inline const ChannelName<UintEventChannelSO> kServerChosen{"Login/SelectChannelEvent"};  // a row of the list was switched on
inline const ChannelName<UintEventChannelSO> kConnectToServer{"Login/SelectChannelToConnectEvent"};
inline const ChannelName<VoidEventChannelSO> kMirrorWindow{"Login/DisplayChannelMirrorWindowEvent"};
inline const ChannelName<UintEventChannelSO> kMirrorPreview{"Login/SelectChannelMirrorPreviewEvent"};
inline const ChannelName<UintEventChannelSO> kMirrorChosen{"Login/SelectChannelMirrorEvent"};
inline const ChannelName<ListActionChannelSO> kAccountCaptcha{"Login/CaptchaEvent"};  // [passed, cancelled]
inline const ChannelName<BoolEventChannelSO> kChannelWindow{"ChannelChange/ToggleWindow"};

inline const ChannelName<UintEventChannelSO> kCharacterSelect{
    "CharacterSelect/SelectEvent"};  // these four carry the character's id
inline const ChannelName<UintEventChannelSO> kCharacterDelete{"CharacterSelect/DeleteEvent"};
inline const ChannelName<UintEventChannelSO> kCharacterRecover{"CharacterSelect/RecoverEvent"};
inline const ChannelName<UintEventChannelSO> kCharacterCancelAH{"CharacterSelect/CancelAuctionEvent"};
inline const ChannelName<IntEventChannelSO> kClassSelect{"CharacterCreate/ItemSelectEvent"};  // a class number
