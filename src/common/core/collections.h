// Small operations on lists and dictionaries that the C++ library lacks.
#pragma once

#include <cstdint>
#include <ranges>
#include <unordered_set>
#include <vector>

#include "engine/core/math.h"

/// The last item; the default value if there is none.
template <std::ranges::random_access_range List>
std::ranges::range_value_t<List> GetLastItem(const List& list) {
  if (std::ranges::empty(list)) return {};
  return *std::ranges::prev(std::ranges::end(list));
}

/// Any item, all as likely; the default value if there is none.
template <std::ranges::random_access_range List>
std::ranges::range_value_t<List> GetRandomItem(const List& list) {
  if (std::ranges::empty(list)) return {};
  return list[engine::Random::Range(0, static_cast<int>(std::ranges::size(list)))];
}

/// The list must not be empty.
template <class T>
T GetAndRemoveRandomItem(std::vector<T>& list) {
  auto place = list.begin() + engine::Random::Range(0, static_cast<int>(list.size()));
  T item = std::move(*place);
  list.erase(place);
  return item;
}

/// The first item of each key, in their order.
template <class T, class KeyOf>
std::vector<T> RemoveDuplicates(const std::vector<T>& list, KeyOf keyOf) {
  std::unordered_set<std::remove_cvref_t<decltype(keyOf(list[0]))>> seen;
  std::vector<T> firsts;
  for (const auto& item : list)
    if (seen.insert(keyOf(item)).second) firsts.push_back(item);
  return firsts;
}

/// Counts in a dictionary: adds to the key's number, which begins at 0. Wraps around at the ends.
template <class Dictionary, class Key>
void AddToValueOrCreate(Dictionary& dict, const Key& key, std::int32_t value) {
  std::int32_t& number = dict[key];
  number = static_cast<std::int32_t>(static_cast<std::uint32_t>(number) +
                                     static_cast<std::uint32_t>(value));
}
