/*
 * Handles the end of a ship and the moment its driver sits down. A destroyed ship starts to sink,
 * then the player aboard takes a hit worth his full health, or else a message appears. A new
 * driver gets the orbit camera.
 */
#include "vehicles/water/ship.h"

#include <utility>

#include "combat/health.h"
#include "combat/ship_damage.h"
#include "framework/config/translations_manager.h"
#include "player/player.h"
#include "screens/play/key_hint.h"
#include "screens/popups/toast_manager.h"

REGISTER_COMPONENT(Ship)

void Ship::OnLeave(Leaving how) {
  // Read before Boat::OnLeave, so that nothing it does can change the answer.
  const bool playerAboard = isInUse();
  Boat::OnLeave(how);
  if (how != Leaving::Destroyed) return;
  SinkingShip::Begin(*chassis, sinksWith);
  if (auto* captain = playerAboard ? Player::get()->Owner().Get<Health>() : nullptr)
    return captain->OnHit(captain->maxHp, {}, 1,
                          DamageCause::Sinking);  // the screens after his death say how it goes on
  if (auto* toasts = engine::FindFirst<ToastManager>())
    toasts->ShowToast(Common::Managers::TranslationsManager::GetText(
                          "ship.sunk", "Your ship sinks! Make another one in the workshop"),
                      5);
}

void Ship::OnDriver(bool sits) {
  if (!sits) return;
  view().Orbit(Owner(), cameraPivot, cameraConfig);
  // The exchange sets the flag as it reads it, so a ship shows the hint once.
  if (!std::exchange(hasShownHint_, true))
    ShowKeyHint("ship.controls",
                "Turn your side to them, look there, and fire with the left mouse button");
}
