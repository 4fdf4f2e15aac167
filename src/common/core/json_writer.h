/*
 * Writes a value as JSON in one pass, with the form chosen from its type at compile time. Write
 * calls itself for what lists, dictionaries, pointers and records hold. Around the items, Open,
 * Next and Close track the nesting level and place commas and line breaks, so they have to be
 * called in this order. All output is appended to `text`, from which the caller takes the result.
 */
#pragma once

#include <charconv>
#include <cstring>
#include <string>
#include <string_view>
#include <variant>

#include "common/core/json_fields.h"

namespace Common::Utils {

/// A growing text buffer whose memory is reused by the next buffer.
class TextBuffer {
 public:
  // Takes over the spare memory, which the destructor gives back. A second buffer that lives at
  // the same time in the same thread finds the spare empty and allocates its own.
  TextBuffer() { memory_.swap(spare); }
  ~TextBuffer() { memory_.swap(spare); }
  TextBuffer(const TextBuffer&) = delete;

  /// Reserves room for up to `size` characters. After writing there, call `EndAt` with their end.
  char* Room(std::size_t size) {
    // With 90 characters used in a memory of 100, a request for 40 enlarges it to 260. This can
    // move the memory, so don't keep pointers from earlier calls.
    if (size_ + size > memory_.size()) memory_.resize((size_ + size) * 2);
    return memory_.data() + size_;
  }
  void EndAt(const char* end) { size_ = end - memory_.data(); }

  void operator+=(char c) {
    *Room(1) = c;
    ++size_;
  }
  void operator+=(std::string_view text) {
    std::memcpy(Room(text.size()), text.data(), text.size());
    size_ += text.size();
  }
  std::string Text() const { return memory_.substr(0, size_); }

 private:
  static thread_local std::string spare;
  // Its size is the capacity, and only the first `size_` characters are text.
  std::string memory_;
  std::size_t size_ = 0;
};

/// Appends values to a JSON text.
class JSONWriter {
 public:
  explicit JSONWriter(bool indented, int level = 0) : indented_(indented), level_(level) {}

  template <class T>
  void Write(const T& value);

  TextBuffer text;

 private:
  void Text(std::string_view value);
  void Number(float value);
  void Number(double value);
  /// Opens an object or array. Call Next before each of its items.
  void Open(char bracket) {
    text += bracket;
    ++level_;
    first_ = true;
  }
  void Next() { NewLine(!std::exchange(first_, false)); }
  void Close(char bracket) {
    --level_;
    NewLine(false);
    text += bracket;
    // The closed container was itself an item of the outer one. Without this line, the 1 in [[],1]
    // would get no comma.
    first_ = false;
  }
  void NewLine(bool comma) {
    // Leaves room for a comma, a line break and one tab for each level.
    char* end = text.Room(level_ + 2);
    if (comma) *end++ = ',';
    if (indented_) {
      *end++ = '\n';
      end = std::fill_n(end, level_, '\t');
    }
    text.EndAt(end);
  }
  void Separate() { text += indented_ ? std::string_view(" : ") : std::string_view(":"); }

  template <class T>
  void Record(const T& value);
  template <class T>
  void Key(const T& key);

  bool indented_;
  int level_;
  bool first_ = true;
};

template <class T>
void JSONWriter::Write(const T& value) {
  if constexpr (std::is_same_v<T, std::monostate> || std::is_null_pointer_v<T>) {
    text += std::string_view("null");
  } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
    // Has to come before the branch for lists, since a std::string is a range too.
    Text(value);
  } else if constexpr (std::is_same_v<T, bool>) {
    text += std::string_view(value ? "true" : "false");
  } else if constexpr (std::is_integral_v<T>) {
    // The longest 64-bit integers have 20 characters.
    char* start = text.Room(24);
    text.EndAt(std::to_chars(start, start + 24, value).ptr);
  } else if constexpr (std::is_floating_point_v<T>) {
    Number(value);
  } else if constexpr (std::is_enum_v<T>) {
    auto number = static_cast<std::underlying_type_t<T>>(value);
    // Compact text holds just 3 where indented text holds an object with the field "value__".
    if (!indented_) return Write(number);
    Open('{');
    Next();
    text += std::string_view("\"value__\" : ");
    Write(number);
    Close('}');
  } else if constexpr (NullableType<T>) {
    if (value)
      Write(*value);
    else
      text += std::string_view("null");
  } else if constexpr (requires { std::variant_size<T>::value; }) {
    std::visit([this](const auto& held) { Write(held); }, value);
  } else if constexpr (DictionaryType<T>) {
    Open('{');
    for (const auto& [key, entry] : value) {
      Next();
      Key(key);
      Separate();
      Write(entry);
    }
    Close('}');
  } else if constexpr (ListType<T>) {
    Open('[');
    for (const auto& element : value) {
      Next();
      // The cast turns the proxy elements of a std::vector<bool> into bool.
      Write(static_cast<const typename T::value_type&>(element));
    }
    Close(']');
  } else {
    Record(value);
  }
}

template <class T>
void JSONWriter::Record(const T& value) {
  static_assert(RecordType<T>, "the type needs a DESCRIBE");
  // The function has to be const, as `value` is. Otherwise it isn't found here and not called.
  if constexpr (requires { value.OnBeforeSerialize(); }) value.OnBeforeSerialize();
  Open('{');
  ForEachFieldIndex<T>([&]<class Declaring, std::size_t I>() {
    constexpr auto field = ::engine::MemberAt<I>(OwnFields<Declaring>::list);
    Next();
    text += '"';
    text += field.name;
    text += '"';
    Separate();
    Write(value.*field.pointer);
  });
  Close('}');
}

template <class T>
void JSONWriter::Key(const T& key) {
  // JSON keys have to be texts, so an enumeration gives its name, and a number is put in quotes,
  // such as "7".
  if constexpr (engine::DescribedEnum<T>) {
    Text(engine::NameOf(key));
  } else if constexpr (std::is_arithmetic_v<T>) {
    text += '"';
    Write(key);
    text += '"';
  } else {
    Text(key);
  }
}

}  // namespace Common::Utils
