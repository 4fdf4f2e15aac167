#include "mobs/pets/change_pet_state.h"

namespace States {

REGISTER_COMPONENT(ChangePetState)
REGISTER_COMPONENT(ChangePetStateConnector)

using Common::Managers::Manager, Common::Managers::StateMachineManager;

void ChangePetState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->pets->Init(nullptr);
  connector()->pets->ChooseByDefault();
  // What else the player is asked at first may wait below.
  connector()->applyButton->clicked.Add(*this,
                                        [] { Manager::Get<StateMachineManager>().PopState(); });
}

void ChangePetState::UnfreezeState() {
  PellmorScreen::UnfreezeState();
  connector()->pets->UpdateFragment();
}

void ChangePetState::FinishState() {
  TakeAlong();
  PellmorScreen::FinishState();
}

void ChangePetState::TakeAlong() const {
  if (connector()) connector()->pets->Destroy();
}

}  // namespace States
