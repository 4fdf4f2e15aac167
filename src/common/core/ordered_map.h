// A dictionary that keeps its entries in the order of insertion.
#pragma once

#include <functional>
#include <initializer_list>
#include <list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_set>
#include <utility>

namespace Common::Utils {

/// Works like std::unordered_map, but iterates in the order of insertion; a replaced value keeps
/// its position. References stay valid until their entry is erased. String keys can be looked up by
/// view.
template <class Key, class Value>
class OrderedMap {
  using Entries = std::list<std::pair<const Key, Value>>;

 public:
  using key_type = Key;
  using mapped_type = Value;
  using value_type = typename Entries::value_type;
  using iterator = typename Entries::iterator;
  using const_iterator = typename Entries::const_iterator;
  /// The parameter type of lookups.
  using Asked = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, const Key&>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (const auto& [key, value] : entries) try_emplace(key, value);
  }
  OrderedMap(const OrderedMap& other) {
    for (const auto& [key, value] : other) try_emplace(key, value);
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  void swap(OrderedMap& other) noexcept {
    entries_.swap(other.entries_);
    places_.swap(other.places_);
  }

  iterator begin() { return entries_.begin(); }
  iterator end() { return entries_.end(); }
  const_iterator begin() const { return entries_.begin(); }
  const_iterator end() const { return entries_.end(); }
  std::size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  void clear() {
    places_.clear();
    entries_.clear();
  }

  iterator find(Asked key) {
    auto place = places_.find(key);
    return place == places_.end() ? entries_.end() : *place;
  }
  const_iterator find(Asked key) const { return const_cast<OrderedMap*>(this)->find(key); }
  bool contains(Asked key) const { return places_.find(key) != places_.end(); }
  Value& at(Asked key) {
    auto entry = find(key);
    if (entry == end()) throw std::out_of_range("The key is not in the map");
    return entry->second;
  }
  const Value& at(Asked key) const { return const_cast<OrderedMap*>(this)->at(key); }
  Value& operator[](Asked key) { return try_emplace(key).first->second; }

  /// Adds an entry at the end unless the key exists. Returns the entry, and whether it is new.
  template <class... Arguments>
  std::pair<iterator, bool> try_emplace(Asked key, Arguments&&... arguments) {
    if (auto entry = find(key); entry != end()) return {entry, false};
    entries_.emplace_back(std::piecewise_construct, std::forward_as_tuple(key),
                          std::forward_as_tuple(std::forward<Arguments>(arguments)...));
    auto entry = std::prev(entries_.end());
    places_.insert(entry);
    return {entry, true};
  }
  template <class V>
  std::pair<iterator, bool> insert_or_assign(Asked key, V&& value) {
    auto [entry, added] = try_emplace(key, std::forward<V>(value));
    if (!added) entry->second = std::forward<V>(value);
    return {entry, added};
  }

  iterator erase(const_iterator entry) {
    places_.erase(places_.find(entry->first));
    return entries_.erase(entry);
  }
  std::size_t erase(Asked key) {
    auto entry = find(key);
    if (entry == end()) return 0;
    erase(entry);
    return 1;
  }

  /// Two maps are equal if they have the same entries in the same order.
  bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

 private:
  static Asked KeyOf(Asked key) { return key; }
  static Asked KeyOf(const iterator& entry) { return entry->first; }
  struct Hash {
    using is_transparent = void;
    std::size_t operator()(const auto& one) const {
      return std::hash<std::remove_cvref_t<Asked>>()(KeyOf(one));
    }
  };
  struct Same {
    using is_transparent = void;
    bool operator()(const auto& a, const auto& b) const { return KeyOf(a) == KeyOf(b); }
  };

  Entries entries_;
  std::unordered_set<iterator, Hash, Same> places_;
};

}  // namespace Common::Utils
