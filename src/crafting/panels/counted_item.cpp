#include "crafting/panels/counted_item.h"

REGISTER_COMPONENT(CountedItem)

void CountedItem::Show(std::shared_ptr<engine::Sprite> sprite, const std::string& words,
                       bool asked) {
  image->SetEnabled(sprite != nullptr);
  const bool changed = image->sprite == sprite && text->text != words;
  image->sprite = std::move(sprite);
  text->text = words;
  questNotification->SetActive(asked);
  if (auto* animator = Owner().Get<engine::Animator>(); animator && changed)
    animator->SetTrigger("Bump");
}
