// The pickups that the game can save: coins, resources and crafted items.
#include "framework/audio/mixers_manager.h"
#include "interactive/pickups.h"
#include "player/inventory/player_data.h"
#include "ports/crafting.h"
#include "ports/quests.h"
#include "ports/soft_currency.h"
#include "screens/play/play.h"

namespace {
void PlaySound() {
  using namespace Gameplay::Audio;
  MixersManager::Play(GameSound::RESOURCE_PICKUP);
}
}  // namespace

// The value doubles as the id, so a coin saved with id 5 comes back from PickupOf worth 5.
Pickup CoinPickup(int value) {
  return {.picture = engine::Load<engine::Sprite>("widgets/icons/coin"),
          .gather =
              [value] {
                PlaySound();
                SoftCurrency::get().OnSoftCurrencyChange(value);
              },
          .spins = true,
          .kind = PickupKind::Coin,
          .id = value};
}

Pickup ResourcePickup(int resourceId) {
  auto picture = CraftingCatalogue::get().GetResourceImage(resourceId);
  // Pickups::Draw skips a pickup without a picture, so the star keeps a resource without an image
  // visible.
  if (!picture) picture = engine::Load<engine::Sprite>("widgets/icons/star");
  return {.picture = picture,
          .gather =
              [resourceId] {
                auto& quests = Quests::get();
                // One resource counts towards both quest types: any resource, and this resourceId.
                quests.IncreaseQuestOfType(QuestType::CollectResourcesAny, 1);
                quests.IncreaseQuestOfTypeParametric(QuestType::CollectResourcesX, resourceId, 1);
                PlaySound();
                PlayerData::get().playerItems.AddResource(resourceId, 1);
                // Called after the resource is added, so that code it runs already finds it in the
                // inventory.
                States::OnResourceGathered(resourceId);
              },
          .kind = PickupKind::Resource,
          .id = resourceId};
}

Pickup CraftablePickup(int craftableId) {
  const Craftable* craftable = CraftingCatalogue::get().GetCraftable(craftableId);
  // An id that the catalogue doesn't know gives no picture: the pickup isn't drawn, but it still
  // falls and can be gathered.
  return {.picture = craftable ? craftable->GetGraphic() : nullptr,
          .gather =
              [craftableId] {
                PlaySound();
                PlayerData::get().playerItems.AddCraftable(craftableId, 1);
                States::OnCraftableGathered(craftableId);
              },
          .kind = PickupKind::Craftable,
          .id = craftableId};
}

Pickup PickupOf(PickupKind kind, int id) {
  switch (kind) {
    case PickupKind::Coin:
      return CoinPickup(id);
    case PickupKind::Resource:
      return ResourcePickup(id);
    case PickupKind::Craftable:
      return CraftablePickup(id);
    case PickupKind::Other:
      break;
  }
  // There is no gather function here, and Pickups::OnFrame calls gather without a check, so this
  // result must not be dropped.
  return {};
}
