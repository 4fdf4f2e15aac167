#include <cmath>

#include "combat/health.h"
#include "common/core/fill_in.h"
#include "engine/core/clock.h"
#include "engine/core/utf.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "interactive/interactive_object.h"
#include "player/player.h"
#include "screens/popups/toast_manager.h"

/// Heals the player. Afterwards no tent heals for `healCooldown` seconds.
class HealingTent : public InteractiveObject {
 public:
  float healAmount = 100;
  // For this many seconds after a healing, no tent heals the player again.
  float healCooldown = 30;
  DESCRIBE(HealingTent, InteractiveObject, healAmount, healCooldown)

  void OnUse() override {
    const Player* player = Player::get();
    auto* health = player ? player->Owner().Get<Health>() : nullptr;
    const double now = engine::Clock::Time();
    // The clock begins at 0 again when the game is restarted in the same process, but this static
    // value remains. So it could be far in the future.
    cooldownEnd_ = std::min(cooldownEnd_, now + healCooldown);
    if (!health || health->hp() >= health->maxHp)
      return ShowToast("healing.tent.well", "You are well!");
    if (now < cooldownEnd_) return ShowCooldown(cooldownEnd_ - now);
    if (health->IsDead()) return;
    health->SetHp(std::min(health->hp() + healAmount, health->maxHp));
    cooldownEnd_ = now + healCooldown;
    Gameplay::Audio::MixersManager::Play(Gameplay::Audio::GameSound::HP_COLLECT);
    ShowToast("healing.tent.healed", "All better!");
  }

 private:
  static void ShowToast(const char* key, const char* english) {
    using Common::Managers::Manager, Common::Managers::TranslationsManager;
    Manager::Get<ToastManager>().ShowToast(TranslationsManager::GetText(key, english));
  }
  static void ShowCooldown(double seconds) {
    using Common::Managers::Manager, Common::Managers::TranslationsManager, Common::Utils::FillIn;
    const std::string text =
        TranslationsManager::GetText("healing.tent.cooldown", "Next heal in {0}");
    Manager::Get<ToastManager>().ShowToast(
        FillIn(engine::Utf::ToUpper(text), std::to_string(std::lrint(seconds)) + "s"));
  }

  /// The game time at which tents heal again. All tents share it, because a tent is respawned
  /// whenever the blocks around it change.
  static inline double cooldownEnd_ = 0;
};
REGISTER_COMPONENT(HealingTent)
