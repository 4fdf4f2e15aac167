// A set, a dictionary and a pair that can be fields of stored records.
#pragma once

#include <set>
#include <vector>

#include "common/core/ordered_map.h"
#include "engine/core/describe.h"

/// A set that is stored as an object with the one list `setItems`.
template <class T>
class SerializableSet {
 public:
  mutable std::vector<T> setItems;  // filled only during serialisation
  DESCRIBE(SerializableSet, void, setItems)

  std::set<T>& GetSet() { return hashSet_; }
  const std::set<T>& GetSet() const { return hashSet_; }

  void OnBeforeSerialize() const { setItems.assign(hashSet_.begin(), hashSet_.end()); }
  void OnAfterDeserialize() {
    hashSet_.insert(setItems.begin(), setItems.end());
    setItems.clear();
  }

 private:
  std::set<T> hashSet_;
};

/// A dictionary that is stored as an object with two parallel lists, `keysItems` and `valueItems`.
template <class K, class V>
class SerializableDictionary {
 public:
  mutable std::vector<K> keysItems;
  mutable std::vector<V> valueItems;
  DESCRIBE(SerializableDictionary, void, keysItems, valueItems)

  Common::Utils::OrderedMap<K, V>& GetDict() { return dictionary_; }
  const Common::Utils::OrderedMap<K, V>& GetDict() const { return dictionary_; }

  void OnBeforeSerialize() const {
    keysItems.clear();
    valueItems.clear();
    for (const auto& [key, value] : dictionary_) {
      keysItems.push_back(key);
      valueItems.push_back(value);
    }
  }
  void OnAfterDeserialize() {
    dictionary_.clear();
    for (std::size_t i = 0; i < keysItems.size(); ++i)
      dictionary_.insert_or_assign(keysItems[i], valueItems.at(i));
  }

 private:
  Common::Utils::OrderedMap<K, V> dictionary_;
};

namespace Common::Utils {
template <class A, class B>
struct Pair {
  A First{};
  B Second{};
  bool operator==(const Pair&) const = default;
  DESCRIBE(Pair, void, First, Second)
};
}  // namespace Common::Utils
