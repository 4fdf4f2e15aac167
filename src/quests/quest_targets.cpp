#include "quests/quest_targets.h"

#include "player/inventory/blocks_controller.h"

namespace {
/// Those that the player can take out of his bag at once.
std::vector<int> Blocks() {
  using Dunmarl::Category;
  std::vector<int> ids;
  const BlocksController blocks;
  for (Category category :
       {Category::basic, Category::organic, Category::custom, Category::furniture}) {
    const auto& shelf = blocks.GetVoxelsForCategory(category);
    for (int place = 0; place < std::ssize(shelf); ++place)
      if (blocks.AdsToUnlock(category, place) == 0) ids.push_back(shelf[place]->index);
  }
  return ids;
}
}  // namespace

std::vector<int> QuestTargets::InReach(ParameterType kind) {
  return kind == ParameterType::Block ? Blocks() : std::vector<int>();
}
