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

/// Heals the player, and rests a while afterwards.
class HealingTent : public InteractiveObject {
 public:
  float healAmount = 100;
  float healCooldown = 30;  // seconds
  DESCRIBE(HealingTent, InteractiveObject, healAmount, healCooldown)

  void OnUse() override {
    const Player* player = Player::get();
    auto* health = player ? player->Owner().Get<Health>() : nullptr;
    const double now = engine::Clock::Time();
    restsUntil_ = std::min(restsUntil_, now + healCooldown);  // a new game's clock begins at 0
    if (!health || health->hp() >= health->maxHp) return Say("healing.tent.well", "You are well!");
    if (now < restsUntil_) return TellToWait(restsUntil_ - now);
    if (health->IsDead()) return;
    health->SetHp(std::min(health->hp() + healAmount, health->maxHp));
    restsUntil_ = now + healCooldown;
    Gameplay::Audio::MixersManager::Play(Gameplay::Audio::GameSound::HP_COLLECT);
    Say("healing.tent.healed", "All better!");
  }

 private:
  static void Say(const char* key, const char* english) {
    using Common::Managers::Manager, Common::Managers::TranslationsManager;
    Manager::Get<ToastManager>().ShowToast(TranslationsManager::GetText(key, english));
  }
  static void TellToWait(double seconds) {
    using Common::Managers::Manager, Common::Managers::TranslationsManager, Common::Utils::FillIn;
    const std::string text =
        TranslationsManager::GetText("healing.tent.cooldown", "Next heal in {0}");
    Manager::Get<ToastManager>().ShowToast(
        FillIn(engine::Utf::ToUpper(text), std::to_string(std::lrint(seconds)) + "s"));
  }

  /// Of all tents: each is made anew whenever the blocks around it change.
  static inline double restsUntil_ = 0;
};
REGISTER_COMPONENT(HealingTent)
