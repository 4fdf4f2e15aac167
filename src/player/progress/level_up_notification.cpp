#include "player/progress/level_up_notification.h"

#include "engine/canvas/button.h"
#include "framework/states/state.h"
#include "screens/pause/pause_state.h"

REGISTER_COMPONENT(LevelUpNotification)

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using States::PauseState;

void LevelUpNotification::OnCreated() {
  auto* button = Owner().GetInChildren<engine::Button>(engine::Search::All);
  if (!button) return;
  button->clicked.Add(*this, [this] {
    auto& screens = Manager::Get<StateMachineManager>();
    if (screens.IsCurrentStateA<PauseState>()) return;
    auto parameter = std::make_shared<States::PauseStateStartParameter>();
    parameter->canSave = parameter->allowTimeChange = parameter->allowMoveModeChange = true;
    parameter->categoryToOpen = categoryToOpen;
    screens.PushState<PauseState>(parameter);
  });
}
