#pragma once

#include "framework/states/fragment.h"
#include "player/inventory/resource.h"

namespace States {

/// A panel that lists things the player gathers. Its elements have a QuestItemElement.
class FillWithResourcesFragment : public FillScrollListFragment {
 public:
  DESCRIBE(FillWithResourcesFragment, FillScrollListFragment)

  void Fill(const std::vector<Resource>& items);
};

}  // namespace States
