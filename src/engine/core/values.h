// Serialisation: reads the values of fields from the text of templates, prints and copies them.
//
// Plain types, enumerations, references, resources and lists of them are supported here; described
// records are read from an element with the field's name. For another type, specialise `Value`.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/describe.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"

namespace engine {

class Object;
class Component;

/// The context of reading a file. It adds file and line to error messages, and resolves references
/// once the whole tree exists.
class ReadContext {
 public:
  ReadContext(std::string file, std::string_view source)
      : file_(std::move(file)), source_(source) {}

  /// Parses the text and returns its root element. Logs an error and returns an empty node if the
  /// XML is malformed.
  pugi::xml_node Parse(pugi::xml_document& document);
  /// Sets the element whose line the next errors will name.
  void At(const pugi::xml_node& node) { offset_ = node.offset_debug(); }
  /// Logs an error in the file being read as "file:line: message", and adds 1 to Problems().
  void Problem(const std::string& message);
  int Problems() const { return problems_; }

  /// The object whose component is being read.
  Object* owner = nullptr;
  /// Queues `link` for LinkAll, which runs when the tree is complete. Problems that it reports name
  /// the line that is being read now.
  void Later(std::function<void()> link);
  void LinkAll();

 private:
  std::string file_;
  std::string_view source_;
  std::ptrdiff_t offset_ = 0;
  int problems_ = 0;
  std::vector<std::pair<std::ptrdiff_t, std::function<void()>>> later_;
};

/// Maps each copied object and component to its copy.
class CopyMap {
 public:
  void Add(const Referable& original, Referable& copy) {
    auto id = original.InstanceId();
    if (id >= copies_.size()) copies_.resize(id + 1);
    copies_[id] = &copy;
    used_.push_back(id);
  }
  /// Returns the copy of `original`, or null if it was not copied.
  Referable* Find(const Referable& original) const {
    auto id = original.InstanceId();
    return id < copies_.size() ? copies_[id] : nullptr;
  }
  void Clear() {
    for (auto id : used_) copies_[id] = nullptr;
    used_.clear();
  }

