/*
 * Lets the player put on a crafted vest, which costs one item from the inventory, and then goes
 * back to play.
 */
#include "combat/health.h"
#include "engine/core/utf.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "ports/craftable.h"
#include "ports/survival.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"

namespace {
using Common::Managers::Manager;

/// The crafted item that gives the player an Armor when it is used.
class BulletproofVest : public engine::Component, public ICustomCraftingItem {
 public:
  float armorValue = 3;
  DESCRIBE(BulletproofVest, engine::Component, armorValue)

  void OnUseAction(int craftableId) override {
    const Player* player = Player::get();
    auto* health = player ? player->Owner().GetInParents<Health>() : nullptr;
    if (!health) return;
    // This comes before the item is taken away, so a second vest isn't wasted while an Armor is
    // still there.
    if (health->Owner().Get<Armor>())
      return Manager::Get<ToastManager>().ShowToast(
          engine::Utf::ToUpper(Common::Managers::TranslationsManager::GetText(
              "bulletproof.already", "You already have this item in use!")));
    // Armor must be on the same object as the Health, which looks for it there. With 3 points, a
    // hit of 5 takes 2 hit points and uses the Armor up.
    health->Owner().Add<Armor>().Init(armorValue);
    PlayerData::get().playerItems.AddCraftable(craftableId, -1);
    Survival::get().OnItemUsedUp(craftableId);
    States::ReturnToPlay();
  }
};
REGISTER_COMPONENT(BulletproofVest)
}  // namespace
