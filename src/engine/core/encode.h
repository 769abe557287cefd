// Base64 and MD5 of texts and bytes.
#pragma once
#include "engine/core/types.h"

std::string base64(sv);
std::string fromBase64(sv);  // empty when it is none
std::string md5(sv);         // 32 small hexadecimal digits
std::string md5Bytes(sv);    // the 16 bytes
