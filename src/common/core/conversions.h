// Texts to numbers and back. The decimal point is "." whatever the machine's language.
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

/// Without the white space around it.
std::string_view Trimmed(std::string_view text);
bool EqualIgnoringCase(std::string_view a, std::string_view b);  // of Latin letters
/// The pieces between the separators, empty ones too.
std::vector<std::string_view> Split(std::string_view text, char separator);
void Split(std::same_as<std::string> auto&&, char) = delete;  // the pieces would outlive the text

/// The number that the whole text is; none if it isn't one, or does not fit.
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
/// "true" and "false" in any letter case.
bool ToBool(std::string_view text, bool defaultValue);

/// A day, or a moment: "2025-06-15", "2025-06-15 14:30:00". None for anything else.
std::optional<std::tm> ToDateTime(std::string_view text);
/// An identifier of 32 hexadecimal digits, with or without its dashes and braces, as the digits
/// alone in small letters. None for anything else.
std::optional<std::string> ToGuid(std::string_view text);

/// The value of a described enumeration by its name in any letter case, by its number, or by
/// several names between commas, whose bits are joined. The value 0 if there is none.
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

/// Digits with one point among them at most, not at the end, and a minus before them.
bool IsNumeric(std::string_view input);
/// Whether there is any digit.
bool HasNumeric(std::string_view input);

/// The number as it is read, rounded to that many decimals, halves away from zero: 1.005 to 1.01.
double Rounded(double value, int decimals);

/// An amount in whole hundredths.
struct Money {
  double Value = 0;
  Money() = default;
  Money(double value) : Value(Rounded(value, 2)) {}
  operator double() const { return Value; }
};

/// A number for a text, the same on every machine and for ever: stored records are filed under it.
std::int32_t StableHash(std::string_view text);

/// The names of a mask's layers; those without a name are left out.
std::vector<std::string_view> MaskToNames(engine::LayerMask mask);
std::string MaskToString(engine::LayerMask mask, std::string_view delimiter = ", ");

std::string ToBase64(std::string_view bytes);
/// None if the text is no Base64. White space in it is passed over.
std::optional<std::string> FromBase64(std::string_view text);
