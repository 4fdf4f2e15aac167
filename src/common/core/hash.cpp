/*
 * Hashes a text after turning each UTF-16 unit beyond ASCII into "?", so "é" and "ü" have the same
 * digest.
 */
#include "common/core/hash.h"

#include <md5.h>

#include "engine/core/utf.h"

std::string Common::Utils::Hash::CalculateMD5Hash(std::string_view input) {
  std::string ascii;
  for (char16_t unit : engine::Utf::To16(input))
    ascii += unit < 0x80 ? static_cast<char>(unit) : '?';
  char digest[MD5_DIGEST_STRING_LENGTH];
  return MD5Data(reinterpret_cast<const std::uint8_t*>(ascii.data()), ascii.size(), digest);
}
