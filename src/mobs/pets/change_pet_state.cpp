#include "mobs/pets/change_pet_state.h"

namespace States {

REGISTER_COMPONENT(ChangePetState)
REGISTER_COMPONENT(ChangePetStateConnector)

using Common::Managers::Manager, Common::Managers::StateMachineManager;

void ChangePetState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->pets->Init(nullptr);
  connector()->pets->ChooseByDefault();
  // The button closes only this screen, because other screens for a new player may be open below
  // it.
  connector()->applyButton->clicked.Add(*this,
                                        [] { Manager::Get<StateMachineManager>().PopState(); });
}

void ChangePetState::UnfreezeState() {
  PellmorScreen::UnfreezeState();
  connector()->pets->UpdateFragment();
}

void ChangePetState::FinishState() {
  CallChosenPet();
  PellmorScreen::FinishState();
}

void ChangePetState::CallChosenPet() const {
  if (connector()) connector()->pets->Destroy();
}

}  // namespace States
