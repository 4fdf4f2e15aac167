/*
 * Sets up the title screen and leaves it through the play button. StartState colours the button,
 * chooses between the still picture and the animated scene, and starts the music; FinishState
 * destroys the scene.
 */
#include "screens/title/title_state.h"

#include "framework/audio/music_manager.h"
#include "screens/loading/loading_state.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(TitleStateConnector)
REGISTER_COMPONENT(TitleState)

void TitleState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  TitleStateConnector& view = *connector();
  view.startButton->clicked.Add(*this, [this] { OnStartButton(); });
  if (auto* picture = view.startButton->Owner().Get<engine::Image>())
    picture->color = playButtonColor;
  if (auto* label = view.startButton->Owner().GetInChildren<engine::Text>())
    label->color = playFontColor;
  // Only startButton is required, so a screen may do without the still picture.
  if (view.titleImage) {
    view.titleImage->sprite = titleScreen;
    view.titleImage->Owner().SetActive(titleScreen && !animatedTitleScreen);
  }
  // The scene is created without a parent, so the reference is kept for FinishState to destroy it.
  if (animatedTitleScreen) animatedTitle_ = engine::Instantiate(*animatedTitleScreen);
  Manager::Get<Gameplay::Audio::MusicManager>().Play();
}

void TitleState::FinishState() {
  PellmorScreen::FinishState();
  engine::Destroy(animatedTitle_);
}

void TitleState::OnStartButton() {
  // The custom action replaces the loading of the world, so it has to leave the title screen
  // itself.
  if (customOnStartAction) return customOnStartAction();
  Manager::Get<StateMachineManager>().SetState<LoadLevelState>();
}

}  // namespace States
