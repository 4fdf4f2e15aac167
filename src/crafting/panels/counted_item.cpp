/*
 * Fills an icon slot, and bumps it when the same sprite comes back with another count.
 */
#include "crafting/panels/counted_item.h"

REGISTER_COMPONENT(CountedItem)

void CountedItem::Show(std::shared_ptr<engine::Sprite> sprite, const std::string& count,
                       bool hasQuest) {
  image->SetEnabled(sprite != nullptr);
  // Must be compared before the old values are overwritten below.
  const bool changed = image->sprite == sprite && text->text != count;
  image->sprite = std::move(sprite);
  text->text = count;
  questNotification->SetActive(hasQuest);
  if (auto* animator = Owner().Get<engine::Animator>(); animator && changed)
    animator->SetTrigger("Bump");
}
