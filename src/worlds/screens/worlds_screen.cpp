/*
 * Finds the edition's WorldsScreen among the state machine's child states and pushes it by its
 * type.
 */
#include "worlds/screens/worlds_screen.h"

#include "framework/states/state.h"

void States::OpenWorlds() {
  using namespace Common::Managers;
  auto& screens = Manager::Get<StateMachineManager>();
  for (State* screen : screens.Owner().GetAllInChildren<State>())
    if (engine::As<WorldsScreen>(screen)) return screens.PushState(screen->GetType());
}
