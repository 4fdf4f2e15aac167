// The type traits that the JSON writer and reader share.
#pragma once

#include <concepts>
#include <ranges>

#include "engine/core/describe.h"
#include "engine/core/math.h"

namespace Common::Utils {

/// The fields that a class itself declares.
template <class T>
struct OwnFields {};
template <engine::Described T>
struct OwnFields<T> {
  static constexpr auto list = T::Fields();
};
#define FIELDS_OF(T, ...)                                                                       \
  template <>                                                                                   \
  struct OwnFields<T> {                                                                         \
    static constexpr auto list = ::engine::Members{ENGINE_APPLY(ENGINE_FIELD, T, __VA_ARGS__)}; \
  };
FIELDS_OF(engine::vec2, x, y)
FIELDS_OF(engine::vec3, x, y, z)
FIELDS_OF(engine::vec4, x, y, z, w)
FIELDS_OF(engine::quat, x, y, z, w)
FIELDS_OF(engine::Color, r, g, b, a)
#undef FIELDS_OF

template <class T>
concept RecordType = requires {
  OwnFields<T>::list;
};
template <class T>
concept DictionaryType = requires {
  typename T::mapped_type;
};
template <class T>
concept ListType = std::ranges::range<T> && !DictionaryType<T>;
/// Matches types that may hold no value: optionals and smart pointers.
template <class T>
concept NullableType = requires(T value) {
  *value;
  value.operator->();
  static_cast<bool>(value);
  value.reset();
};

/// Calls visit.operator()<Declaring, I>() for each field of a record, inherited ones last.
template <class Declaring, class Visit>
void ForEachFieldIndex(Visit&& visit) {
  [&]<std::size_t... I>(std::index_sequence<I...>) {
    (visit.template operator()<Declaring, I>(), ...);
  }
  (std::make_index_sequence<std::remove_cvref_t<decltype(OwnFields<Declaring>::list)>::Count>());
  if constexpr (engine::Described<Declaring>) {
    if constexpr (engine::Described<typename Declaring::DescribedBase>)
      ForEachFieldIndex<typename Declaring::DescribedBase>(visit);
  }
}

}  // namespace Common::Utils
