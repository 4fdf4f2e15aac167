#include "nights/survival_gameplay_state.h"

#include "combat/strike.h"
#include "combat/weapons/armed_player.h"
#include "combat/weapons/inventory.h"
#include "framework/devtools/developer_mode.h"
#include "options/global_settings.h"
#include "player/player.h"
#include "screens/pause/pause_state.h"
#include "screens/widgets/keyboard_key_fake_input.h"
#include "sky/sun_controller.h"

namespace States {

using Common::Managers::DeveloperModeBehaviour, Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(SurvivalGameplayState)

bool SurvivalGameplayState::IsSeen() {
  const auto* view = GameplayStateConnector::Current();
  return view && !view->loadingInjector->Owner().ActiveSelf() &&
         Manager::Get<StateMachineManager>().IsCurrentStateA<SurvivalGameplayState>();
}

/// Starts the play screen and disables flying, so that the player can't escape monsters by air.
void SurvivalGameplayState::StartState(const StartParameterPtr& parameter) {
  GameplayState::StartState(parameter);
  GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
  noFlying_ = connector()->SetButtonVisibility({GameplayActionButton::CHANGE_MOVE_MODE}, false);
  // Without an action, the button's key isn't listed on the page of all keys either.
  connector()->changeMoveModeButton->Get<KeyboardKeyFakeInput>()->does.clear();
}

void SurvivalGameplayState::UpdateState() {
  GameplayState::UpdateState();
  if (const SunController* sun = SunController::Current())
    connector()->UpdateTime(sun->currentTimeOfDay());
  const Player* player = Player::get();
  if (!player) return;
  // The driver of a tank or a ship loses when it is destroyed, so its hit points are what counts.
  const engine::Object* vehicle = Combat::PlayersVehicle();
  const auto* vehicleHealth = vehicle ? vehicle->Get<Health>() : nullptr;
  if (const auto* health = vehicleHealth ? vehicleHealth : player->Owner().Get<Health>())
    connector()->UpdateHealth(health->hp(), health->maxHp);
  const auto* armor = player->Owner().Get<Armor>();
  connector()->UpdateArmor(armor ? armor->value : 0, armor ? armor->maxValue : 0);
  if (const auto* inventory = player->Owner().Get<Inventory>())
    connector()->UpdateArrows(inventory->GetCurrentItemQuantity(), Inventory::ITEM_CAP);
}

void SurvivalGameplayState::FinishState() {
  noFlying_.clear();
  GameplayState::FinishState();
}

void SurvivalGameplayState::OnPause(const std::string& panel, std::uint16_t blockCaused) {
  auto parameter = std::make_shared<PauseStateStartParameter>();
  parameter->canSave = true;
  parameter->allowTimeChange = parameter->allowMoveModeChange =
      DeveloperModeBehaviour::get()->isDeveloper();
  parameter->categoryToOpen = panel;
  parameter->blockCaused = blockCaused;
  Manager::Get<StateMachineManager>().PushState<PauseState>(parameter);
}

}  // namespace States
