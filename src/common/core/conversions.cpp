/*
 * Parses and formats dates, GUIDs, numbers, layer masks and Base64, and hashes texts. Bad input is
 * reported by an empty optional, false or the caller's default value, not by an exception of its
 * own. Trimmed and Split return views into their argument, so that text must outlive the results.
 */
#include "common/core/conversions.h"

#include <array>

#include "engine/core/utf.h"

std::string_view Trimmed(std::string_view text) {
  constexpr auto blanks = " \t\r\n\v\f";
  auto from = text.find_first_not_of(blanks);
  return from == text.npos ? "" : text.substr(from, text.find_last_not_of(blanks) + 1 - from);
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  // The characters are taken as unsigned because std::tolower is undefined for negative values
  // other than EOF.
  return std::ranges::equal(
      a, b, {}, [](unsigned char c) { return std::tolower(c); },
      [](unsigned char c) { return std::tolower(c); });
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (auto end = text.find(separator); end != text.npos; end = text.find(separator)) {
    pieces.push_back(text.substr(0, end));
    text.remove_prefix(end + 1);
  }
  // The rest after the last separator is a piece too, even when empty: "a," gives "a" and "", and
  // an empty text gives one empty piece.
  pieces.push_back(text);
  return pieces;
}

bool ToBool(std::string_view text, bool defaultValue) {
  text = Trimmed(text);
  if (EqualIgnoringCase(text, "true")) return true;
  return EqualIgnoringCase(text, "false") ? false : defaultValue;
}

std::optional<std::tm> ToDateTime(std::string_view text) {
  std::string trimmed(Trimmed(text));
  for (const char* format : {"%Y-%m-%d", "%Y-%m-%d %H:%M:%S", "%Y-%m-%dT%H:%M:%S"}) {
    std::tm date{};
    const char* end = strptime(trimmed.c_str(), format, &date);
    // The format must use up the whole text. "2025-06-15 14:30:00" matches the first format only
    // up to the day, so it is left to the second.
    if (end && !*end) return date;
  }
  return std::nullopt;
}

std::optional<std::string> ToGuid(std::string_view text) {
  std::string digits;
  for (unsigned char c : Trimmed(text))
    if (c != '-' && c != '{' && c != '}') digits += static_cast<char>(std::tolower(c));
  // Dashes and braces were dropped wherever they stood, so only the count and kind of the
  // remaining characters decide.
  bool good = digits.size() == 32 && digits.find_first_not_of("0123456789abcdef") == digits.npos;
  return good ? std::optional(digits) : std::nullopt;
}

namespace {
constexpr std::string_view Digits = "0123456789";
}

bool IsNumeric(std::string_view input) {
  input = Trimmed(input);
  if (input.starts_with('-')) input.remove_prefix(1);
  // Without a point or other character this is the size, and the text must then be digits only; a
  // lone "-" fails. ".5" passes, as no digit is needed before the point, but "5." fails.
  auto point = std::min(input.find_first_not_of(Digits), input.size());
  if (point == input.size()) return !input.empty();
  auto fraction = input.substr(point + 1);
  return input[point] == '.' && !fraction.empty() &&
         fraction.find_first_not_of(Digits) == fraction.npos;
}

bool HasNumeric(std::string_view input) { return input.find_first_of(Digits) != input.npos; }

double Rounded(double value, int decimals) {
  // The binary number for 1.005 is slightly smaller, and would be rounded down. So the decimal
  // point is moved in the text of the number instead.
  char text[400];
  // The shortest fixed form of any double takes fewer than 380 characters, which leaves room for
  // the exponent. For 1.005 and 2 decimals the text becomes "1.005e2", which reads as 100.5,
  // rounds to 101 and gives 1.01.
  char* end = std::to_chars(text, text + 380, value, std::chars_format::fixed).ptr;
  *end++ = 'e';
  end = std::to_chars(end, text + sizeof text, decimals).ptr;
  double moved;
  // A huge number can overflow when the point is moved; it is returned unchanged.
  if (std::from_chars(text, end, moved).ec != std::errc()) return value;
  return std::round(moved) / std::pow(10.0, decimals);
}

std::vector<std::string_view> MaskToNames(engine::LayerMask mask) {
  std::vector<std::string_view> names;
  for (int layer = 0; layer < 32; ++layer)
    if (auto name = engine::Layer::NameOf(layer);
        mask & engine::Layer::Mask(layer) && !name.empty())
      names.push_back(name);
  return names;
}

std::string MaskToString(engine::LayerMask mask, std::string_view delimiter) {
  std::string text;
  for (auto name : MaskToNames(mask)) {
    if (!text.empty()) text += delimiter;
    text += name;
  }
  return text;
}

namespace {
constexpr std::string_view Base64Letters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

constexpr auto Base64Values = [] {
  std::array<std::int8_t, 256> values;
  values.fill(-1);
  for (int i = 0; i < 64; ++i) values[static_cast<unsigned char>(Base64Letters[i])] = i;
  return values;
}();
}  // namespace

// UTF-16 units go in turn to two running hashes, which are joined at the end. The arithmetic is
// unsigned so that it wraps around; the result may be negative.
std::int32_t StableHash(std::string_view text) {
  std::uint32_t hash[2] = {5381, 5381};
  int i = 0;
  for (char16_t unit : engine::Utf::To16(text)) {
    auto& half = hash[i++ % 2];
    half = half * 33 ^ unit;
  }
  return static_cast<std::int32_t>(hash[0] + hash[1] * 1566083941u);
}

std::string ToBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4, '=');
  char* out = text.data();
  for (std::size_t i = 0; i < bytes.size(); i += 3, out += 4) {
    std::size_t count = std::min<std::size_t>(bytes.size() - i, 3);
    std::uint32_t bits = 0;
    for (std::size_t k = 0; k < 3; ++k)
      bits = bits << 8 | (k < count ? static_cast<unsigned char>(bytes[i + k]) : 0);
    // One more letter than there are bytes is written, and the "=" that filled the text stay as
    // padding. The single byte "A" (65) gives the values 16 and 16, so "QQ==".
    for (std::size_t k = 0; k <= count; ++k) out[k] = Base64Letters[bits >> (18 - 6 * k) & 63];
  }
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  std::uint32_t bits = 0;
  int letters = 0, padding = 0;
  for (unsigned char c : text) {
    if (std::isspace(c)) continue;
    int value = Base64Values[c];
    if (c == '=')
      ++padding;
    else if (value < 0 || padding)
      return std::nullopt;
    // A "=" has the value -1 and adds six set bits as a filler, so a group is always complete. The
    // bytes that come from it are removed at the end: "QQ==" decodes to three bytes, of which two
    // are dropped.
    bits = bits << 6 | (value & 63);
    if (++letters % 4) continue;
    for (int shift : {16, 8, 0}) bytes += static_cast<char>(bits >> shift);
  }
  // Padding counts as letters here, so the total must be a multiple of four. An empty text passes
  // and gives an empty result.
  if (letters % 4 || padding > 2) return std::nullopt;
  while (padding-- > 0) bytes.pop_back();
  return bytes;
}
