/*
 * Turns parsed JSON into C++ values, with the conversion chosen from the target type at compile
 * time. Read calls itself for what an optional, pointer, list or dictionary holds. Records go to
 * ReadRecord, which looks up each JSON member in the table from FieldsOf and calls Read for that
 * field. An exception ends the whole conversion and can leave the target partly filled.
 */
#pragma once

#include <rapidjson/document.h>

#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

#include "common/core/json_fields.h"

namespace Common::Utils {

/// A parsed JSON value: null, boolean, number, text, list or map.
using JSONValue = rapidjson::Value;

/// Thrown when the JSON doesn't fit the type that it is read as.
struct DeserializationException : std::runtime_error {
  using std::runtime_error::runtime_error;
};
/// Thrown when the JSON lacks a field that is marked as required.
struct DeserializationConstraintException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Fills C++ values from parsed JSON.
namespace JSONReader {

[[noreturn]] void CannotConvert(const JSONValue& from, const std::type_info& to, bool withText);
[[noreturn]] void OutOfRange(const JSONValue& from, const std::type_info& to);
[[noreturn]] void Missing(const std::type_info& record, std::string_view field);
std::string ReadText(const JSONValue& from);
int ReadInt(const JSONValue& from);
float ReadFloat(const JSONValue& from);

// The view points into the JSON value, so it is valid only as long as that is.
inline std::string_view View(const JSONValue& text) {
  return {text.GetString(), text.GetStringLength()};
}

template <class T>
void ReadRecord(const JSONValue& from, T& out);

// The order of the branches matters: bool and int are integral types too, and the first match
// wins.
template <class T>
void Read(const JSONValue& from, T& out) {
  if constexpr (std::is_same_v<T, std::string>) {
    if (from.IsString())
      out = View(from);
    else
      out = ReadText(from);
  } else if constexpr (std::is_same_v<T, bool>) {
    if (!from.IsBool()) CannotConvert(from, typeid(T), false);
    out = from.GetBool();
  } else if constexpr (std::is_same_v<T, int>) {
    out = from.IsInt() ? from.GetInt() : ReadInt(from);
  } else if constexpr (std::is_integral_v<T>) {
    if (!from.IsInt64()) CannotConvert(from, typeid(T), false);
    // A std::uint8_t takes 200, but 300 and -1 throw.
    if (!std::in_range<T>(from.GetInt64())) OutOfRange(from, typeid(T));
    out = static_cast<T>(from.GetInt64());
  } else if constexpr (std::is_same_v<T, float>) {
    out = ReadFloat(from);
  } else if constexpr (std::is_floating_point_v<T>) {
    if (!from.IsNumber()) CannotConvert(from, typeid(T), false);
    out = from.GetDouble();
  } else if constexpr (std::is_enum_v<T>) {
    // Accepts both forms that JSONWriter gives an enumeration: {"value__" : 3} and 3. An object
    // without that member leaves `out` as it is.
    if (from.IsObject()) {
      if (auto member = from.FindMember("value__"); member != from.MemberEnd())
        Read(member->value, out);
    } else {
      std::underlying_type_t<T> number;
      Read(from, number);
      out = static_cast<T>(number);
    }
  } else if constexpr (NullableType<T>) {
    // A new object belongs to `out` before it is filled, so it isn't leaked if Read throws.
    if (from.IsNull())
      out.reset();
    else if constexpr (requires { out.emplace(); })
      Read(from, out.emplace());
    else
      Read(from, *(out = T(new typename T::element_type())));
  } else if constexpr (DictionaryType<T>) {
    out.clear();
    // An empty list also counts as an empty dictionary, and below an empty map as an empty list.
    if (from.IsNull() || (from.IsArray() && from.Empty())) return;
    if constexpr (std::is_same_v<typename T::key_type, std::string>) {
      if (!from.IsObject()) CannotConvert(from, typeid(T), true);
      for (const auto& member : from.GetObject()) {
        typename T::mapped_type value{};
        Read(member.value, value);
        // If a key comes twice, the last value wins.
        out.insert_or_assign(std::string(View(member.name)), std::move(value));
      }
    } else {
      CannotConvert(from, typeid(T), true);
    }
  } else if constexpr (requires { out.emplace_back(); }) {
    out.clear();
    if (from.IsNull() || (from.IsObject() && from.ObjectEmpty())) return;
    if (!from.IsArray()) CannotConvert(from, typeid(T), false);
    if constexpr (requires { out.reserve(1); }) out.reserve(from.Size());
    for (const auto& element : from.GetArray()) {
      // A separate value also works for std::vector<bool>, whose elements can't be bound to a
      // bool&.
      typename T::value_type value{};
      Read(element, value);
      out.push_back(std::move(value));
    }
  } else if constexpr (ListType<T>) {
    // Ranges without emplace_back, such as std::set, can be written but not read.
    CannotConvert(from, typeid(T), true);
  } else {
    ReadRecord(from, out);
  }
}

template <class T>
struct Field {
  std::string_view name;
  bool required;
  // The function hides the field's type, so that fields of different types fit in one table.
  void (*read)(const JSONValue& from, T& out);
};

// Builds the table once for each T, at the first call.
template <class T>
const std::vector<Field<T>>& FieldsOf() {
  static const auto fields = [] {
    std::vector<Field<T>> all;
    ForEachFieldIndex<T>([&]<class Declaring, std::size_t I>() {
      constexpr auto field = ::engine::MemberAt<I>(OwnFields<Declaring>::list);
      all.push_back({field.name, engine::IsRequired<T>(field.name),
                     [](const JSONValue& from, T& out) { Read(from, out.*field.pointer); }});
    });
    return all;
  }();
  return fields;
}

template <class T>
void ReadRecord(const JSONValue& from, T& out) {
  static_assert(RecordType<T>, "the type needs a DESCRIBE");
  // Null keeps the defaults, and skips both the check for required fields and OnAfterDeserialize.
  if (from.IsNull()) return;
  if (!from.IsObject()) CannotConvert(from, typeid(T), true);
  const auto& fields = FieldsOf<T>();
  std::size_t next = 0;  // the field to try first, as JSON members mostly come in field order
  for (const auto& member : from.GetObject()) {
    auto name = View(member.name);
    // Goes round the table, starting after the last match. For the fields a, b, c and the members
    // b, c, a it takes two tries, then one each. An unknown name takes a full round, which brings
    // `next` back to where it was.
    for (std::size_t tried = 0; tried < fields.size(); ++tried) {
      const auto& field = fields[next];
      next = next + 1 < fields.size() ? next + 1 : 0;
      if (field.name != name) continue;
      field.read(member.value, out);
      break;
    }
  }
  // A required field whose value is null counts as present.
  for (const auto& field : fields)
    if (field.required && !from.HasMember(JSONValue(field.name.data(), field.name.size())))
      Missing(typeid(T), field.name);
  if constexpr (requires { out.OnAfterDeserialize(); }) out.OnAfterDeserialize();
}

}  // namespace JSONReader
}  // namespace Common::Utils
