/*
 * Turns each resource into a list element that shows its picture and count and carries its id.
 */
#include "quests/fill_with_resources_fragment.h"

#include "crafting/crafting.h"
#include "quests/quest_ui_element.h"

namespace States {

REGISTER_COMPONENT(FillWithResourcesFragment)

void FillWithResourcesFragment::Fill(const std::vector<Resource>& items) {
  FillScrollListFragment::Fill(items, [](engine::Object& object, const Resource& item) {
    auto* element = object.Get<QuestItemElement>();
    // An object without a QuestItemElement is left as the list made it.
    if (!element) return;
    element->FillWithInfo(std::to_string(item.id),
                          CraftingCatalogue::get().GetResourceImage(item.id));
    element->SetText(std::to_string(item.count));
    element->itemId = item.id;
  });
}

}  // namespace States
