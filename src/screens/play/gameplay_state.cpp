#include "screens/play/gameplay_state.h"

#include "engine/core/clock.h"
#include "engine/input/input.h"
#include "framework/managers/game_callbacks.h"
#include "framework/settings/global_settings.h"
#include "voxel/core/engine.h"
#include "voxel/stream/chunk_manager.h"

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
  Manager::Get<GameCallbacksManager>().GameplayStarted();
  if (Dunmarl::Engine::ChunkManagerInstance)
    Dunmarl::Engine::ChunkManagerInstance->StartChunkSpawning();
}

void GameplayState::UpdateState() {
  PellmorScreen::UpdateState();
  if (Input::Pressed(engine::Key::Escape)) Input::CatchMouse(false);
  if (!Input::MouseCaught() && Input::Pressed(engine::MouseButton::Left)) Input::CatchMouse(true);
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
