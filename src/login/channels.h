// Event channels of the login, of the account and of the list of characters.
#pragma once
#include "assets/channel.h"

inline const ChannelName<VoidEventChannelSO> kCharacterTransferDisplay{"AccountManager/CharacterTransferDisplayEvent"};
inline const ChannelName<VoidEventChannelSO> kCharacterNameDisplay{"AccountManager/CharacterChangeNameDisplayEvent"};

inline const ChannelName<UintEventChannelSO> kServerChosen{"Login/SelectChannelEvent"};  // a row of the list was switched on
inline const ChannelName<VoidEventChannelSO> kMirrorWindow{"Login/DisplayChannelMirrorWindowEvent"};
inline const ChannelName<ListActionChannelSO> kAccountCaptcha{"Login/CaptchaEvent"};  // [passed, cancelled]

struct AccountEvents {      // the<AccountEvents>()
  Signal<bool> OnSignedIn;  // somebody is, or is no longer
  Signal<bool> OnTabs;      // may change password and e-mail
};
