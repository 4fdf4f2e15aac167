/*
 * Chooses the screen that follows the player's death and, if he accepts the offer, puts him back
 * into the fight. By day, or once he has got up in the current night, the game-over screen opens
 * directly. Otherwise an offer comes first, and refusing it leads to that same game-over screen.
 * Accepting it heals him, holds the enemies back and then runs the caller's callback.
 */
#include "nights/player_death.h"

#include "combat/health.h"
#include "economy/ad_for_respawn_state.h"
#include "framework/config/translations_manager.h"
#include "mobs/mob.h"
#include "mobs/mob_navigator.h"
#include "nights/game_over_state.h"
#include "nights/hunger.h"
#include "nights/wave_spawner.h"
#include "player/player.h"

namespace Gameplay {

using Common::Managers::Manager, Common::Managers::StateMachineManager;

void PlayerDeath::Show(const Message& message, bool isNight, std::function<void()> onGotUp) {
  auto& screens = Manager::Get<StateMachineManager>();
  auto gameOver = std::make_shared<States::GameOverStartParameter>();
  gameOver->causeOfDeath =
      Common::Managers::TranslationsManager::GetText(message.translationKey, message.defaultText);
  if (!isNight || hasGotUp_) return screens.PushState<States::GameOverState>(gameOver);

  auto offer = std::make_shared<States::AdForRespawnStartParameter>();
  offer->titleTextKey = message.translationKey;
  offer->titleText = message.defaultText;
  offer->buttonOkTextKey = "gameover.get.up";
  offer->buttonOkText = "Get up here";
  offer->onRefuse = [&screens, gameOver] { screens.SetState<States::GameOverState>(gameOver); };
  // This may run after Show has returned, so the lambda owns the callback, and this object must
  // outlive the offer.
  offer->onAccept = [this, &screens, onGotUp = std::move(onGotUp)] {
    hasGotUp_ = true;
    Revive();
    StopEnemies();
    onGotUp();
    screens.PopState();
  };
  screens.PushState<States::AdForRespawnState>(offer);
}

void PlayerDeath::Revive() {
  const Player* player = Player::get();
  if (!player) return;
  if (auto* health = player->Owner().Get<Health>()) health->SetHp(health->maxHp);
  if (auto* hunger = player->Owner().Get<Hunger>()) hunger->FillToHalf();
}

/// Gives the player time to run away or to shoot first.
void PlayerDeath::StopEnemies() {
  // For `Seconds`, no enemy walks or attacks. Those within `Radius` units are thrown back with
  // `Speed` and upwards with `Upwards`, both in units per second; they land some 7 units away.
  constexpr float Seconds = 5, Radius = 8, Speed = 20, Upwards = 4;
  const Player* player = Player::get();
  if (!player) return;
  for (Mob* mob : Enemies()) {
    mob->DisableBehaviourTree(Seconds);
    if (auto* navigator = mob->navigator()) navigator->ForceEndMovement();
    const engine::vec3 offset = mob->groundPosition() - player->Feet();
    // An enemy 10 units away is only held still. One at an offset of (3, 0, 0) is thrown as well,
    // with a push of (20, 4, 0).
    if (glm::length(offset) < Radius)
      mob->Push(Speed * engine::Normalized(offset) + Upwards * engine::Up);
  }
}

}  // namespace Gameplay
