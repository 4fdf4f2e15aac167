// Conversions between texts and numbers. The decimal point is "." whatever the machine's language.
#pragma once

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <ctime>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/describe.h"
#include "engine/core/layers.h"

/// Returns the text without leading and trailing white space.
std::string_view Trimmed(std::string_view text);
/// True if the texts are equal, apart from the case of ASCII letters.
bool EqualIgnoringCase(std::string_view a, std::string_view b);
/// Splits `text` at each `separator`. Empty pieces are kept.
std::vector<std::string_view> Split(std::string_view text, char separator);
void Split(std::same_as<std::string> auto&&, char) = delete;  // the pieces would outlive the text

/// Parses the whole text as a number. Returns nothing if it isn't one, or is out of range.
template <class Number>
std::optional<Number> ToNumber(std::string_view text) {
  text = Trimmed(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  Number number;
  const char* end = text.data() + text.size();
  auto result = std::from_chars(text.data(), end, number);
  if (result.ec != std::errc() || result.ptr != end) return std::nullopt;
  if constexpr (std::is_floating_point_v<Number>)
    if (!std::isfinite(number)) return std::nullopt;
  return number;
}

inline int ToInt(std::string_view text, int defaultValue) {
  return ToNumber<int>(text).value_or(defaultValue);
}
inline std::int64_t ToLong(std::string_view text, std::int64_t defaultValue) {
  return ToNumber<std::int64_t>(text).value_or(defaultValue);
}
inline float ToFloat(std::string_view text, float defaultValue) {
  return ToNumber<float>(text).value_or(defaultValue);
}
inline double ToDouble(std::string_view text, double defaultValue) {
  return ToNumber<double>(text).value_or(defaultValue);
}
/// Parses "true" and "false" in any letter case; any other text gives `defaultValue`.
bool ToBool(std::string_view text, bool defaultValue);

/// Parses "2025-06-15" or "2025-06-15 14:30:00". Returns nothing for any other form.
std::optional<std::tm> ToDateTime(std::string_view text);
/// Parses a GUID, with or without dashes and braces, into its 32 lower-case hexadecimal digits.
/// Returns nothing if the text is no GUID.
std::optional<std::string> ToGuid(std::string_view text);

/// Parses a described enumeration from a name in any letter case, from a number, or from names
/// separated by commas, whose bits are combined. Returns the value 0 if that fails.
template <engine::DescribedEnum E>
E ToEnum(std::string_view text) {
  using Number = std::underlying_type_t<E>;
  if (auto number = ToNumber<Number>(text)) return static_cast<E>(*number);
  Number joined = 0;
  while (true) {
    auto name = Trimmed(text.substr(0, text.find(',')));
    const auto& all = NamedValues(E{});
    auto named = std::find_if(std::begin(all), std::end(all),
                              [&](const auto& one) { return EqualIgnoringCase(one.name, name); });
    if (named == std::end(all)) return E{};
    joined |= static_cast<Number>(named->value);
    if (text.find(',') == text.npos) return static_cast<E>(joined);
    text.remove_prefix(text.find(',') + 1);
  }
}

/// True for digits with an optional leading minus and at most one point, which isn't at the end.
bool IsNumeric(std::string_view input);
/// Whether `input` contains a digit.
bool HasNumeric(std::string_view input);

/// Rounds the number as it is written in decimals, halves away from zero: 1.005 becomes 1.01.
double Rounded(double value, int decimals);

/// An amount of money, rounded to two decimals when it is constructed.
struct Money {
  double Value = 0;
  Money() = default;
  Money(double value) : Value(Rounded(value, 2)) {}
  operator double() const { return Value; }
};

/// A hash that is the same on every machine. It must never change, since store keys contain it.
std::int32_t StableHash(std::string_view text);

/// The names of a mask's layers; those without a name are left out.
std::vector<std::string_view> MaskToNames(engine::LayerMask mask);
std::string MaskToString(engine::LayerMask mask, std::string_view delimiter = ", ");

std::string ToBase64(std::string_view bytes);
/// Decodes Base64, ignoring white space. Returns nothing if the text is no Base64.
std::optional<std::string> FromBase64(std::string_view text);
