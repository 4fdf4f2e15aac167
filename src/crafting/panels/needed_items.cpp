/*
 * Shows a recipe's ingredients in a pool of reused elements, resources first and craftable items
 * after them. Each ingredient takes the next element from the front, and whatever remains at the
 * end is hidden.
 */
#include "crafting/panels/needed_items.h"

#include "crafting/crafting_manager.h"
#include "player/inventory/player_data.h"
#include "ports/quests.h"
#include "screens/widgets/color_manager.h"

using Color = ColorManager::ColorCategory;
using Common::Managers::Manager;

/// Returns a text such as "2/5", with the owned number in green if it is enough, else in red.
static std::string OwnedOfNeeded(int owned, int needed) {
  const engine::Color color = Manager::Get<ColorManager>().GetColorForCategory(
      owned >= needed ? Color::FONT_COLOR_GREEN : Color::FONT_COLOR_RED);
  // Turns a channel from 0 to 1 into 0 to 255: 0.5 becomes 128, written as 80. Larger values would
  // need more than the two hex digits.
  auto toByte = [](float value) { return int(std::lround(value * 255)); };
  char text[64];
  std::snprintf(text, sizeof text, "<color=#%02X%02X%02X>%d</color>/%d", toByte(color.r),
                toByte(color.g), toByte(color.b), std::max(owned, 0), needed);
  return text;
}

void NeededItems::Show(const Craftable& recipe, const CountedItem& element,
                       engine::Object& parent) {
  auto& items = PlayerData::get().playerItems;
  auto& crafting = Manager::Get<CraftingManager>();
  std::size_t shown = 0;
  auto show = [&](const std::shared_ptr<engine::Sprite>& picture, int owned, int needed,
                  bool hasQuest) {
    // The pool grows only when it is too short: after a recipe with three ingredients, one with
    // five adds two elements.
    if (shown == elements_.size())
      elements_.push_back(*engine::Instantiate(element.Owner(), &parent).Get<CountedItem>());
    CountedItem& next = *elements_[shown++];
    next.Owner().SetActive(true);
    next.Show(picture, OwnedOfNeeded(owned, needed), hasQuest);
  };
  for (const auto& [id, count] : recipe.requiredResourcesToCraft)
    show(crafting.GetResourceImage(id), items.GetResourcesCount(id), count,
         Quests::get().IsThisResourceNotified(id));
  for (const auto& [id, count] : recipe.requiredCraftableToCraft)
    show(crafting.GetCraftableGraphic(id), items.GetCraftableCount(id), count, false);
  // After a recipe with five ingredients, one with three hides elements 3 and 4.
  for (std::size_t i = shown; i < elements_.size(); ++i) elements_[i]->Owner().SetActive(false);
}
