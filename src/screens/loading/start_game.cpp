/*
 * Boots the game: one component loads the main scene while the other shows a percentage, and when
 * loading is done their shared object is destroyed and the splash opens.
 */
#include "screens/loading/start_game.h"

#include <cstdio>

#include "engine/core/clock.h"
#include "screens/loading/loading_state.h"

REGISTER_COMPONENT(StartGame)
REGISTER_COMPONENT(LoadMainSceneAdditively)

void StartGame::OnCreated() {
  Owner().Add<LoadMainSceneAdditively>().onLoaded = [this] { OnMainSceneLoaded(); };
}

void StartGame::OnFrame() {
  // At 0.09 a second, the text reaches about 90% after ten seconds and waits there.
  if (percentage_ < 0.9f) percentage_ += engine::Clock::Delta() * 0.09f;
  char text[16];
  std::snprintf(text, sizeof text, "%.2f%%", static_cast<double>(percentage_ * 100));
  info->text = text;
}

void StartGame::OnMainSceneLoaded() {
  engine::Destroy(&Owner());
  using namespace Common::Managers;
  Manager::Get<StateMachineManager>().SetState<States::LoadingState>();
}

void LoadMainSceneAdditively::OnFrame() {
  if (!loadOperation_)
    loadOperation_ = engine::Scenes::Load("MainScene");
  else if (loadOperation_->done && onLoaded)
    onLoaded();
}
