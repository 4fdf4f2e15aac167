/*
 * Builds a recipe row cell by cell, so callers must add the pictures in reading order.
 */
#include "cooking/lessons/recipe_tutorial.h"

REGISTER_COMPONENT(RecipeTutorial)

void RecipeTutorial::AddCell(std::shared_ptr<engine::Sprite> sprite, const engine::Template& sign) {
  // The first cell gets no sign in front, so two items and a result read: picture, +, picture, =,
  // picture.
  if (parent->ChildCount()) engine::Instantiate(sign, parent);
  engine::Instantiate(*device, parent).GetInChildren<engine::Image>()->sprite = std::move(sprite);
}

void RecipeTutorial::AddItem(std::shared_ptr<engine::Sprite> sprite) {
  AddCell(std::move(sprite), *additionSign);
}
void RecipeTutorial::AddResult(std::shared_ptr<engine::Sprite> sprite) {
  AddCell(std::move(sprite), *resultSign);
}

void RecipeTutorial::SetOrder(std::shared_ptr<engine::Sprite> dish) {
  engine::Object& picture = *order->Owner().Parent();
  picture.SetActive(true);
  order->sprite = std::move(dish);
  // Equal margins on both sides keep the text centred, and clear of the picture.
  const auto& area = *picture.Get<engine::Area>();
  engine::Edges& margin = words->Owner().Get<engine::Area>()->margin;
  // With a size of 100 and a position of -20, both margins become 120.
  margin.low.x = margin.high.x = area.size.x - area.position.x;
}

void RecipeTutorial::SetText(const std::string& text) {
  // The text arrives already translated, so no key may remain to be looked up.
  words->translationKey.clear();
  words->defaultText = text;
  words->ForceRefresh();
  words->Owner().SetActive(!text.empty());
}
