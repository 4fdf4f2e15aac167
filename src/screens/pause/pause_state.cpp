#include "screens/pause/pause_state.h"

namespace States {

REGISTER_COMPONENT(PauseStateConnector)
REGISTER_COMPONENT(PauseState)

void PauseState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->returnButton->clicked.Add(*this, [this] { OnReturn(); });
}
void PauseState::UpdateState() { PellmorScreen::UpdateState(); }
void PauseState::UnfreezeState() { PellmorScreen::UnfreezeState(); }
void PauseState::FinishState() { PellmorScreen::FinishState(); }
void PauseState::OnReturn() {
  Common::Managers::Manager::Get<Common::Managers::StateMachineManager>().PopState();
}
void PauseState::OnFragmentButton(int) {}
void PauseState::ChangeForCrafting(std::uint16_t) {}
const std::vector<PauseState::Category>& PauseState::allowedCategoriesFiltered() {
  return allowedBlockCategories;
}

}  // namespace States
