/*
 * Converts between UTF-8, code points and UTF-16. Next decodes and Append encodes a single code
 * point, and the conversions, counts and case mappings are loops over these two. Next moves its
 * offset by at least one byte even on invalid input, so those loops end on any bytes. Neither
 * function rejects surrogate values, which is how a lone half survives the way through To8 and
 * To16.
 */
#include "engine/core/utf.h"

#include <clocale>
#include <cwctype>

namespace engine::Utf {

namespace {
locale_t Letters() {
  // Made once and passed explicitly to each call, so a change of the program's global locale has
  // no effect on letters and case.
  static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return letters;
}

std::string Mapped(std::string_view text, char32_t (*map)(char32_t)) {
  std::string mapped;
  mapped.reserve(text.size());
  // A mapped letter may take more or fewer bytes than the original, so the reserved size is only
  // an estimate. An invalid byte comes out as the three bytes of `Unknown`.
  for (std::size_t at = 0; at < text.size();) Append(mapped, map(Next(text, at)));
  return mapped;
}
}  // namespace

char32_t Next(std::string_view text, std::size_t& at) {
  auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  unsigned char first = byte(at++);
  if (first < 0x80) return first;
  int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  // 0x80 to 0xBF only continue a sequence, 0xC0 and 0xC1 could only start overlong ones, and those
  // above 0xF4 exceed the Unicode range. `at` is already behind the first byte, so on failure the
  // next call starts at the byte after it.
  if (first < 0xC2 || first > 0xF4 || at + more > text.size()) return Unknown;
  // Keeps the lead byte's payload: 5, 4 or 3 bits for 1, 2 or 3 more bytes. For C3 A9 that is 3,
  // and 3 << 6 | 0x29 gives 0xE9.
  char32_t point = first & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    if ((byte(at + i) & 0xC0) != 0x80) return Unknown;
    point = point << 6 | (byte(at + i) & 0x3F);
  }
  // A longer encoding than necessary is invalid.
  constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
  if (point < smallest[more] || point > 0x10FFFF) return Unknown;
  at += more;
  return point;
}

std::size_t Previous(std::string_view text, std::size_t at) {
  at = std::min(at, text.size());
  // Tries the longest form first and accepts a start only if decoding from it ends exactly at
  // `at`. In "aé" with `at` 3, length 3 reads just the "a" and ends at 1; length 2 ends at 3, so
  // the result is 1.
  for (std::size_t length = std::min<std::size_t>(4, at); length > 1; --length) {
    std::size_t end = at - length;
    Next(text, end);
    if (end == at) return at - length;
  }
  // What is left is an ASCII character or an invalid byte, and either is one step.
  return at ? at - 1 : 0;
}

void Append(std::string& text, char32_t point) {
  auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (point < 0x80) return add(point);
  if (point < 0x800) {
    add(0xC0 | point >> 6);
  } else {
    if (point < 0x10000) {
      add(0xE0 | point >> 12);
    } else {
      add(0xF0 | point >> 18);
      add(0x80 | (point >> 12 & 0x3F));
    }
    add(0x80 | (point >> 6 & 0x3F));
  }
  add(0x80 | (point & 0x3F));
}

bool IsLetter(char32_t point) { return iswalpha_l(point, Letters()); }
char32_t ToUpper(char32_t point) { return towupper_l(point, Letters()); }
char32_t ToLower(char32_t point) { return towlower_l(point, Letters()); }
std::string ToUpper(std::string_view text) { return Mapped(text, ToUpper); }
std::string ToLower(std::string_view text) { return Mapped(text, ToLower); }

std::string To8(std::u16string_view units) {
  std::string text;
  text.reserve(units.size());
  for (std::size_t i = 0; i < units.size(); ++i) {
    char32_t point = units[i];
    bool pair =
        (point & 0xFC00) == 0xD800 && i + 1 < units.size() && (units[i + 1] & 0xFC00) == 0xDC00;
    // D83D DE00 gives 0x10000 + (0x3D << 10) + 0x200 = 0x1F600. The increment consumes the second
    // half.
    if (pair) point = 0x10000 + ((point & 0x3FF) << 10) + (units[++i] & 0x3FF);
    Append(text, point);
  }
  return text;
}

std::u16string To16(std::string_view text) {
  std::u16string units;
  units.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) {
    char32_t point = Next(text, at);
    if (point >= 0x10000) {
      // 0xD7C0 is 0xD800 less 0x40, the part that 0x10000 adds after the shift. For 0x1F600, the
      // shift gives 0x7D and the sum 0xD83D.
      units += static_cast<char16_t>(0xD7C0 + (point >> 10));
      point = 0xDC00 | (point & 0x3FF);
    }
    units += static_cast<char16_t>(point);
  }
  return units;
}

std::size_t Length16(std::string_view text) {
  std::size_t length = 0;
  for (std::size_t at = 0; at < text.size();) length += Next(text, at) >= 0x10000 ? 2 : 1;
  return length;
}

}  // namespace engine::Utf
