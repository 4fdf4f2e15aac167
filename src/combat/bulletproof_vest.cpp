#include "combat/health.h"
#include "engine/core/utf.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "ports/craftable.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"

namespace {
using Common::Managers::Manager;

/// A thing that the player makes and puts on.
class BulletproofVest : public engine::Component, public ICustomCraftingItem {
 public:
  float armorValue = 3;
  DESCRIBE(BulletproofVest, engine::Component, armorValue)

  void OnUseAction(int craftableId) override {
    const Player* player = Player::get();
    auto* health = player ? player->Owner().GetInParents<Health>() : nullptr;
    if (!health) return Tell("bulletproof.needless", "Nothing can hurt you here!");
    if (health->Owner().Get<Armor>())
      return Tell("bulletproof.already", "You already have this item in use!");
    health->Owner().Add<Armor>().Init(armorValue);
    PlayerData::get().playerItems.AddCraftable(craftableId, -1);
    States::ReturnToPlay();
  }

 private:
  static void Tell(const char* key, const char* words) {
    Manager::Get<ToastManager>().ShowToast(
        engine::Utf::ToUpper(Common::Managers::TranslationsManager::GetText(key, words)));
  }
};
REGISTER_COMPONENT(BulletproofVest)
}  // namespace
