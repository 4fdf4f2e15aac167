/*
 * Fills a card in the list of worlds: Init sets the world, its name and the plus sign and leaves
 * the card unselected, while Show and Select set picture and frame.
 */
#include "worlds/screens/world_select_element.h"

#include "screens/widgets/color_manager.h"

REGISTER_COMPONENT(WorldSelectElement)

void WorldSelectElement::Init(WorldDataPtr world) {
  data_ = std::move(world);
  plusImage->SetActive(!data_);
  nameText->text = data_ ? data_->name : "";
  Select(false);
}

void WorldSelectElement::Show(std::shared_ptr<engine::Sprite> picture) {
  mainImage->sprite = std::move(picture);
  // `picture` has been moved from, so the sprite is tested instead.
  mainImage->Owner().SetActive(mainImage->sprite != nullptr);
}

void WorldSelectElement::Select(bool highlight) {
  using Color = ColorManager::ColorCategory;
  frame->color = Common::Managers::Manager::Get<ColorManager>().GetColorForCategory(
      highlight ? Color::HIGHLIGHT_COLOR : Color::FONT_COLOR_WHITE);
}
