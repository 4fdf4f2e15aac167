/*
 * Sets the parts of a list tile: icon, count, lock text and quest mark. The setters are
 * independent except for the count, where ShowCount and HideCount switch the same object and the
 * later call wins.
 */
#include "player/inventory/craft_item.h"

#include "common/core/conversions.h"
#include "common/core/fill_in.h"
#include "player/inventory/player_data.h"
#include "ports/quests.h"
#include "screens/widgets/color_manager.h"

REGISTER_COMPONENT(CraftItem)

void CraftItem::SetSprite(std::shared_ptr<engine::Sprite> sprite) {
  // The pointer is tested before it is moved from, because afterwards it would be null.
  mainSprite->SetEnabled(sprite != nullptr);
  mainSprite->sprite = std::move(sprite);
}

void CraftItem::HideCount() { text->Owner().Parent()->SetActive(false); }

void CraftItem::ShowCount(int count, CraftableStatus status, std::string_view format) {
  using Status = CraftableStatus;
  using Color = ColorManager::ColorCategory;
  // This can also show the count again after an earlier HideCount, which tiles in reuse depend on.
  text->Owner().Parent()->SetActive(status != Status::Locked && status != Status::FullyUpgraded);
  // A negative count is shown as 0.
  text->text = Common::Utils::FillIn(std::string(format), std::max(count, 0));
  text->color = Common::Managers::Manager::Get<ColorManager>().GetColorForCategory(
      status == Status::NoResources && count <= 0 ? Color::FONT_COLOR_RED
      : status <= Status::Craftable               ? Color::FONT_COLOR_GREEN
                                                  : Color::FONT_COLOR_WHITE);
}

void CraftItem::ShowCraftable(const Craftable& craftable, CraftableStatus status) {
  SetSprite(craftable.GetGraphic());
  ShowCount(PlayerData::get().playerItems.GetCraftableCount(craftable.id), status, "{0}");
  // This must follow ShowCount, which could otherwise switch the count on again.
  if (craftable.craftableType == Craftable::type::Upgradeable) HideCount();
  Lock(status == CraftableStatus::Locked);
  EnableNotification(Quests::get().IsThisCraftableNotified(craftable.id));
}

void CraftItem::SetTextOnLock(const std::string& label) {
  currencyLock->GetInChildren<engine::Text>(engine::Search::All)->text = label;
}
