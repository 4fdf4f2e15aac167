// Reflection: a type lists its fields once, with DESCRIBE.
//
//   struct Prize {
//     int id = 0;
//     std::string text;
//     DESCRIBE(Prize, void, id, text)
//   };
//
// The list serves template files, stored records, copying and printing. A class that is
// described names its described base, or `void`. `REQUIRED(id)` after it names the fields
// that must not be left empty; `OPERATIONS(Type, Open, Close)` the member functions that can
// be called by name (no argument, or one text).
#pragma once

#include <algorithm>
#include <array>
#include <string_view>
#include <tuple>
#include <type_traits>

// The preprocessor's loop: APPLY(X, T, a, b, c) -> X(T, a) X(T, b) X(T, c), up to 342 names.
#define ENGINE_PARENS ()
#define ENGINE_EXPAND(...) \
  ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(__VA_ARGS__))))
#define ENGINE_EXPAND4(...) \
  ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) \
  ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) \
  ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__
#define ENGINE_APPLY(X, T, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_APPLY_ONE(X, T, __VA_ARGS__)))
#define ENGINE_APPLY_ONE(X, T, name, ...) \
  X(T, name) __VA_OPT__(ENGINE_APPLY_AGAIN ENGINE_PARENS(X, T, __VA_ARGS__))
#define ENGINE_APPLY_AGAIN() ENGINE_APPLY_ONE

#define ENGINE_FIELD(T, name) ::engine::Member<T, decltype(T::name)>{#name, &T::name},
#define ENGINE_OPERATION(T, name) ::engine::Operation{#name, &::engine::CallMember<&T::name>},
#define ENGINE_ENUMERATOR(T, name) ::engine::Enumerator<T>{#name, T::name},

#define DESCRIBE(T, Base, ...)                                            \
  using DescribedType = T;                                                \
  using DescribedBase = Base;                                             \
  static constexpr bool DescribedInHeader = ::engine::IsHeader(__FILE__); \
  static constexpr auto Fields() {                                        \
    return ::engine::Members{ENGINE_APPLY(ENGINE_FIELD, T, __VA_ARGS__)}; \
  }
#define REQUIRED(...) \
  static constexpr std::string_view RequiredFields() { return #__VA_ARGS__; }
#define OPERATIONS(T, ...)                                                        \
  static const auto& Operations() {                                               \
    static const std::array list{ENGINE_APPLY(ENGINE_OPERATION, T, __VA_ARGS__)}; \
    return list;                                                                  \
  }
/// Describes an enumeration. Write it in the same namespace: DESCRIBE_ENUM(Mode, Walking, Flying)
#define DESCRIBE_ENUM(T, ...)                                                                    \
  inline constexpr std::array EnumeratorsOf##T{ENGINE_APPLY(ENGINE_ENUMERATOR, T, __VA_ARGS__)}; \
  constexpr const auto& NamedValues(T) { return EnumeratorsOf##T; }
/// Describes an enumeration inside a class. Write it after the class.
#define DESCRIBE_ENUM_IN(Class, T, ...)                        \
  inline constexpr std::array EnumeratorsOf##Class##T{         \
      ENGINE_APPLY(ENGINE_ENUMERATOR, Class::T, __VA_ARGS__)}; \
  constexpr const auto& NamedValues(Class::T) { return EnumeratorsOf##Class##T; }

namespace engine {

/// True if the file is a header. It tells where a type was described, also in a unity build.
constexpr bool IsHeader(std::string_view file) { return file.ends_with(".h"); }

template <class Owner, class T>
struct Member {
  std::string_view name;
  T Owner::*pointer;
};

/// One element of a `Members` list, which is much cheaper to compile than a std::tuple.
template <std::size_t I, class M>
struct MemberSlot {
  M member;
};
template <class Indices, class... M>
struct MemberSlots;
template <std::size_t... I, class... M>
struct MemberSlots<std::index_sequence<I...>, M...> : MemberSlot<I, M>... {
  constexpr MemberSlots(M... members) : MemberSlot<I, M>{members}... {}
  template <class Visit>
  constexpr void ForEach(Visit&& visit) const {
    (visit(static_cast<const MemberSlot<I, M>&>(*this).member), ...);
  }
};
template <class... M>
struct Members : MemberSlots<std::index_sequence_for<M...>, M...> {
  static constexpr std::size_t Count = sizeof...(M);
  constexpr Members(M... members) : MemberSlots<std::index_sequence_for<M...>, M...>(members...) {}
};
template <class... M>
Members(M...) -> Members<M...>;
template <std::size_t I, class M>
constexpr M MemberAt(const MemberSlot<I, M>& slot) {
  return slot.member;
}

class Component;

/// A member function of a component that can be called by name.
struct Operation {
  std::string_view name;
  void (*call)(Component& owner, std::string_view argument);
};
template <auto Function>
void CallMember(Component& owner, std::string_view argument);

template <class E>
struct Enumerator {
  std::string_view name;
  E value;
};

template <class T>
concept Described = requires {
  typename T::DescribedBase;
};
template <class E>
concept DescribedEnum = std::is_enum_v<E> && requires(E e) {
  NamedValues(e);
};

/// Calls visit(name, member pointer) for each field: the type's own first, then inherited ones.
template <class T, class Visit>
void ForEachField(Visit&& visit) {
  using Own = typename T::DescribedType;
  Own::Fields().ForEach([&](const auto& member) { visit(member.name, member.pointer); });
  if constexpr (Described<typename Own::DescribedBase>)
    ForEachField<typename Own::DescribedBase>(visit);
}

/// True when REQUIRED of the type or of a base names the field.
template <class T>
constexpr bool IsRequired(std::string_view field) {
  if constexpr (requires { T::RequiredFields(); }) {
    std::string_view list = T::RequiredFields();
    for (std::size_t at = 0; at < list.size();) {
      std::size_t end = std::min(list.find(',', at), list.size());
      if (list.substr(at, end - at) == field) return true;
      at = end + 1;
      while (at < list.size() && list[at] == ' ') ++at;
    }
  }
  if constexpr (Described<T>) {
    if constexpr (Described<typename T::DescribedBase>)
      return IsRequired<typename T::DescribedBase>(field);
  }
  return false;
}

template <DescribedEnum E>
constexpr std::string_view NameOf(E value) {
  for (const auto& e : NamedValues(value))
    if (e.value == value) return e.name;
  return {};
}

namespace detail {
template <class Owner>
void Call(Component& owner, std::string_view, void (Owner::*function)()) {
  (static_cast<Owner&>(owner).*function)();
}
template <class Owner, class Text>
void Call(Component& owner, std::string_view argument, void (Owner::*function)(Text)) {
  (static_cast<Owner&>(owner).*function)(std::remove_cvref_t<Text>(argument));
}
}  // namespace detail
template <auto Function>
void CallMember(Component& owner, std::string_view argument) {
  detail::Call(owner, argument, Function);
}

}  // namespace engine
