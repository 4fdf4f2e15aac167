#include "screens/play/gameplay_state.h"

#include "common/scene/camera_handle.h"
#include "crafting/crafting_settings.h"
#include "engine/core/clock.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/devtools/developer_mode.h"
#include "framework/managers/canvas_manager.h"
#include "framework/managers/game_callbacks.h"
#include "framework/settings/global_settings.h"
#include "player/hover/camera_events_sender.h"
#include "player/input/mouse_look_controller.h"
#include "player/inventory/voxel_sprite.h"
#include "player/looks/player_graphic.h"
#include "player/movement/player_movement.h"
#include "player/progress/progress_manager.h"
#include "player/progress/sun_controller.h"
#include "screens/pause/pause_state.h"
#include "voxel/core/engine.h"
#include "voxel/stream/chunk_manager.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

using Common::Managers::DeveloperModeBehaviour;
using Common::Managers::GameCallbacksManager;
using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Mode = GlobalSettings::MovingMode;
using enum GameplayActionButton;
namespace Input = engine::Input;

REGISTER_COMPONENT(GameplayState)

Dunmarl::PlayerMovement* GameplayState::playerMovement() const {
  engine::Camera* camera = CameraHandle::Main();
  return camera ? camera->Owner().GetInParents<Dunmarl::PlayerMovement>() : nullptr;
}

SunController* GameplayState::sunController() const {
  engine::Object* sun = engine::FindTagged("Sun");
  return sun ? sun->Get<SunController>() : nullptr;
}

void GameplayState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  engine::Clock::SetScale(1);
  GameplayStateConnector& view = *connector();
  view.onPauseButtonClicked = [this] { OnPause(); };
  view.onMoveModeChangeButtonClicked = [this] { OnMoveModeChange(); };
  UpdateMoveModeButtons();
  UpdateHeldBlockSprite();
  auto& worlds = Manager::Get<SavedWorldManager>();
  worlds.OnPlayWorld(worlds.GetCurrentWorld().uniqueId);
  ChooseStick();
  UpdateDevMode();
  DeveloperModeBehaviour::get()->AddOnActivatedCallback("GameplayState", [this] {
    if (GlobalSettings::mode() != Mode::FLYING) OnMoveModeChange();
    engine::Store::Set("debugFpsCounter", 1);
  });
  Manager::Get<GameCallbacksManager>().GameplayStarted();
  auto* save = dynamic_cast<ShouldSaveParameter*>(parameter.get());
  if (save && save->shouldSaveWorld) worlds.SaveWorldAndData();
  worlds.CheckIfMakeScreenShoot();
  SetFPSMode(GameMode::Gameplay);
  if (Dunmarl::Engine::ChunkManagerInstance)
    Dunmarl::Engine::ChunkManagerInstance->StartChunkSpawning();
  Input::CatchMouse(true);
}

void GameplayState::ChooseStick() {
  GameplayStateConnector& view = *connector();
  auto [stick, button, other] =
      useMoveArrowsAndroid
          ? std::tuple(view.moveArrowsAnalog, view.moveArrowsAnalogButton, view.analog)
          : std::tuple(view.analog, view.analogButton, view.moveArrowsAnalog);
  if (other) other->Owner().SetActive(false);
  if (auto* sender = engine::FindFirst<CameraEventsSender>())
    sender->InitializeWithConnector(view, *stick, *button);
  if (auto* look = engine::FindFirst<GameUI::MouseLookController>()) look->SetConnector(view);
}

void GameplayState::UpdateState() {
  PellmorScreen::UpdateState();
  if (Dunmarl::Engine::EditMode) UpdateEditMode();
  if (!Input::MouseCaught() && Input::Released(engine::MouseButton::Left)) Input::CatchMouse(true);
}

void GameplayState::FreezeState() {
  engine::Clock::SetScale(0);
  Input::CatchMouse(false);
  HideNotificationImmediately();
  if (connector()->resourceGatherSpot) connector()->resourceGatherSpot->HideImmediately();
  if (Manager::Contains<ProgressManager>())
    Manager::Get<ProgressManager>().HideLevelUpNotificationImmediately();
  if (auto* movement = playerMovement()) movement->EnableMovement(false);
  PellmorScreen::FreezeState();
}

void GameplayState::UnfreezeState() {
  engine::Clock::SetScale(1);
  UpdateHeldBlockSprite();
  EnableUserMovement();
  UpdateDevMode();
  GlobalSettings::LoadSettings();
  PellmorScreen::UnfreezeState();
  SetFPSMode(GameMode::Gameplay);
  Input::CatchMouse(true);
}

void GameplayState::FinishState() {
  engine::Clock::SetScale(0);
  PellmorScreen::FinishState();
  Input::CatchMouse(false);
}

void GameplayState::OnPause() {
  auto parameter = std::make_shared<PauseStateStartParameter>();
  parameter->canSave = parameter->allowTimeChange = parameter->allowMoveModeChange = true;
  parameter->categoryToOpen.reset();
  auto& screens = Manager::Get<StateMachineManager>();
  const auto& menu = screens.GetStateInstance<PauseState>();
  if (menu.enableCollections)
    parameter->categoryToOpen = 5;
  else if (menu.enableHostpitalUpgrades)
    parameter->categoryToOpen = 9;
  screens.PushState<PauseState>(parameter);
}

