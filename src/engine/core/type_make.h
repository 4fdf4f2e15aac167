// Builds the run-time description of a component class from its DESCRIBE list.
#pragma once

#include <cstring>

#include "engine/core/type.h"

namespace engine {

namespace detail {

/// Returns the bit flag `hook` if a subclass of Component overrides the given callback, or else 0.
template <class Function>
constexpr unsigned Overridden(Function, unsigned hook) {
  // The type of &T::OnFrame names the class that declares the function, not T. It is therefore a
  // pointer to a member of Component until T, or a class between the two, declares its own.
  return std::is_same_v<Function, void (Component::*)()> ? 0 : hook;
}

template <class V>
concept IsReference = requires {
  typename V::Target;
};

/// False for values that can't hold references, so that copying need not look into them.
template <class V>
constexpr bool MayRefer() {
  // A container is judged by its elements, however deeply nested: a vector of references may
  // refer, while a std::string ends at char and may not.
  if constexpr (requires { typename V::value_type; }) return MayRefer<typename V::value_type>();
  return IsReference<V> || Described<V>;
}

/// How many numbers an animated value of the type has; 0 if it can't be animated.
template <class V>
constexpr int NumbersIn() {
  if constexpr (std::is_arithmetic_v<V>) return 1;
  if constexpr (std::is_same_v<V, Color>) return 4;
  if constexpr (std::is_same_v<V, vec2> || std::is_same_v<V, vec3> || std::is_same_v<V, vec4>)
    return V::length();
  return 0;
}

/// The functions of a `Field`, for field number I of those that the component class T itself lists.
template <class T, std::size_t I>
struct FieldAccess {
  static constexpr auto member = MemberAt<I>(T::Fields());
  using V = std::remove_cvref_t<decltype(std::declval<T&>().*member.pointer)>;

  // The cast is unchecked: the component must be a T or derived from it. Fields inherited by a
  // subclass still come through here with the base class as T, which is valid for the derived
  // object too.
  static V& In(Component& c) { return static_cast<T&>(c).*member.pointer; }
  static const V& In(const Component& c) { return static_cast<const T&>(c).*member.pointer; }

