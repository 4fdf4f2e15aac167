/*
 * Lowers the food level while the game is being played, and feeds, warns or hurts the player as it
 * falls. The level itself lives in the world's preferences, and changes to it pass through Set,
 * which keeps it between 0 and maxFeed. Only the starvation timer is held in the component.
 */
#include "nights/hunger.h"

#include "combat/health.h"
#include "common/core/fill_in.h"
#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "ports/crafting.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"
#include "worlds/storage/world_player_prefs.h"

REGISTER_COMPONENT(Hunger)

using Common::Managers::TranslationsManager;

namespace {
constexpr auto HUNGER_KEY = "hunger";

void ShowHungerToast(const std::string& text) {
  constexpr float Seconds = 4;
  Common::Managers::Manager::Get<ToastManager>().ShowToast(text, Seconds);
}
}  // namespace

// A world without a stored level reads as full, which is why Restart only has to delete the key.
float Hunger::feedLevel() const { return WorldPlayerPrefs::get().GetFloat(HUNGER_KEY, maxFeed); }

void Hunger::Set(float feed) {
  WorldPlayerPrefs::get().SetFloat(HUNGER_KEY, std::clamp(feed, 0.0f, maxFeed));
}

void Hunger::Feed(int quantity) { Set(feedLevel() + float(quantity) * DEFAULT_FOOD_VALUE); }
void Hunger::FillToHalf() { Set(std::max(feedLevel(), maxFeed / 2)); }
void Hunger::Restart() { WorldPlayerPrefs::get().DeleteKey(HUNGER_KEY); }

// One unit of the resource counts as two units of food, which add 2 * 15 = 30 points. Eating
// begins just below 60, so a meal ends below 90 and nothing is lost to the upper limit.
void Hunger::EatFromInventory() {
  constexpr int Units = 2;
  PlayerItems& items = PlayerData::get().playerItems;
  if (foodResource < 0 || items.GetResourcesCount(foodResource) <= 0) return;
  items.AddResource(foodResource, -1);
  Feed(Units);
  Gameplay::Audio::MixersManager::Play(Gameplay::Audio::GameSound::HP_COLLECT);
  ShowHungerToast(Common::Utils::FillIn(
      TranslationsManager::GetText("hunger.ate", "You eat from your bag: {0}"),
      CraftingCatalogue::get().GetResourceTitle(foodResource)));
}

void Hunger::OnFrame() {
  constexpr float HP_LOSS_PER_SECOND = 0.1f, HP_LOSS_INTERVAL = 5;
  constexpr float EatsBelow = 60, WarnsBelow = 20;
  if (!States::IsPlaying()) return;
  const float before = feedLevel();
  Set(before - lossPerSecond * engine::Clock::Delta());
  if (feedLevel() < EatsBelow) EatFromInventory();
  // Compares the level before and after this frame, so the toast appears only when the limit is
  // crossed. Eating comes first, so a meal can prevent the warning.
  if (before >= WarnsBelow && feedLevel() < WarnsBelow)
    ShowHungerToast(TranslationsManager::GetText(
        "hunger.warning", "You are hungry! By day you find apples or berries outside."));
  // Any food resets the timer. At 0, every 5 seconds bring a single hit of 0.1 * 5 = 0.5 points.
  starvingSeconds_ = feedLevel() > 0 ? 0 : starvingSeconds_ + engine::Clock::Delta();
  if (starvingSeconds_ < HP_LOSS_INTERVAL) return;
  starvingSeconds_ = 0;
  if (auto* health = Owner().GetInParents<Health>())
    health->OnHit(HP_LOSS_PER_SECOND * HP_LOSS_INTERVAL, {}, 1, DamageCause::Hunger);
}
