/*
 * Resets the current world when the player confirms, or at once if the start parameter says so.
 */
#include "worlds/screens/reset_world_popup_state.h"

#include "worlds/storage/saved_world_manager.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(ResetWorldPopUpStateConnector)
REGISTER_COMPONENT(ResetWorldPopUpState)

void ResetWorldPopUpState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->resetButton->clicked.Add(*this, OnReset);
  connector()->returnButton->clicked.Add(*this,
                                         [] { Manager::Get<StateMachineManager>().PopState(); });
  // The cast gives null for a missing parameter or one of another type, and the popup then simply
  // waits for a button.
  const auto* start = dynamic_cast<ResetWorldPopUpStateStartParameter*>(parameter.get());
  if (start && start->instantTestWorldReset) OnReset();
}

void ResetWorldPopUpState::OnReset() { Manager::Get<SavedWorldManager>().ResetCurrentWorld(true); }

}  // namespace States
