/*
 * Runs the play screen from the first frame in a world until the player leaves it, and implements
 * the free functions through which other code reaches it. BeginPlay loads the settings and makes
 * the screen current; StartState then connects the touch controls and starts the routine that
 * uncovers the world. OpenMenu sets the visible toasts aside and pushes the pause menu on top.
 * While the screen is covered, FreezeState holds a claim on the player's movement; UnfreezeState
 * gives it up and shows the toasts again. Items picked up take a separate path, from the free
 * functions through ShowGathered to the HUD.
 */
#include "play/gameplay_state.h"

#include "crafting/crafting_manager.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/crafting_settings.h"
#include "framework/devtools/developer_mode.h"
#include "framework/managers/game_callbacks.h"
#include "options/global_settings.h"
#include "player/hover/camera_events_sender.h"
#include "player/input/mouse_look_controller.h"
#include "player/input/player_analog_input.h"
#include "player/looks/player_graphic.h"
#include "player/movement/player_movement.h"
#include "player/movement/wait_for_world_load.h"
#include "player/player.h"
#include "player/progress/progress_manager.h"
#include "screens/pause/pause_state.h"
#include "screens/play/controls_for.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"
#include "voxel/core/engine.h"
#include "voxel/stream/chunk_manager.h"
#include "worlds/storage/notices.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

using Common::Managers::CraftingSettings;
using Common::Managers::DeveloperModeBehaviour;
using Common::Managers::GameCallbacksManager;
using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Mode = GlobalSettings::MovingMode;
namespace Input = engine::Input;

REGISTER_COMPONENT(GameplayState)

void GameplayState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto& worlds = Manager::Get<SavedWorldManager>();
  worlds.OnPlayWorld(worlds.GetCurrentWorld().uniqueId);
  ChooseStick();
  DeveloperModeBehaviour::get()->AddOnActivatedCallback("GameplayState", [this] {
    GlobalSettings::SetMode(Mode::FLYING);
    engine::Store::Set("debugFpsCounter", 1);
  });
  Manager::Get<GameCallbacksManager>().GameplayStarted();
  // The cast gives null for a missing parameter or one of another type, and then nothing is saved
  // here. The notice appears only if a save was asked for and failed.
  auto* save = dynamic_cast<ShouldSaveParameter*>(parameter.get());
  if (save && save->shouldSaveWorld && !worlds.SaveWorldAndData()) Notices::NotSaved();
  worlds.CheckIfMakeScreenShoot();
  SetFPSMode(GameMode::Gameplay);
  if (Dunmarl::Engine::ChunkManagerInstance)
    Dunmarl::Engine::ChunkManagerInstance->StartChunkSpawning();
  StartRoutine(RevealWorld());
  // OnPause(bool) ignores a pause that comes before this screen is the current one, so that case
  // is caught here.
  if (engine::Loop::Paused()) OpenMenu();  // the window isn't in focus
}

engine::Routine GameplayState::RevealWorld() {
  // The loading cover stays for MaxWait seconds at most, and then fades out in FadeTime seconds.
  constexpr double MaxWait = 4, FadeTime = 0.35;
  engine::Ref<engine::CanvasGroup> cover = connector()->loadingInjector;
  // Without a player there is no ground to wait for, so the cover may go at once.
  auto ready = [] {
    const Player* player = Player::get();
    return !player || WaitForWorldLoad::IsOverAt(player->Owner().Position());
  };
  using engine::Clock::SinceStart;
  double start = SinceStart();
  // At least one frame passes before the first check, even if the ground is already loaded.
  do co_await engine::NextFrame();
  while (!ready() && SinceStart() < start + MaxWait);
  // From here on, `start` is the beginning of the fade, no longer that of the wait.
  start = SinceStart();
  while (cover && cover->alpha > 0) {
    // After 0.07 seconds alpha is 1 - 0.07 / 0.35 = 0.8. After 0.35 seconds it is zero or less,
    // which ends the loop. The cover is tested again after each frame because it may be gone by
    // then.
    cover->alpha = 1 - static_cast<float>((SinceStart() - start) / FadeTime);
    co_await engine::NextFrame();
  }
  if (cover) cover->Owner().SetActive(false);
}

