#include "screens/title/title_state.h"

#include "engine/core/clock.h"
#include "engine/device.h"
#include "engine/store/store.h"
#include "framework/audio/music_manager.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/whats_new_module.h"
#include "framework/states/loading_state.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(TitleStateConnector)
REGISTER_COMPONENT(TitleState)

void TitleState::StartState(const StartParameterPtr& parameter) {
  engine::Clock::SetScale(0);
  PellmorScreen::StartState(parameter);
  TitleStateConnector& view = *connector();
  view.startButton->clicked.Add(*this, [this] { OnStartButton(); });
  if (auto* picture = view.startButton->Owner().Get<engine::Image>())
    picture->color = playButtonColor;
  if (auto* words = view.startButton->Owner().GetInChildren<engine::Text>())
    words->color = playFontColor;
  if (view.titleImage) {
    view.titleImage->sprite = titleScreen;
    view.titleImage->Owner().SetActive(titleScreen && !animatedTitleScreen);
  }
  if (animatedTitleScreen) animatedTitle_ = engine::Instantiate(*animatedTitleScreen);
  Manager::Get<Gameplay::Audio::MusicManager>().Play();
}

void TitleState::UpdateState() {
  PellmorScreen::UpdateState();
  static const engine::Type* const news = engine::Type::Find("States.WhatsNewPopUpState");
  if (news && Gameplay::ModelManager::Of<WhatsNewModule>().GetNewFeaturesCount() > 0 &&
      engine::Store::GetInt("whatsnew.popup.showed." + engine::Device::ApplicationVersion()) != 1)
    Manager::Get<StateMachineManager>().PushState(*news);
}

void TitleState::FinishState() {
  PellmorScreen::FinishState();
  engine::Destroy(animatedTitle_);
}

void TitleState::OnStartButton() {
  if (customOnStartAction) return customOnStartAction();
  Manager::Get<StateMachineManager>().SetState<LoadLevelState>();
}

}  // namespace States
