/*
 * Asks the player to pick one of two sides when gameplay starts and none is joined yet. OnStart
 * registers for the game's callbacks, OnGameplayStarted pushes this screen, and StartState wires
 * each button to set its side and close the screen.
 */
#include "screens/popups/choose_faction_state.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(ChooseFactionStateConnector)
REGISTER_COMPONENT(ChooseFactionState)

void ChooseFactionState::OnStart() {
  Manager::Get<Common::Managers::GameCallbacksManager>().RegisterListener(*this);
}

void ChooseFactionState::OnGameplayStarted() {
  if (!Factions::get().Joined())
    Manager::Get<StateMachineManager>().PushState<ChooseFactionState>();
}

void ChooseFactionState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  // Makes the click handler for one side. The inner lambda copies `side`, because the parameter no
  // longer exists when the button is pressed.
  auto join = [](Factions::Side side) {
    return [side] {
      Factions::get().SetFaction(side);
      Manager::Get<StateMachineManager>().PopState();
    };
  };
  connector()->eastButton->clicked.Add(*this, join(Factions::Side::East));
  connector()->westButton->clicked.Add(*this, join(Factions::Side::West));
}

}  // namespace States
