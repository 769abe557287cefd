// What the connect server has told about the account, and what a later re-login needs. In memory only.
#pragma once
#include "engine/core/client.h"

struct MetricsMKTResult {  // what following an advertisement brought: the shop opens by itself, with a coupon
  bool status = false, open_shop = false;
  std::string coupon;
};

struct LoginNotice {  // a dialog, by its texts
  i32 title, content;
};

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

  u32 ServerGroup = 0;        // kNone after the groups are cleared
  bool isServerRush = false;  // the chosen group is one of limited duration

  bool IsAppleTest = false, UseReferrerId = true, UseAccountRegisterCaptcha = false, DisableSocialLogin = false;

  std::string SocialMetadata;  // of the last login through the browser
  std::optional<MetricsMKTResult> MetricResult;

  std::optional<LoginNotice> Notice;  // why the player is back at the login, who did not ask for it: shown there once

  static constexpr const char *AccountKey = "WPU", *PasswordKey = "DSX";  // of the saved login

  static void ClearData();
  static void SendLogin();  // to the game server; with the token of the move during a channel change
};
