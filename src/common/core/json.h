// Serialisation: converts records to JSON text, and back.
//
//   struct Prize {
//     int id = 0;
//     std::vector<std::string> names;
//     DESCRIBE(Prize, void, id, names)
//     REQUIRED(id)
//   };
//   std::string text = JSONHelper::ToJSON(prizes);                       // indented
//   auto prizes = JSONHelper::Deserialize<std::vector<Prize>>(text);     // none for ""
//
// Values are numbers, booleans, texts, enumerations, vectors and colours, described records, and
// lists and dictionaries of them; an optional or a pointer may be null. A record's fields are its
// described ones: its own first, then inherited ones. If a record has a function
// `OnBeforeSerialize` or `OnAfterDeserialize`, it is called.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/core/json_reader.h"
#include "common/core/json_writer.h"

namespace Common::Utils::JSONHelper {

/// Parses a JSON text. The document is null if the text is empty or no JSON.
rapidjson::Document Parse(std::string_view text);
/// Converts a value to text: a string as it is, a number in digits, a boolean as "True" or "False",
/// and null as "".
std::string TextOf(const JSONValue& value);

/// Writes JSON on many lines, indented with tabs from the given level on.
template <class T>
std::string ToJSON(const T& value, int indentation = 0, bool indentFirstLine = true);
/// Writes JSON on one line without blanks, with exact floats and enumerations as numbers.
template <class T>
std::string ToCompactJSON(const T& value);

/// Converts parsed JSON to a T. Missing fields keep their defaults, and unknown ones are ignored.
/// Throws if a value has the wrong type or a required field is missing. For null it returns
/// nothing, except that a string becomes "" and a number or bool throws.
template <class T>
std::optional<T> Deserialize(const JSONValue& value);
template <class T>
std::optional<T> Deserialize(std::string_view text) {
  return Deserialize<T>(Parse(text));
}

/// Writes a list as an object with the one field "Items".
template <class T>
std::string ToJson(const std::vector<T>& items, bool prettyPrint = false);
/// Reads a list from a JSON object with the field "Items", as ToJson writes it. Throws if the text
/// has another form.
template <class T>
std::vector<T> FromJson(std::string_view text);

template <class T>
std::string ToJSON(const T& value, int indentation, bool indentFirstLine) {
  JSONWriter writer(true, indentation);
  if (indentFirstLine) writer.text += std::string(indentation, '\t');
  writer.Write(value);
  return writer.text.Text();
}

template <class T>
std::string ToCompactJSON(const T& value) {
  JSONWriter writer(false);
  writer.Write(value);
  return writer.text.Text();
}

template <class T>
std::optional<T> Deserialize(const JSONValue& value) {
  std::optional<T> result;
  if (!value.IsNull() || std::is_arithmetic_v<T> || std::is_same_v<T, std::string>)
    JSONReader::Read(value, result.emplace());
  return result;
}

template <class T>
struct Wrapper {
  std::vector<T> Items;
  DESCRIBE(Wrapper, void, Items)
  REQUIRED(Items)
};

template <class T>
std::string ToJson(const std::vector<T>& items, bool prettyPrint) {
  Wrapper<T> wrapper{items};
  return prettyPrint ? ToJSON(wrapper) : ToCompactJSON(wrapper);
}

template <class T>
std::vector<T> FromJson(std::string_view text) {
  auto wrapper = Deserialize<Wrapper<T>>(text);
  if (!wrapper) throw DeserializationException("The text is no JSON");
  return std::move(wrapper->Items);
}

}  // namespace Common::Utils::JSONHelper
