#pragma once

#include "crafting/panels/counted_item.h"
#include "ports/craftable.h"

/// The ingredients of a recipe, each as an icon with the owned and the needed number.
class NeededItems {
 public:
  /// Shows the ingredients below `parent`, as copies of the inactive `element`.
  void Show(const Craftable& recipe, const CountedItem& element, engine::Object& parent);

 private:
  std::vector<engine::Ref<CountedItem>> elements_;  // reused between recipes
};
