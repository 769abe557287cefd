// Where the servers are and which frame keys they hold. What stands here is the local realm; servers.txt in the
// configuration folder replaces any of it, a line each: "account-service https://…", "host …", "keys …" (80 bytes in hex).
#pragma once
#include "net/frame_codec.h"

struct NetworkSettings {
  NetworkSettings();  // with the current Client's servers.txt
  void Load(const std::filesystem::path&);
  std::string LoginPage() const { return loginPage.empty() ? accountService + "/login" : loginPage; }
  std::string AccountDeletion() const { return accountDeletion.empty() ? accountService + "/delete-account" : accountDeletion; }

  std::string accountService = "http://127.0.0.1:44480";
  std::string loginPage, accountDeletion;  // of the account service when empty
  std::string supportPage = "https://support.invalid/";
  std::string host = "127.0.0.1";            // connect server when the account service gives none
  std::string brightvaleHost = "127.0.0.1";  // the same for that edition
  std::string testHost = "127.0.0.1";
  u16 connectPort = 44407, testPort = 44405;
  FrameKeys keys = kRealmKeys;

  static constexpr FrameKeys kRealmKeys = {{0xAC, 0x84, 0x4C, 0xBB, 0xBC, 0xAB, 0x08, 0x76},
                                           {0x9B, 0x3F, 0x19, 0xD0, 0xB7, 0x99, 0x2B, 0x5D},
                                           {{{0x20, 0x08, 0x34, 0x54, 0x01, 0x3D, 0x4D, 0x4E},
                                             {0xD4, 0x6B, 0x67, 0x36, 0xD2, 0xFA, 0x77, 0xA0},
                                             {0xB0, 0xBB, 0xAA, 0x60, 0x6A, 0xF0, 0xF9, 0xD7},
                                             {0xFE, 0x40, 0xDC, 0xB6, 0x0F, 0xF2, 0xC0, 0x93},
                                             {0x43, 0x5F, 0x48, 0x61, 0x3B, 0xD6, 0x38, 0x89},
                                             {0x27, 0xF0, 0x6E, 0xB0, 0x0F, 0xD2, 0xDE, 0xAB},
                                             {0xDB, 0x61, 0x08, 0x55, 0xD2, 0xF6, 0xEF, 0xB3},
                                             {0x85, 0x68, 0x5D, 0x19, 0xAB, 0x6B, 0xEB, 0xB8}}}};
};
