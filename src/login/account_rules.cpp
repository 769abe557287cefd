#include "login/account_rules.h"

#include <unistd.h>

#include <random>

#include "engine/core/parse.h"

// ---- mail addresses: words joined by points, or a quoted text; "@"; words joined by points, or a number in brackets

static bool isWord(char c) { return std::isalnum(u8(c)) || u8(c) >= 0x80 || sv("!#$%&'*+-/=?^_`{|}~").find(c) != sv::npos; }
static bool isDottedWords(sv text) {
  for (char before = '.'; !text.empty(); before = text[0], text.remove_prefix(1))
    if (text[0] == '.' ? before == '.' || text.size() == 1 : !isWord(text[0])) return false;
  return true;
}
static bool isQuoted(sv text) {
  if (text.size() < 2 || text.front() != '"' || text.back() != '"') return false;
  text = text.substr(1, text.size() - 2);
  for (; !text.empty(); text.remove_prefix(1)) {
    if (text[0] == '\\') text.remove_prefix(1);
    else if (text[0] == '"') return false;
    if (text.empty() || u8(text[0]) < 32 || text[0] == 127) return false;
  }
  return true;
}
static bool isNumberedHost(sv text) {
  if (text.size() < 3 || text.front() != '[' || text.back() != ']') return false;
  text = text.substr(1, text.size() - 2);
  return std::all_of(text.begin(), text.end(), [](char c) { return u8(c) > 32 && c != 127 && sv("[]\\").find(c) == sv::npos; });
}
std::string MailAddress(sv typed) {
  sv address = trimmed(typed);
  size_t at = address.rfind('@');
  if (at == 0 || at == sv::npos || at + 1 == address.size()) return {};
  sv name = address.substr(0, at), host = address.substr(at + 1);
  bool valid = (isDottedWords(name) || isQuoted(name)) && (isDottedWords(host) || isNumberedHost(host));
  return valid ? std::string(address) : std::string();
}

// ---- passwords

namespace {
struct StrongSource {
  using result_type = u8;
  static constexpr u8 min() { return 0; }
  static constexpr u8 max() { return 255; }
  u8 operator()() {
    u8 value;
    if (getentropy(&value, 1) != 0) throw std::runtime_error("the system gives no random numbers");
    return value;
  }
  size_t below(size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(*this); }
};
}  // namespace

std::string PasswordGenerator::Generate(i32 length, i32 numberOfNonAlphanumericCharacters) {
  constexpr sv letters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz", signs = "!@#$%^&*()_-+=[{]};:>|./?";
  if (length < 1 || length > 128) throw std::invalid_argument("length");
  if (numberOfNonAlphanumericCharacters < 0 || numberOfNonAlphanumericCharacters > length)
    throw std::invalid_argument("numberOfNonAlphanumericCharacters");
  StrongSource random;
  auto isSign = [&](char c) { return signs.find(c) != sv::npos; };
  std::string password;
  while (i32(password.size()) < length) {
    size_t value = random() % (letters.size() + signs.size());
    password += value < letters.size() ? letters[value] : signs[value - letters.size()];
  }
  for (auto count = std::count_if(password.begin(), password.end(), isSign); count < numberOfNonAlphanumericCharacters;) {
    char& c = password[random.below(password.size())];
    if (isSign(c)) continue;
    c = signs[random.below(signs.size())];
    ++count;
  }
  return password;
}