  static void Read(Component& c, std::string_view text, ReadContext& from) {
    ReadAttribute(member.name, text, In(c), from);
  }
  static void ReadNested(Component& c, const pugi::xml_node& node, ReadContext& from) {
    // Make names this function for every V, so it has to compile for values that have no element
    // form; for those the body is empty and Make stores null instead.
    if constexpr (ElementValue<V>) ReadElement(node, In(c), from);
  }
  static std::string Print(const Component& c) {
    if constexpr (ReadableText<V>) return Value<V>::Print(In(c));
    return {};
  }
  // The address points into the component and is valid only as long as that lives. It is in the
  // form that Copy takes as `value`, so a field can be carried from one component to another
  // without knowing V.
  static const void* At(const Component& c) { return &In(c); }
  static void Copy(Component& to, const void* value) {
    // A field whose type can't be assigned is left as it is in `to`.
    if constexpr (std::is_copy_assignable_v<V>) In(to) = *static_cast<const V*>(value);
  }
  static void Link(Component& c, const CopyMap& copies) { Relink(In(c), copies); }
  static bool Empty(const Component& c) {
    // A type whose Value has no Empty function never counts as empty.
    if constexpr (requires { Value<V>::Empty(In(c)); }) return Value<V>::Empty(In(c));
    return false;
  }
  static bool Bind(Component& c, Object& child) {
    if constexpr (IsReference<V>) {
      // A reference that is already set is kept. The field is tested again afterwards, so the
      // result is false if the object had nothing to offer for it.
      if (!In(c)) In(c) = Value<V>::OnObject(child);
      return static_cast<bool>(In(c));
    }
    return false;
  }
  static void GetNumbers(const Component& c, float* out) {
    // `out` needs room for as many floats as the field's `numbers`. Vectors and colours are copied
    // whole, which relies on their being nothing but consecutive floats; for a type without
    // numbers `out` stays untouched.
    if constexpr (std::is_arithmetic_v<V>)
      *out = static_cast<float>(In(c));
    else if constexpr (NumbersIn<V>() > 0)
      std::memcpy(out, &In(c), sizeof(V));
  }
  static void SetNumbers(Component& c, const float* from) {
    // Rounding to the nearest keeps an animated whole number from lagging behind: 2.9 gives 3,
    // where a bare cast would give 2. A bool goes the same way, so 0.4 is false and 0.6 is true.
    if constexpr (std::is_integral_v<V>)
      In(c) = static_cast<V>(std::nearbyint(*from));
    else if constexpr (std::is_arithmetic_v<V>)
      In(c) = *from;
    else if constexpr (NumbersIn<V>() > 0)
      std::memcpy(static_cast<void*>(&In(c)), from, sizeof(V));
  }
  static Field Make() {
    return {
        .name = member.name,
        .required = IsRequired<T>(member.name),
        .isReference = IsReference<V>,
        .readElement = ElementValue<V> ? &ReadNested : nullptr,
        .read = &Read,
        .print = &Print,
        .type = &typeid(V),
        .at = &At,
        .copy = &Copy,
        .relink = MayRefer<V>() ? &Link : nullptr,
        .empty = &Empty,
        .bind = &Bind,
        .numbers = NumbersIn<V>(),
        .getNumbers = &GetNumbers,
        .setNumbers = &SetNumbers,
    };
  }
};

// Expands the indices 0 to Count - 1 into one Field each, in the order of the DESCRIBE list. An
// empty list gives an empty vector.
template <class T>
std::vector<Field> OwnFields() {
  return []<std::size_t... I>(std::index_sequence<I...>) {
    return std::vector<Field>{FieldAccess<T, I>::Make()...};
  }
  (std::make_index_sequence<decltype(T::Fields())::Count>());
}

}  // namespace detail

// Fills in a Type from what the compiler knows of T. Own fields and operations go in before the
// inherited ones, which is what lets the first match in FindField and FindOperation be the most
// derived one.
template <class T>
Type Type::Make() {
  Type type;
  type.id = typeid(T);
  type.fullName = DottedName(typeid(T));
  // For "States.PauseState" the last dot is at 6, so the name starts at 7. Without a dot, rfind
  // returns npos, and adding 1 wraps to 0, which keeps the whole name.
  type.shortName = type.fullName.substr(type.fullName.rfind('.') + 1);
  type.fields = detail::OwnFields<T>();
  if constexpr (requires { T::Operations(); })
    type.operations.assign(T::Operations().begin(), T::Operations().end());
  if constexpr (!std::is_void_v<typename T::DescribedBase>) {
    using Base = typename T::DescribedBase;
    // Passing Make<Base> lets a base that was never registered, such as an abstract one, be built
    // here instead of throwing. The recursion ends at the class whose DescribedBase is void.
    type.base = &Of(typeid(Base), &Make<Base>);
    // Each inherited field is a copy, because `required` is asked anew for T: one subclass can
    // demand a field that another leaves optional. The access functions remain those of the base.
    for (Field field : type.base->fields) {
      field.required = IsRequired<T>(field.name);
      type.fields.push_back(field);
    }
    type.operations.insert(type.operations.end(), type.base->operations.begin(),
                           type.base->operations.end());
  }
  type.hooks = detail::Overridden(&T::OnFrame, Frame) |
               detail::Overridden(&T::OnLateFrame, LateFrame) |
               detail::Overridden(&T::OnPhysicsStep, PhysicsStep) |
               detail::Overridden(&T::OnGui, Gui) | detail::Overridden(&T::OnMoved, Moved);
  // make_unique would not compile for an abstract class, so `create` stays null there.
  if constexpr (!std::is_abstract_v<T>)
    type.create = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
  return type;
}

}  // namespace engine