 private:
  std::vector<Referable*> copies_;   // indexed by the originals' instance ids
  std::vector<std::uint32_t> used_;  // the indices of `copies_` that are set
};

/// Finds the object at a path: below `from`, or else in its tree, or else from another root of its
/// scene. "." is `from` itself. Returns null if there is none.
Object* FindByPath(Object& from, std::string_view path);

bool ReadNumber(std::string_view text, double& out);
/// Parses exactly `count` numbers, such as "1 2.5 3"; false if the text is anything else.
bool ReadNumbers(std::string_view text, float* out, int count);
std::string PrintNumber(double number);
/// Splits the text at commas, and trims the parts.
std::vector<std::string_view> SplitList(std::string_view text);
/// Parses "#FFAA00", "#FFAA0080", "1 0.5 0" or "1 0.5 0 1"; false if the text is no colour.
bool ReadColor(std::string_view text, Color& out);
/// Parses layer names, such as "Mobs, Default", into a mask; false if one is unknown.
bool ReadLayers(std::string_view text, std::uint32_t& out);

template <class T>
struct Value;
template <class T>
concept ReadableText = requires(T& value, ReadContext& from) {
  Value<T>::Read("", value, from);
};

template <>
struct Value<std::string> {
  static bool Read(std::string_view text, std::string& out, ReadContext&) {
    out = text;
    return true;
  }
  static std::string Print(const std::string& value) { return value; }
  static bool Empty(const std::string& value) { return value.empty(); }
};
template <>
struct Value<bool> {
  static bool Read(std::string_view text, bool& out, ReadContext&) {
    out = text == "true";
    return out || text == "false";
  }
  static std::string Print(bool value) { return value ? "true" : "false"; }
};
template <class T>
requires std::is_arithmetic_v<T>
struct Value<T> {
  static bool Read(std::string_view text, T& out, ReadContext&) {
    double number;
    if (!ReadNumber(text, number)) {
      if constexpr (std::is_same_v<T, std::uint32_t>) return ReadLayers(text, out);
      return false;
    }
    if constexpr (std::is_integral_v<T>) {
      if (number != std::trunc(number) || number < double(std::numeric_limits<T>::min()) ||
          number > double(std::numeric_limits<T>::max()))
        return false;
    }
    out = static_cast<T>(number);
    return true;
  }
  static std::string Print(T value) { return PrintNumber(static_cast<double>(value)); }
};
template <class T>
struct VectorValue {
  static bool Read(std::string_view text, T& out, ReadContext&) {
    return ReadNumbers(text, &out[0], T::length());
  }
  static std::string Print(const T& value) {
    std::string out;
    for (int i = 0; i < T::length(); ++i) out += (i ? " " : "") + PrintNumber(value[i]);
    return out;
  }
};
template <>
struct Value<vec2> : VectorValue<vec2> {};
template <>
struct Value<vec3> : VectorValue<vec3> {};
template <>
struct Value<vec4> : VectorValue<vec4> {};
template <>
struct Value<quat> {  // a rotation is written as three Euler angles in degrees
  static bool Read(std::string_view text, quat& out, ReadContext& from) {
    vec3 angles;
    if (!Value<vec3>::Read(text, angles, from)) return false;
    out = FromEuler(angles);
    return true;
  }
  static std::string Print(const quat& value) { return Value<vec3>::Print(ToEuler(value)); }
};
template <>
struct Value<Color> {
  static bool Read(std::string_view text, Color& out, ReadContext&) { return ReadColor(text, out); }
  static std::string Print(const Color& c) { return Value<vec4>::Print(c); }
};
template <DescribedEnum E>
struct Value<E> {
  static bool Read(std::string_view text, E& out, ReadContext&) {
    for (const auto& e : NamedValues(E{}))
      if (e.name == text) {
        out = e.value;
        return true;
      }
    return false;
  }
  static std::string Print(E value) { return std::string(NameOf(value)); }
};

/// A reference is written as the path of its target within the template.
template <class T>
struct Value<Ref<T>> {
  static bool Read(std::string_view text, Ref<T>& out, ReadContext& from) {
    from.Later([&out, &from, owner = from.owner, path = std::string(text)] {
      Object* target = FindByPath(*owner, path);
      if (!target)
        from.Problem("no object at the path \"" + path + "\"");
      else if (!(out = OnObject(*target)))
        from.Problem("\"" + path + "\" has no component of the kind that is asked for");
    });
    return true;
  }
  static T* OnObject(Object& object);
  static std::string Print(const Ref<T>& value) { return value ? "(set)" : ""; }
  static bool Empty(const Ref<T>& value) { return !value; }
};

/// A class derived from Resource. A field that points to one is written as its path, without
/// extension.
template <class T>
concept ResourceClass = requires {
  typename T::ResourceTag;
};
template <ResourceClass T>
struct Value<std::shared_ptr<T>> {
  static bool Read(std::string_view text, std::shared_ptr<T>& out, ReadContext& from);
  static std::string Print(const std::shared_ptr<T>& value) { return value ? value->path : ""; }
  static bool Empty(const std::shared_ptr<T>& value) { return !value; }
};

template <ReadableText T>
struct Value<std::optional<T>> {
  static bool Read(std::string_view text, std::optional<T>& out, ReadContext& from) {
    return Value<T>::Read(text, out.emplace(), from);
  }
  static std::string Print(const std::optional<T>& value) {
    return value ? Value<T>::Print(*value) : "";
  }
  static bool Empty(const std::optional<T>& value) { return !value; }
};

/// A list is written as "a, b, c". Lists of records are repeated elements instead.
template <ReadableText T>
struct Value<std::vector<T>> {
  static bool Read(std::string_view text, std::vector<T>& out, ReadContext& from) {
    auto parts = SplitList(text);
    out.assign(parts.size(), T{});
    bool good = true;
    for (std::size_t i = 0; i < parts.size(); ++i) {
      if constexpr (std::is_same_v<T, bool>) {
        bool value = false;
        good &= Value<bool>::Read(parts[i], value, from);
        out[i] = value;
      } else {
        good &= Value<T>::Read(parts[i], out[i], from);
      }
    }
    return good;
  }
  static std::string Print(const std::vector<T>& values) {
    std::string out;
    for (const auto& value : values) out += (out.empty() ? "" : ", ") + Value<T>::Print(value);
    return out;
  }
  static bool Empty(const std::vector<T>& value) { return value.empty(); }
};

/// Reads attributes and elements into a described record.
template <Described T>
void ReadRecord(const pugi::xml_node& node, T& out, ReadContext& from);
template <class T>
struct IsRecordList : std::false_type {};
template <class T>
requires(Described<T> && !ReadableText<T>) struct IsRecordList<std::vector<T>> : std::true_type {
};
template <class T>
concept ElementValue = (Described<T> && !ReadableText<T>) || IsRecordList<T>::value;

template <ElementValue T>
void ReadElement(const pugi::xml_node& node, T& out, ReadContext& from) {
  if constexpr (IsRecordList<T>::value) {
    if (!node.previous_sibling(node.name())) {
      out.clear();  // the first element replaces the list's former contents
      auto all = node.parent().children(node.name());
      // No reallocation: pending links point into the list.
      out.reserve(std::distance(all.begin(), all.end()));
    }
    ReadRecord(node, out.emplace_back(), from);
  } else {
    ReadRecord(node, out, from);
  }
}

template <class T>
void ReadAttribute(std::string_view name, std::string_view text, T& out, ReadContext& from) {
  if constexpr (ReadableText<T>) {
    if (!Value<T>::Read(text, out, from))
      from.Problem(std::string(name) + "=\"" + std::string(text) + "\" can't be read");
  } else {
    from.Problem(std::string(name) + " is not written as an attribute");
  }
}

/// Reads a record's attributes; the elements inside are the caller's.
template <Described T>
void ReadAttributes(const pugi::xml_node& node, T& out, ReadContext& from) {
  from.At(node);
  for (const auto& attribute : node.attributes()) {
    bool known = false;
    ForEachField<T>([&](std::string_view name, auto member) {
      if (name != attribute.name()) return;
      known = true;
      ReadAttribute(name, attribute.value(), out.*member, from);
    });
    if (!known) from.Problem(std::string("unknown field \"") + attribute.name() + "\"");
  }
  ForEachField<T>([&](std::string_view name, auto member) {
    if constexpr (requires {
                    Value<std::remove_cvref_t<decltype(out.*member)>>::Empty(out.*member);
                  }) {
      if (IsRequired<T>(name) && !node.attribute(name.data()) && !node.child(name.data()))
        from.Problem("required field \"" + std::string(name) + "\" is empty");
    }
  });
}

template <Described T>
void ReadRecord(const pugi::xml_node& node, T& out, ReadContext& from) {
  ReadAttributes(node, out, from);
  for (const auto& element : node.children()) {
    if (element.type() != pugi::node_element) continue;
    bool known = false;
    ForEachField<T>([&](std::string_view name, auto member) {
      if constexpr (ElementValue<std::remove_cvref_t<decltype(out.*member)>>) {
        if (name != element.name()) return;
        known = true;
        ReadElement(element, out.*member, from);
      }
    });
    from.At(element);
    if (!known) from.Problem(std::string("unknown element \"") + element.name() + "\"");
  }
}

/// Redirects the references inside a copied value to the copies of their targets.
template <class T>
void Relink(T& value, const CopyMap& copies) {
  if constexpr (Described<T>) {
    ForEachField<T>([&](std::string_view, auto member) { Relink(value.*member, copies); });
  }
}
template <class T>
void Relink(Ref<T>& value, const CopyMap& copies) {
  T* target = value.Get();
  if (!target) return;
  const Referable* original;
  if constexpr (std::is_convertible_v<T*, const Referable*>)
    original = target;
  else
    original = dynamic_cast<const Referable*>(target);
  if (Referable* copy = copies.Find(*original)) value = dynamic_cast<T*>(copy);
}
template <class T>
void Relink(std::vector<T>& values, const CopyMap& copies) {
  if constexpr (!std::is_arithmetic_v<T>)
    for (auto& value : values) Relink(value, copies);
}

}  // namespace engine
