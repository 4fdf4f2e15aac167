/*
 * Fills in an item's picture and the label with its count, whose colour tells whether the player
 * can craft it. The short Init hides the label's parent; the long one calls it first and then
 * decides by the status whether to show it again.
 */
#include "crafting/craft_item.h"

#include "common/core/conversions.h"
#include "screens/widgets/color_manager.h"

REGISTER_COMPONENT(CraftItem)

void CraftItem::Init(std::shared_ptr<engine::Sprite> sprite) {
  mainSprite->sprite = std::move(sprite);
  text->Owner().Parent()->SetActive(false);
}

void CraftItem::Init(int count, CraftableStatus status, std::shared_ptr<engine::Sprite> sprite,
                     std::string_view format) {
  Init(std::move(sprite));
  using Status = CraftableStatus;
  using Color = ColorManager::ColorCategory;
  text->Owner().Parent()->SetActive(status != Status::Locked && status != Status::FullyUpgraded);
  text->text = format;
  // Only the first {0} is replaced, and a negative count shows as 0: "x{0}" with -1 gives "x0".
  if (auto place = text->text.find("{0}"); place != std::string::npos)
    text->text.replace(place, 3, std::to_string(std::max(count, 0)));
  text->color = Common::Managers::Manager::Get<ColorManager>().GetColorForCategory(
      status == Status::Craftable     ? Color::FONT_COLOR_GREEN
      : status == Status::NoResources ? Color::FONT_COLOR_RED
                                      : Color::FONT_COLOR_WHITE);
}

void CraftItem::SetTextOnLock(const std::string& words) {
  currencyLock->GetInChildren<engine::Text>(engine::Search::All)->text = words;
}
