#include "screens/play/gameplay_state.h"

#include "engine/core/clock.h"
#include "engine/input/input.h"
#include "framework/managers/game_callbacks.h"
#include "framework/settings/global_settings.h"
#include "voxel/core/engine.h"
#include "voxel/stream/chunk_manager.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

using Common::Managers::GameCallbacksManager;
using Common::Managers::Manager;
namespace Input = engine::Input;

REGISTER_COMPONENT(GameplayStateConnector)
REGISTER_COMPONENT(GameplayState)

void GameplayState::StartState(const StartParameterPtr& parameter) {
  engine::Clock::SetScale(1);
  PellmorScreen::StartState(parameter);
  SetFPSMode(GameMode::Gameplay);
  Input::CatchMouse(true);
  auto& worlds = Manager::Get<SavedWorldManager>();
  worlds.OnPlayWorld(worlds.GetCurrentWorld().uniqueId);
  Manager::Get<GameCallbacksManager>().GameplayStarted();
  auto* save = dynamic_cast<ShouldSaveParameter*>(parameter.get());
  if (save && save->shouldSaveWorld) worlds.SaveWorldAndData();
  worlds.CheckIfMakeScreenShoot();
  if (Dunmarl::Engine::ChunkManagerInstance)
    Dunmarl::Engine::ChunkManagerInstance->StartChunkSpawning();
}

void GameplayState::UpdateState() {
  PellmorScreen::UpdateState();
  if (Input::Pressed(engine::Key::Escape)) Input::CatchMouse(false);
  // When the button comes up: held on a caught mouse it would dig.
  if (!Input::MouseCaught() && Input::Released(engine::MouseButton::Left)) Input::CatchMouse(true);
}

void GameplayState::FreezeState() {
  PellmorScreen::FreezeState();
  engine::Clock::SetScale(0);
  Input::CatchMouse(false);
}

void GameplayState::UnfreezeState() {
  PellmorScreen::UnfreezeState();
  SetFPSMode(GameMode::Gameplay);
  GlobalSettings::LoadSettings();
  engine::Clock::SetScale(1);
  Input::CatchMouse(true);
}

void GameplayState::FinishState() {
  PellmorScreen::FinishState();
  Input::CatchMouse(false);
}

}  // namespace States
