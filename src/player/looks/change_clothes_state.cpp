/*
 * Opens the clothes screen when gameplay starts, if the stored flag and the settings allow it, and
 * wraps the clothes panel while it is open. Starting, unfreezing and finishing the screen are
 * passed on to the panel, which does the actual work. Finishing and quitting both give back the
 * borrowed figure.
 */
#include "player/looks/change_clothes_state.h"

#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "player/looks/clothes_settings_module.h"
#include "ports/pets.h"

namespace States {

REGISTER_COMPONENT(ChangeClothesState)
REGISTER_COMPONENT(ChangeClothesStateConnector)

using Common::Managers::GameCallbacksManager, Common::Managers::Manager;
using Common::Managers::StateMachineManager;

namespace {
constexpr auto ShownKey = "hasShownClothsChanging";
}

void ChangeClothesState::OnStart() { Manager::Get<GameCallbacksManager>().RegisterListener(*this); }

void ChangeClothesState::OnGameplayStarted() {
  const auto& rules = Gameplay::ModelManager::Of<Common::Managers::ClothesSettingsModule>();
  if (engine::Store::GetInt(ShownKey) != 1 && rules.GetClothesEnabled() &&
      rules.GetClothesPopupEnabled() && !AreStartupWindowsSuppressed())
    Manager::Get<StateMachineManager>().PushState<ChangeClothesState>();
}

void ChangeClothesState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  // Stored on opening, not on applying, so a player who quits halfway won't see the screen open by
  // itself again.
  engine::Store::Set(ShownKey, 1);
  connector()->clothes->Init(nullptr);
  connector()->applyButton->clicked.Add(*this, [this] { OnApply(); });
}

void ChangeClothesState::UnfreezeState() {
  PellmorScreen::UnfreezeState();
  connector()->clothes->UpdateFragment();
}

void ChangeClothesState::FinishState() {
  // Comes before the base class finishes, because the panel is reached through the connector.
  ReturnFigure();
  PellmorScreen::FinishState();
}

void ChangeClothesState::ReturnFigure() const {
  if (connector()) connector()->clothes->Destroy();
}

void ChangeClothesState::OnApply() {
  if (!Dunmarl::Pets::get().AskWhoComes()) ReturnToPlay();
}

}  // namespace States
