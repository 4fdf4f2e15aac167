/*
 * Fills the rows of the adventure menu and lets developers change how many of an item the player
 * has.
 */
#include "quests/quest_ui_element.h"

#include "framework/devtools/developer_mode.h"
#include "player/inventory/player_data.h"

REGISTER_COMPONENT(QuestUIElement)
REGISTER_COMPONENT(QuestDescriptionElement)
REGISTER_COMPONENT(QuestItemElement)

void QuestUIElement::FillWithInfo(const std::string& text,
                                  std::shared_ptr<engine::Sprite> picture) {
  // For the text "wood" the key is "item.quest.name.wood".
  description->translationKey = std::string(TRANSLATION_KEY) + "." + text;
  description->ForceRefresh();
  if (picture) image->sprite = std::move(picture);
}

void QuestItemElement::OnStart() {
  const auto* developer = Common::Managers::DeveloperModeBehaviour::get();
  for (const auto& [button, amount] :
       {std::pair(devButtonPlus, 1), std::pair(devButtonMinus, -1)}) {
    // The buttons are not REQUIRED, so a row may lack them.
    if (!button) continue;
    button->Owner().SetActive(developer && developer->isDeveloper());
    button->clicked.Add(*this, [this, amount] { Add(amount); });
  }
}

void QuestItemElement::Add(int amount) {
  auto& items = PlayerData::get().playerItems;
  // At a count of 0, a step of -1 is skipped, but the label is still refreshed.
  if (items.GetResourcesCount(itemId) + amount >= 0) items.AddResource(itemId, amount);
  SetText(std::to_string(items.GetResourcesCount(itemId)));
}
