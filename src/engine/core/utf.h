// Texts are UTF-8. Rules that count or hash characters see them as UTF-16 units.
//
// A text may hold any 16-bit unit, also half a surrogate pair and the NUL character: a lone half is
// written as its own three bytes, so that To8 and To16 lose nothing.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine::Utf {

/// The replacement character, for bytes that are no valid UTF-8.
inline constexpr char32_t Unknown = 0xFFFD;

/// Converts UTF-16 to UTF-8. Lone surrogates are kept, so To16 gives the same units back.
std::string To8(std::u16string_view units);
std::u16string To16(std::string_view text);
/// How many UTF-16 units the text has.
std::size_t Length16(std::string_view text);

/// Reads the code point at the byte offset `at`, which must be inside the text, and moves `at`
/// behind it. An invalid byte reads as `Unknown`.
char32_t Next(std::string_view text, std::size_t& at);
/// Where the code point before `at` starts; 0 at the start.
std::size_t Previous(std::string_view text, std::size_t at);
void Append(std::string& text, char32_t point);
/// True for a letter of any script, but for no sign, digit or emoji.
bool IsLetter(char32_t point);

/// Case mapping for all scripts, one code point for one, and independent of the locale.
char32_t ToUpper(char32_t point);
char32_t ToLower(char32_t point);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

}  // namespace engine::Utf