void GameplayState::ChooseStick() {
  GameplayStateConnector& view = *connector();
  // Picks the stick to use, its button, and the stick to hide. The hidden one may be missing from
  // the layout, but the chosen stick and button must exist if the scene has a CameraEventsSender,
  // since they are dereferenced below.
  auto [stick, button, other] =
      useMoveArrowsAndroid
          ? std::tuple(view.moveArrowsAnalog, view.moveArrowsAnalogButton, view.analog)
          : std::tuple(view.analog, view.analogButton, view.moveArrowsAnalog);
  if (other) other->Owner().SetActive(false);
  if (auto* sender = engine::FindFirst<CameraEventsSender>()) {
    sender->allowedActions = customHoverActions;
    sender->survival = hasSurvival();
    sender->InitializeWithConnector(view, *stick, *button);
  }
  if (auto* look = engine::FindFirst<GameUI::MouseLookController>()) look->SetConnector(view);
  // A layout without the survival stick leaves the aim alone. One that has it must have the attack
  // button too.
  if (auto* aim = engine::FindFirst<Gameplay::PlayerAnalogInput>(); aim && view.survivalAnalog)
    aim->SetAnalog(*view.survivalAnalog, *view.attackButton);
}

void GameplayState::UpdateState() {
  PellmorScreen::UpdateState();
  if (Dunmarl::Engine::EditMode) UpdateEditMode();
}

World GameplayState::world() const {
  // The world keeps running and stays drawn under this screen. The mouse is caught unless the
  // player uses touch, where it has nothing to steer.
  return {.goesOn = true,
          .mouseCaught = ControlsFor::InUse() != ControlsFor::Hands::Touch,
          .drawn = true};
}

void GameplayState::FreezeState() {
  if (connector()->resourceGatherSpot) connector()->resourceGatherSpot->HideImmediately();
  if (Manager::Contains<ProgressManager>())
    Manager::Get<ProgressManager>().HideLevelUpNotificationImmediately();
  // The claim lasts until EnableUserMovement releases it, so the player can't walk while another
  // screen is on top.
  if (Player* player = Player::get())
    playerRests_ = Common::Claim(player->Movement().movementBlock);
  PellmorScreen::FreezeState();
}

void GameplayState::UnfreezeState() {
  // The exchange empties the member before the loop starts, so a toast postponed meanwhile goes
  // into a new list and doesn't disturb this one.
  for (auto& toast : std::exchange(postponedToasts_, {}))
    Manager::Get<ToastManager>().toasterInstance()->Show(std::move(toast));
  EnableUserMovement();
  GlobalSettings::LoadSettings();
  PellmorScreen::UnfreezeState();
  // Hides the cover at once, even if the menu was opened before RevealWorld had finished its fade.
  connector()->loadingInjector->Owner().SetActive(false);
  SetFPSMode(GameMode::Gameplay);
}

void GameplayState::FinishState() {
  postponedToasts_.clear();
  hiddenByDeveloper_.clear();
  PellmorScreen::FinishState();
}

void GameplayState::OnPause(const std::string& panel, std::uint16_t blockCaused) {
  auto parameter = std::make_shared<PauseStateStartParameter>();
  parameter->canSave = parameter->allowTimeChange = parameter->allowMoveModeChange = true;
  parameter->categoryToOpen = panel;
  parameter->blockCaused = blockCaused;
  Manager::Get<StateMachineManager>().PushState<PauseState>(parameter);
}

// Appends to the list, so messages from an earlier call are kept, in order, until UnfreezeState
// shows them.
void GameplayState::PostponeToasts() {
  auto* toast =
      Manager::Contains<ToastManager>() ? Manager::Get<ToastManager>().toasterInstance() : nullptr;
  if (!toast) return;
  for (auto& message : toast->Postpone()) postponedToasts_.push_back(std::move(message));
}

