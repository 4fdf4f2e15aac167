#include "worlds/screens/reset_world_popup_state.h"

#include "worlds/storage/saved_world_manager.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(ResetWorldPopUpStateConnector)
REGISTER_COMPONENT(ResetWorldPopUpState)

void ResetWorldPopUpState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->resetButton->clicked.Add(
      *this, [] { Manager::Get<SavedWorldManager>().ResetCurrentWorld(true); });
  connector()->returnButton->clicked.Add(*this,
                                         [] { Manager::Get<StateMachineManager>().PopState(); });
}

}  // namespace States
