// Small operations on lists and dictionaries that the C++ library lacks.
#pragma once

#include <cstdint>
#include <functional>
#include <iterator>
#include <ranges>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/core/math.h"
#include "engine/core/values.h"

/// Returns the last item, or the default value if the list is empty.
template <std::ranges::random_access_range List>
std::ranges::range_value_t<List> GetLastItem(const List& list) {
  if (std::ranges::empty(list)) return {};
  return *std::ranges::prev(std::ranges::end(list));
}

/// Picks an item at random; returns the default value if the list is empty.
template <std::ranges::random_access_range List>
std::ranges::range_value_t<List> GetRandomItem(const List& list) {
  if (std::ranges::empty(list)) return {};
  return list[engine::Random::Range(0, static_cast<int>(std::ranges::size(list)))];
}

/// Removes a random item and returns it. The list must not be empty.
template <class T>
T GetAndRemoveRandomItem(std::vector<T>& list) {
  auto place = list.begin() + engine::Random::Range(0, static_cast<int>(list.size()));
  T item = std::move(*place);
  list.erase(place);
  return item;
}

/// Removes and returns the oldest item of a queue. Returns the default value if it is empty.
template <class Queue>
typename Queue::value_type DequeueOrNull(Queue& q) {
  if (q.empty()) return {};
  auto item = std::move(q.front());
  q.pop_front();
  return item;
}

/// Keeps only the first item of each key, in the original order.
template <class T, class KeyOf>
std::vector<T> RemoveDuplicates(const std::vector<T>& list, KeyOf keyOf) {
  std::unordered_set<std::remove_cvref_t<decltype(keyOf(list[0]))>> seen;
  std::vector<T> firsts;
  for (const auto& item : list)
    if (seen.insert(keyOf(item)).second) firsts.push_back(item);
  return firsts;
}

/// Adds `value` to the key's counter, which starts at 0 and wraps around on overflow.
template <class Dictionary, class Key>
void AddToValueOrCreate(Dictionary& dict, const Key& key, std::int32_t value) {
  std::int32_t& number = dict[key];
  number = static_cast<std::int32_t>(static_cast<std::uint32_t>(number) +
                                     static_cast<std::uint32_t>(value));
}

/// All entries in one line for the log: "wood 3stone 12".
template <class Dictionary>
std::string ToStringArray(const Dictionary& dict) {
  std::string text;
  for (const auto& [key, value] : dict)
    text += engine::Value<std::remove_cvref_t<decltype(key)>>::Print(key) + " " +
            engine::Value<std::remove_cvref_t<decltype(value)>>::Print(value);
  return text;
}

/// Zips two lists: a lazy range of func(in1[i], in2[i]), as long as the shorter list. The lists
/// must outlive the range.
template <std::ranges::random_access_range A, std::ranges::random_access_range B, class Function>
auto Combine(const A& in1, const B& in2, Function func) {
  return std::views::iota(std::size_t(0), std::min(std::size(in1), std::size(in2))) |
         std::views::transform([&in1, &in2, func](std::size_t i) { return func(in1[i], in2[i]); });
}

/// A lazy range of the items of `source`. Reading an item first runs `action` on it, and runs it
/// again for as long as `compareFunc()` is true.
template <std::ranges::viewable_range Source, class Action, class Condition>
auto DoWhile(Source&& source, Action action, Condition compareFunc) {
  return std::forward<Source>(source) | std::views::transform([=](auto&& item) {
           do action(item);
           while (compareFunc());
           return item;
         });
}

/// A range that calls a function for each item, until it returns nothing:
///
///   for (const Wave& wave : Generate([&] { return level.NextWave(); })) ...
///
/// "Nothing" is an empty optional or a null pointer.
template <class Generator>
class Generate {
 public:
  explicit Generate(Generator generator) : generator_(std::move(generator)) {}

  struct Iterator {
    Generate* sequence;
    auto& operator*() const { return *sequence->item_; }
    Iterator& operator++() {
      sequence->item_ = std::invoke(sequence->generator_);
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return !sequence->item_; }
  };
  Iterator begin() { return ++Iterator{this}; }
  std::default_sentinel_t end() const { return {}; }

 private:
  Generator generator_;
  std::invoke_result_t<Generator&> item_{};
};