void GameplayState::OnMoveModeChange() {
  GlobalSettings::SetMode(GlobalSettings::mode() == Mode::FLYING ? Mode::WALKING : Mode::FLYING);
  UpdateMoveModeButtons();
}

void GameplayState::UpdateMoveModeButtons() {
  bool flying = GlobalSettings::mode() == Mode::FLYING;
  connector()->walkModeSprite->Owner().SetActive(flying);
  connector()->flyModeSprite->Owner().SetActive(!flying);
  if (flying)
    connector()->SetButtonVisibility(FALL_BUTTON, true);
  else
    EnableMoveModeChange(true, false);
}

void GameplayState::EnableMoveModeChange(bool enable, bool fallButtonEnable) {
  connector()->SetButtonVisibility(CHANGE_MOVE_MODE, enable);
  connector()->SetButtonVisibility(FALL_BUTTON, fallButtonEnable);
}

void GameplayState::EnableDigAndAdd(bool enable) {
  for (auto button : {ADD_BUTTON, DIG_BUTTON, JUMP_BUTTON, FALL_BUTTON})
    connector()->SetButtonVisibility(button, enable);
}

void GameplayState::SetButtonsVisible(bool mainButtons, bool useButton) {
  GameplayStateConnector& view = *connector();
  for (auto button :
       {DIG_BUTTON, FALL_BUTTON, JUMP_BUTTON, ADD_BUTTON, ROTATE_BUTTON, CHANGE_MOVE_MODE})
    view.SetButtonVisibility(button, mainButtons);
  view.SetButtonVisibility(USE_BUTTON, useButton);
  engine::vec3 scale(mainButtons ? 1.0f : 0.0f);
  view.pauseButton->Owner().SetLocalScale(scale);
  view.analog->Owner().SetLocalScale(scale);
}

void GameplayState::SetReturnButtonActive(bool active, std::function<void()> returnButtonListener) {
  connector()->SetButtonVisibility(RETURN_BUTTON, active);
  connector()->onReturnButtonClicked = std::move(returnButtonListener);
}
void GameplayState::ShowReturnButton(bool show) {
  connector()->SetButtonAvaibility(RETURN_BUTTON, show);
}
void GameplayState::EnableFishingUI(bool enable) {
  connector()->SetButtonAvaibility(FISHING_BUTTON, enable);
}
void GameplayState::EnableUnderwaterUI(bool newState) {
  connector()->SetButtonAvaibility(FALL_BUTTON, newState);
}
void GameplayState::HideUnderwaterOverlay(bool enable) {
  connector()->underwaterOverlay->Owner().SetActive(!enable);
}

void GameplayState::EnableUserMovement() {
  PlayerGraphic* player = PlayerGraphic::controlledPlayerInstance;
  if (!player) return;
  if (auto* movement = player->Owner().GetInParents<Dunmarl::PlayerMovement>())
    movement->EnableMovement(true);
  player->ShowBodyAndLegs(hasToShowBody);
}

void GameplayState::UpdateHeldBlockSprite() {
  if (!Dunmarl::Engine::EngineInstance) return;  // no world
  GameplayStateConnector& view = *connector();
  const Dunmarl::Voxel& block = Dunmarl::Engine::GetVoxelType(Dunmarl::ExampleInventory::HeldBlock);
  if (std::exchange(lastVoxelSet_, block.index) != block.index) view.AnimateAddButton();
  view.addButtonBlockImage->sprite = VoxelSprite::GetVoxelSprite(block);
  view.addButtonBlockImage->SetEnabled(view.addButtonBlockImage->sprite != nullptr);
}

TopNotification* GameplayState::notificationInstance() {
  if (!notification_ && notificationTemplate) {
    auto& canvas = Manager::Get<Common::Managers::CanvasManager>().canvas();
    notification_ = engine::Instantiate(*notificationTemplate, &canvas.Owner())
                        .GetInChildren<TopNotification>(engine::Search::All);
  }
  return notification_;
}

void GameplayState::HideNotificationImmediately() {
  if (notification_) notification_->HideImmediately();
}

void GameplayState::OnResourceGathered(int resourceId) {
  auto* spot = connector() ? connector()->resourceGatherSpot.Get() : nullptr;
  if (spot && Manager::Get<Gameplay::ModelManager>().craftingSettings->IsCraftingEnabled())
    spot->Show(std::make_shared<ResourceGatheredAnimator::ResourceInformation>(resourceId, 0.35f));
  onResourceGathered(resourceId);
}

void GameplayState::OnCraftableGathered(std::uint16_t blockId) {
  auto* spot = connector() ? connector()->resourceGatherSpot.Get() : nullptr;
  if (spot && Manager::Get<Gameplay::ModelManager>().craftingSettings->IsCraftingEnabled())
    spot->Show(std::make_shared<ResourceGatheredAnimator::CraftableInformation>(blockId, 0.35f));
}

void GameplayState::UpdateDevMode() {
  if (Dunmarl::Engine::EditMode) UpdateEditMode();
  if (connector()->fpsCounter)
    connector()->fpsCounter->SetActive(engine::Store::GetInt("debugFpsCounter") == 1);
}

void GameplayState::UpdateEditMode() {
  if (Input::Pressed(engine::Key::E)) OnPause();
  if (Input::Pressed(engine::Key::Q)) SetButtonsVisible(false, false);
  if (GlobalSettings::mode() != Mode::FLYING) GlobalSettings::SetMode(Mode::FLYING);
}

}  // namespace States
