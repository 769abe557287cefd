// The server's rules for names that players type: every name field passes its text through them at each change.
// Lengths count UTF-16 units, as the server does; a character of two units stays or goes whole.
#pragma once
#include "net/packet.h"

class NameGenerator {  // the<NameGenerator>()
 public:
  static std::string ValidateName(sv input, i32 maxLength);  // allowed, not denied, and as much as has room
  static std::string CheckValid(sv input);
  static std::string CheckInvalid(sv input);
  static std::string ValidateTextLength(sv text, i32 maxLength);  // wide characters take two places; 0: no limit
  static i32 LongestForeign();  // limit of fields that ask for somebody else: three times as long as a name
  static bool Match(char16_t unit, const std::u16string& list) { return list.find(unit) != list.npos; }

  void HandleCharacterFilter(InPacket&);

 private:
  using Keep = std::function<bool(char16_t)>;
  static std::string Filter(sv text, const Keep&);
  std::function<bool(char16_t)> _validPattern;  // none: all are allowed
  std::u16string _invalidPattern, _validSingleCharacter;
  bool _verifyTextLength = false;
};
