#pragma once

#include "framework/states/fragment.h"
#include "player/inventory/resource.h"

namespace engine {
class Sprite;
}

namespace States {

/// A panel that lists things the player gathers. Its elements have a QuestItemElement.
class FillWithResourcesFragment : public FillScrollListFragment {
 public:
  DESCRIBE(FillWithResourcesFragment, FillScrollListFragment)

  void Fill(const std::vector<Resource>& items);

  /// The picture of a resource; set by the part of the game that knows the recipes.
  static inline std::function<std::shared_ptr<engine::Sprite>(int id)> GetResourceImage;
};

}  // namespace States
