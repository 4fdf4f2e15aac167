/*
 * Starts the intro scene once gameplay is under way: the callback from GameCallbacksManager
 * launches a routine that waits for the play screen and for the terrain at the player's position.
 */
#include "cutscenes/world_intro.h"

#include "cutscenes/cut_scenes_manager.h"
#include "player/movement/wait_for_world_load.h"
#include "player/player.h"
#include "screens/play/play.h"
#include "sky/sun_controller.h"

REGISTER_COMPONENT(WorldIntro)

using Common::Managers::Manager;

namespace {
bool IsTerrainLoaded() {
  const Player* player = Player::get();
  return player && WaitForWorldLoad::IsOverAt(player->Owner().Position());
}
}  // namespace

void WorldIntro::OnStart() {
  Manager::Get<Common::Managers::GameCallbacksManager>().RegisterListener(*this);
}

void WorldIntro::OnGameplayStarted() {
  showing_.Stop();
  showing_ = StartRoutine(Show());
}

engine::Routine WorldIntro::Show() const {
  // Yields before the first check too, so the conditions aren't tested in the frame that starts
  // the routine.
  do co_await engine::NextFrame();
  while (!States::IsPlaying() || !IsTerrainLoaded());
  // When no intro starts, the clock is left alone.
  if (!Manager::Get<CutScenesManager>().StartIntroScene(false)) co_return;
  auto* sun = SunController::Current();
  // The intro shows the landscape by day.
  if (sun && sun->IsNight()) sun->SetCurrentTimeOfDay(sun->gameStartTimeOfDay);
}
