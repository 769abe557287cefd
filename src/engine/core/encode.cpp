#include "engine/core/encode.h"

#include <openssl/evp.h>

static constexpr sv kDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string base64(sv s) {
  std::string out;
  out.reserve((s.size() + 2) / 3 * 4);
  for (size_t i = 0; i < s.size(); i += 3) {
    size_t count = std::min<size_t>(3, s.size() - i);
    u32 bits = 0;
    for (size_t k = 0; k < 3; ++k) bits = bits << 8 | (k < count ? u8(s[i + k]) : 0);
    for (size_t k = 0; k < 4; ++k) out += k <= count ? kDigits[bits >> (18 - 6 * k) & 63] : '=';
  }
  return out;
}

std::string fromBase64(sv s) {
  size_t padding = s.ends_with("==") ? 2 : s.ends_with('=') ? 1 : 0;
  if (s.size() % 4) return {};
  s.remove_suffix(padding);
  std::string out;
  u32 bits = 0, count = 0;
  for (char c : s) {
    size_t digit = kDigits.find(c);
    if (digit == kDigits.npos) return {};
    bits = bits << 6 | u32(digit);
    if ((count += 6) >= 8) out += char(bits >> (count -= 8));
  }
  return out;
}

std::string md5Bytes(sv s) {
  u8 digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  if (!EVP_Digest(s.data(), s.size(), digest, &size, EVP_md5(), nullptr)) throw std::runtime_error("MD5 is not available");
  return {digest, digest + size};
}
std::string md5(sv s) {
  std::string out;
  for (char c : md5Bytes(s)) out += {"0123456789abcdef"[u8(c) >> 4], "0123456789abcdef"[c & 15]};
  return out;
}
