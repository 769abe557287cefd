// What the forms for accounts check before they send anything.
#pragma once
#include "engine/core/types.h"

std::string MailAddress(sv typed);  // without blanks around it; empty when it is no bare address

struct PasswordGenerator {
  static std::string Generate(i32 length, i32 numberOfNonAlphanumericCharacters);  // throws std::invalid_argument
};
