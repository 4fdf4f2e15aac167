/*
 * Fills the panel that presents a fresh catch, and holds the texts and colours for rarities and
 * weights that the fish collection uses as well. ShowFishStats reads everything from the manager's
 * catch on the hook and reuses its resource tiles from one catch to the next.
 */
#include "minigames/fishing/fish_catched_stats.h"

#include "engine/core/log.h"
#include "framework/config/translations_manager.h"
#include "ports/crafting.h"

REGISTER_COMPONENT(FishCatchedStats)

using Common::Managers::TranslationsManager;

std::string FishesRarity::Name(int rarity) {
  constexpr const char* names[] = {"Trash", "Common", "Rare", "Epic", "Legendary"};
  // Clamping keeps the index valid, so 0 gives "Trash" and 9 gives "Legendary"; the translation
  // key below keeps the unclamped number.
  const std::string name = names[std::clamp(rarity, 1, 5) - 1];
  return TranslationsManager::GetText("fish.rarity." + std::to_string(rarity), name);
}
engine::Color FishesRarity::Color(int rarity) {
  constexpr unsigned colors[] = {0x8A93A6, 0x5CCB4A, 0x3FA9F5, 0xA06CF0, 0xFF9A3C};
  const unsigned color = colors[std::clamp(rarity, 1, 5) - 1];
  // Splits 0xRRGGBB into fractions: 0x5CCB4A gives 92, 203 and 74, each divided by 255.
  return {float(color >> 16) / 255, float(color >> 8 & 255) / 255, float(color & 255) / 255};
}

std::string WeightText(int grams) {
  char text[24];
  // Two decimals, so 1250 grams become "1.25kg".
  std::snprintf(text, sizeof text, "%.2fkg", double(grams) / 1000);
  return text;
}

void FishCatchedStats::ShowFishStats(const FishingManager& game) {
  const auto& caught = game.fishConfigOnHook();
  // There must be a fish on the hook, as the pointer is dereferenced unchecked.
  const Fish& fish = *caught.fish;
  fishName->text = fish.Title();
  fishWeight->text = WeightText(caught.weight);
  fishPoints->text = "+" + std::to_string(caught.points);
  fishRarity->text = FishesRarity::Name(fish.rarity);
  raritySymbolBackgroundImage->color = FishesRarity::Color(fish.rarity);
  unlocked->SetActive(caught.isNew);
  record->SetActive(caught.isRecord);
  fishPoints->Owner().Parent()->SetActive(game.HasCollection());
  collected->Owner().Parent()->SetActive(game.HasCollection());
  const auto count = game.CountFishes();
  collected->text = engine::Join(count.caught, "/", count.all);

  // Tiles are only ever added, as copies of the first child, which must therefore exist. After a
  // catch with three resources, one with a single resource hides the other two tiles.
  while (given->ChildCount() < int(caught.given.size()))
    engine::Instantiate(given->Child(0), given);
  for (int i = 0; i < given->ChildCount(); ++i) {
    engine::Object& element = given->Child(i);
    const bool used = i < int(caught.given.size());
    element.SetActive(used);
    if (!used) continue;
    const auto& [resource, number] = caught.given[std::size_t(i)];
    element.Find("icon")->Get<engine::Image>()->sprite =
        CraftingCatalogue::get().GetResourceImage(resource);
    element.Find("count")->Get<engine::Text>()->text = "+" + std::to_string(number);
  }
  Owner().SetActive(true);
}