// Only a pause opens the menu; its end doesn't close it, so the player resumes by hand. If another
// screen is already on top, nothing happens.
void GameplayState::OnPause(bool paused) {
  if (paused && Manager::Get<StateMachineManager>().currentState() == this) OpenMenu();
}

// The list is also the switch: empty means that the HUD is shown, and clearing it brings the
// hidden elements back.
void GameplayState::DevHideUI() {
  if (hiddenByDeveloper_.empty())
    hiddenByDeveloper_ = connector()->HideUI(false);
  else
    hiddenByDeveloper_.clear();
}

void GameplayState::EnableUserMovement() {
  playerRests_.Release();
  if (PlayerGraphic* player = Player::Figure()) player->ShowBodyAndLegs(hasToShowBody);
}

void GameplayState::OnResourceGathered(int resourceId) {
  ShowGathered(std::make_shared<ResourceGatheredAnimator::ResourceInformation>(resourceId, 0.35f));
}
void GameplayState::OnCraftableGathered(int craftableId) {
  ShowGathered(
      std::make_shared<ResourceGatheredAnimator::CraftableInformation>(craftableId, 0.35f));
}
void GameplayState::ShowGathered(TopNotification::Information thing) {
  auto* spot = connector() ? connector()->resourceGatherSpot.Get() : nullptr;
  if (spot && Gameplay::ModelManager::Of<CraftingSettings>().IsCraftingEnabled())
    spot->Show(std::move(thing));
}

void GameplayState::UpdateEditMode() {
  if (Input::Pressed(engine::Key::E)) OpenMenu();
  if (Input::Pressed(engine::Key::Q)) DevHideUI();
  const Player* player = Player::get();
  if (player && Input::Pressed(engine::Key::Backspace) && Manager::Contains<CraftingManager>())
    Manager::Get<CraftingManager>().SpawnRandomResource(player->Owner().Position(), true);
  // Checked on each update, so in edit mode a change to another way of moving lasts until the next
  // one at most.
  if (GlobalSettings::mode() != Mode::FLYING) GlobalSettings::SetMode(Mode::FLYING);
}

// The functions of screens/play/play.h

void BeginPlay(const StartParameterPtr& parameter) {
  // The settings come first, so that the screen starts with them.
  GlobalSettings::LoadSettings();
  Manager::Get<StateMachineManager>().SetState<GameplayState>(parameter);
}
bool IsPlaying() { return Manager::Get<StateMachineManager>().IsCurrentStateA<GameplayState>(); }
// Stays true while the pause menu or another screen covers play, when IsPlaying is false.
bool IsWorldOpen() {
  return Manager::Get<StateMachineManager>().IsStacked(engine::Type::Of<GameplayState>());
}
bool AreStartupWindowsSuppressed() {
  // Looks for the screen among the state machine's children, not on the stack. If there is none,
  // the windows aren't suppressed.
  const auto* screen =
      Manager::Get<StateMachineManager>().Owner().GetInChildren<GameplayState>(engine::Search::All);
  return screen && screen->supressAllStartupWindows;
}
void ReturnToPlay() { Manager::Get<StateMachineManager>().PopStatesUntil<GameplayState>(); }
void OpenMenu(const std::string& panel, std::uint16_t blockCaused) {
  auto& play = Manager::Get<StateMachineManager>().GetStateInstance<GameplayState>();
  // Must come before the push, or the toasts would still be showing over the menu.
  play.PostponeToasts();
  play.OnPause(panel, blockCaused);
}
void OnResourceGathered(int resourceId) {
  if (auto* screen = engine::FindFirst<GameplayState>()) screen->OnResourceGathered(resourceId);
}
void OnCraftableGathered(int craftableId) {
  if (auto* screen = engine::FindFirst<GameplayState>()) screen->OnCraftableGathered(craftableId);
}

}  // namespace States
