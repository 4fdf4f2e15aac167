/*
 * Connects the prompt's two buttons: one closes it, the other reports the choice and goes on to
 * name the new world.
 */
#include "worlds/screens/max_worlds_state.h"

#include "worlds/screens/world_name_select_state.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Common::Managers::StatsManager;

REGISTER_COMPONENT(MaxWorldsConnector)
REGISTER_COMPONENT(MaxWorldsState)

void MaxWorldsState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->returnButton->clicked.Add(*this,
                                         [] { Manager::Get<StateMachineManager>().PopState(); });
  // The captured parameter keeps the creation data alive until the click.
  connector()->watchAdButton->clicked.Add(*this, [parameter] {
    // Statistics are optional; without them the player still gets to the naming screen.
    if (Manager::Contains<StatsManager>())
      Manager::Get<StatsManager>().AdShownWithReason(
          StatsManager::AdReason::PELLMOR_MAX_WORLDS_INCREASE);
    Manager::Get<StateMachineManager>().SetState<WorldNameSelectState>(parameter);
  });
}

}  // namespace States
