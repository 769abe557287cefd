// What the connect server has told about the account, and what a later re-login needs. In memory only.
#pragma once
#include "engine/core/client.h"

struct LoginData {
  static constexpr u32 kNone = 0xFFFFFFFF;

  u32 AccountID = 0;
  std::string AccountData;
  bool IsAuth = false;
  std::string JWT;  // login token

  std::string Account, Password;
  bool IsSocial = false;
  u8 SocialProvider = 0;
  std::string SocialID;

  u32 ServerGroup = kNone;
  bool isServerRush = false;  // the chosen group is one of limited duration

  bool IsAppleTest = false, UseReferrerId = false, UseAccountRegisterCaptcha = false, DisableSocialLogin = false;

  static void SendLogin();  // to the game server; with the token of the move during a channel change
};
