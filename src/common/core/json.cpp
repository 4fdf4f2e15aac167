/*
 * Does the parts of JSON writing and reading that need no templates. The writer's functions append
 * escaped texts and formatted numbers to its buffer. For reading, Parse makes the document, and
 * the JSONReader functions convert the values that need more than a type check, or throw. ReadText
 * serves TextOf, ReadInt and the error messages alike.
 */
#include "common/core/json.h"

#include <cmath>

#include "engine/core/log.h"
#include "engine/core/type.h"

namespace Common::Utils {

namespace {
// Enough for the longest numbers written here, such as -2.2250738585072014e-308 with its 24
// characters.
constexpr int MaxNumberLength = 40;

/// Writes a number with at most `digits` significant digits, such as 0.0001, 1E-05 or 1.234568E+07.
/// Returns the end of the text.
template <class T>
char* General(char* start, T value, int digits) {
  char* end =
      std::to_chars(start, start + MaxNumberLength, value, std::chars_format::general, digits).ptr;
  std::replace(start, end, 'e', 'E');
  return end;
}

std::string_view Trimmed(std::string_view text) {
  constexpr auto blanks = " \t\r\n";
  auto from = text.find_first_not_of(blanks);
  return from == text.npos ? "" : text.substr(from, text.find_last_not_of(blanks) + 1 - from);
}

template <class T>
bool Parses(std::string_view text, T& out) {
  // The whole text must be the number: "12a" fails, since parsing stops before the "a".
  // std::from_chars accepts no leading plus, so it is removed first.
  text = Trimmed(text);
  if (text.starts_with('+')) text.remove_prefix(1);
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), out);
  return error == std::errc() && end == text.data() + text.size() && !text.empty();
}

const char* KindOf(const JSONValue& value) {
  // rapidjson has one type for all numbers, so whole ones are told apart first. The names follow
  // the order of its Type enumeration, in which false and true are separate.
  if (value.IsInt64()) return "whole number";
  constexpr const char* names[] = {"null", "boolean", "boolean", "map", "list", "text", "number"};
  return names[value.GetType()];
}
}  // namespace

// ---- Writing ------------------------------------------------------------------------------------

thread_local std::string TextBuffer::spare;

void JSONWriter::Text(std::string_view value) {
  text += '"';
  std::size_t plain = 0;
  for (std::size_t i = 0; i < value.size(); ++i) {
    // Unsigned, so that the bytes of UTF-8 characters beyond ASCII don't count as control
    // characters.
    auto c = static_cast<unsigned char>(value[i]);
    if (c >= ' ' && c != '"' && c != '\\') continue;
    text += value.substr(plain, i - plain);
    plain = i + 1;
    constexpr std::string_view special = "\"\\\b\f\n\r\t", letters = "\"\\bfnrt";
    text += '\\';
    if (auto at = special.find(value[i]); at != special.npos) {
      text += letters[at];
    } else {
      text += std::string_view(c < 16 ? "u000" : "u001");
      text += "0123456789abcdef"[c % 16];
    }
  }
  text += value.substr(plain);
  text += '"';
}

void JSONWriter::Number(float value) {
  // JSON has no form for infinity and NaN, so the overload for double logs them and writes 0.
  if (!std::isfinite(value)) return Number(static_cast<double>(value));
  char* start = text.Room(MaxNumberLength);
  // Indented text gets rounded numbers, and compact text the shortest digits that read back as the
  // same float.
  text.EndAt(indented_ ? General(start, value, 7)
                       : std::to_chars(start, start + MaxNumberLength, value).ptr);
}
void JSONWriter::Number(double value) {
  char* start = text.Room(MaxNumberLength);
  if (std::isfinite(value)) {
    text.EndAt(indented_ ? General(start, value, 15)
                         : std::to_chars(start, start + MaxNumberLength, value).ptr);
  } else {
    text += '0';
    engine::Log::Error("A record holds a number that can't be stored: ", value,
                       ". 0 is stored in its place");
  }
}

// ---- Reading ------------------------------------------------------------------------------------

rapidjson::Document JSONHelper::Parse(std::string_view text) {
  rapidjson::Document document;
  // The parser must not be recursive, since a damaged text may be nested too deeply for the stack.
  constexpr unsigned flags = rapidjson::kParseIterativeFlag | rapidjson::kParseFullPrecisionFlag;
  if (document.Parse<flags>(text.data(), text.size()).HasParseError()) document.SetNull();
  return document;
}

std::string JSONHelper::TextOf(const JSONValue& value) { return JSONReader::ReadText(value); }

void JSONReader::CannotConvert(const JSONValue& from, const std::type_info& to, bool withText) {
  throw DeserializationException(std::string("Cannot convert ") + KindOf(from) + " to " +
                                 engine::DottedName(to) + (withText ? " " + ReadText(from) : ""));
}
void JSONReader::OutOfRange(const JSONValue& from, const std::type_info& to) {
  throw std::overflow_error(ReadText(from) + " is too large or too small for " +
                            engine::DottedName(to));
}
void JSONReader::Missing(const std::type_info& record, std::string_view field) {
  throw DeserializationConstraintException("Class " + engine::DottedName(record) +
                                           " required field " + std::string(field) +
                                           " cannot be defined.");
}

std::string JSONReader::ReadText(const JSONValue& from) {
  if (from.IsString()) return std::string(View(from));
  if (from.IsBool()) return from.GetBool() ? "True" : "False";
  // Whole numbers come before IsNumber, because 15 digits would turn 1234567890123456789 into
  // 1.23456789012346E+18.
  if (from.IsInt64()) return std::to_string(from.GetInt64());
  char number[MaxNumberLength];
  if (from.IsNumber()) return {number, General(number, from.GetDouble(), 15)};
  return from.IsNull() ? "" : KindOf(from);
}

int JSONReader::ReadInt(const JSONValue& from) {
  int number;
  // Read has already taken the whole numbers that fit, so one that arrives here is out of range,
  // such as 3000000000.
  if (from.IsInt64()) OutOfRange(from, typeid(int));
  // The detour through text accepts "12" and also 2.0, which is written as "2", but neither 2.5
  // nor true.
  if (from.IsNull() || !Parses(ReadText(from), number)) CannotConvert(from, typeid(int), false);
  return number;
}

float JSONReader::ReadFloat(const JSONValue& from) {
  if (from.IsNumber()) return static_cast<float>(from.GetDouble());
  float number;
  if (!from.IsString()) CannotConvert(from, typeid(float), false);
  // A text that is no number throws std::invalid_argument, while other wrong values throw a
  // DeserializationException.
  if (!Parses(View(from), number))
    throw std::invalid_argument("\"" + std::string(View(from)) + "\" is no number");
  return number;
}

}  // namespace Common::Utils
