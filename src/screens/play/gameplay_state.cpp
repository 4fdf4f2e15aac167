/*
 * Runs the play screen from start to finish: it wires the HUD's buttons to its own methods, starts
 * the world's chunks and uncovers the world once the ground is there. StartState and UnfreezeState
 * set the clock to 1 and catch the mouse; FreezeState and FinishState stop the clock and release
 * it. Menus are opened through OpenMenu, which pushes the pause state over this one. Many of the
 * methods that change the HUD test the connector first, because other features may call them while
 * the screen is closed.
 */
#include "screens/play/gameplay_state.h"

#include "common/scene/camera_handle.h"
#include "crafting/crafting_settings.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/devtools/developer_mode.h"
#include "framework/managers/game_callbacks.h"
#include "options/global_settings.h"
#include "player/hover/camera_events_sender.h"
#include "player/input/mouse_look_controller.h"
#include "player/inventory/voxel_sprite.h"
#include "player/looks/player_graphic.h"
#include "player/movement/player_movement.h"
#include "player/progress/progress_manager.h"
#include "screens/pause/pause_state.h"
#include "screens/play/controls_for.h"
#include "sky/sun_controller.h"
#include "voxel/core/engine.h"
#include "voxel/stream/chunk_manager.h"
#include "worlds/storage/notices.h"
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

namespace {
constexpr int BlocksPanel = 0, CollectionsPanel = 5, HospitalPanel = 9;  // of the pause menu
}

// Finds the player through the main camera, so the result is null if there is no camera or if it
// has no PlayerMovement above it.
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
  // FreezeState and FinishState leave the clock at 0, so a newly started screen has to set it
  // running again.
  engine::Clock::SetScale(1);
  GameplayStateConnector& view = *connector();
  view.onPauseButtonClicked = [this] { OnPause(); };
  view.onBlocksButtonClicked = [this] { OnBlocks(); };
  view.onMoveModeChangeButtonClicked = [this] { OnMoveModeChange(); };
  view.SetButtonVisibility(ATTACK_BUTTON, false);  // until there is a fight
  UpdateMoveModeButtons();
  UpdateHeldBlockSprite();
  auto& worlds = Manager::Get<SavedWorldManager>();
  worlds.OnPlayWorld(worlds.GetCurrentWorld().uniqueId);
  ChooseStick();
  UpdateDevMode();
  DeveloperModeBehaviour::get()->AddOnActivatedCallback("GameplayState", [this] {
    // OnMoveModeChange toggles, so without this test a player who already flies would be put back
    // to walking.
    if (GlobalSettings::mode() != Mode::FLYING) OnMoveModeChange();
    engine::Store::Set("debugFpsCounter", 1);
  });
  Manager::Get<GameCallbacksManager>().GameplayStarted();
  // The cast gives null for a missing parameter or one of another type, and then nothing is saved.
  // A save that was asked for and fails is reported to the player.
  auto* save = dynamic_cast<ShouldSaveParameter*>(parameter.get());
  if (save && save->shouldSaveWorld && !worlds.SaveWorldAndData()) Notices::NotSaved();
  worlds.CheckIfMakeScreenShoot();
  SetFPSMode(GameMode::Gameplay);
  if (Dunmarl::Engine::ChunkManagerInstance)
    Dunmarl::Engine::ChunkManagerInstance->StartChunkSpawning();
  StartRoutine(RevealWorld());
  Input::CatchMouse(true);
  // Comes last, so that the menu opens over a screen that is fully set up, and the mouse isn't
  // caught again after the menu has opened.
  if (engine::Loop::Paused()) OnPause();  // the player is elsewhere
}

// Runs over many frames in two steps: it waits up to 4 s for the ground, and then fades the cover
// out in 0.35 s. After the longest wait the world is shown whether it is ready or not.
engine::Routine GameplayState::RevealWorld() {
  constexpr double LongestWait = 4, FadeSeconds = 0.35;
  // The cover can be destroyed while the routine waits, so it is held as a Ref and tested again
  // after each wait.
  engine::Ref<engine::CanvasGroup> cover = connector()->loadingInjector;
  auto ready = [this] {
    auto* movement = playerMovement();
    auto* chunks = Dunmarl::Engine::ChunkManagerInstance.Get();
    // Without a player or a chunk manager there is nothing to wait for, so the cover doesn't stay
    // for the full 4 s.
    if (!movement || !chunks) return true;
    // The chunk at the player's position must exist and no longer be Fresh, and the manager must
    // have finished spawning.
    auto* around = Dunmarl::Engine::PositionToChunk(movement->Owner().Position());
    return around && !around->Fresh && !chunks->SpawningChunks();
  };
  using engine::Clock::SinceStart;
  double start = SinceStart();
  // At least one frame passes before the first test.
  do co_await engine::NextFrame();
  while (!ready() && SinceStart() < start + LongestWait);
  start = SinceStart();
  while (cover && cover->alpha > 0) {
    // Follows the clock and not the number of frames: 0.175 s after the start of the fade alpha is
    // 0.5. From 0.35 s on it is 0 or less, which ends the loop.
    cover->alpha = 1 - static_cast<float>((SinceStart() - start) / FadeSeconds);
    co_await engine::NextFrame();
  }
  if (cover) cover->Owner().SetActive(false);
}

// Picks one of the two stick styles, switches the other off, and passes the chosen one to the
// camera's event sender. StartState is the only caller, so a later change of
// `useMoveArrowsAndroid` has no effect on a running screen.
void GameplayState::ChooseStick() {
  GameplayStateConnector& view = *connector();
  auto [stick, button, other] =
      useMoveArrowsAndroid
          ? std::tuple(view.moveArrowsAnalog, view.moveArrowsAnalogButton, view.analog)
          : std::tuple(view.analog, view.analogButton, view.moveArrowsAnalog);
  if (other) other->Owner().SetActive(false);
  // Stick and button are dereferenced without a test, as the connector declares all four of them
  // REQUIRED.
  if (auto* sender = engine::FindFirst<CameraEventsSender>())
    sender->InitializeWithConnector(view, *stick, *button);
  if (auto* look = engine::FindFirst<GameUI::MouseLookController>()) look->SetConnector(view);
}

// While touch is in use the mouse is released on each update. Once the player is back at the
// mouse, a left or right click catches it again.
void GameplayState::UpdateState() {
  PellmorScreen::UpdateState();
  if (Dunmarl::Engine::EditMode) UpdateEditMode();
  // The click that catches the mouse does nothing else.
  if (ControlsFor::InUse() == ControlsFor::Hands::Touch)
    Input::CatchMouse(false);
  else if (Input::Pressed(engine::MouseButton::Left) || Input::Pressed(engine::MouseButton::Right))
    Input::CatchMouse(true);
}

void GameplayState::FreezeState() {
  // A scale of 0 is also what makes FPSDisplay clear its text.
  engine::Clock::SetScale(0);
  Input::CatchMouse(false);
  if (connector()->resourceGatherSpot) connector()->resourceGatherSpot->HideImmediately();
  // Get is called only if the manager exists.
  if (Manager::Contains<ProgressManager>())
    Manager::Get<ProgressManager>().HideLevelUpNotificationImmediately();
  if (auto* movement = playerMovement()) movement->EnableMovement(false);
  PellmorScreen::FreezeState();
}

void GameplayState::UnfreezeState() {
  engine::Clock::SetScale(1);
  // The player may have picked another block in the menu.
  UpdateHeldBlockSprite();
  EnableUserMovement();
  UpdateDevMode();
  GlobalSettings::LoadSettings();
  PellmorScreen::UnfreezeState();
  // The menu may have been opened while RevealWorld was still waiting or fading. The cover goes at
  // once here, whatever that routine has reached.
  connector()->loadingInjector->Owner().SetActive(false);
  SetFPSMode(GameMode::Gameplay);
  Input::CatchMouse(true);
}

void GameplayState::FinishState() {
  engine::Clock::SetScale(0);
  PellmorScreen::FinishState();
  Input::CatchMouse(false);
}

// Collections win over the hospital if both are enabled. With neither, no panel is named and the
// pause menu chooses.
void GameplayState::OnPause() {
  const auto& menu = Manager::Get<StateMachineManager>().GetStateInstance<PauseState>();
  if (menu.enableCollections)
    OpenMenu(CollectionsPanel);
  else if (menu.enableHostpitalUpgrades)
    OpenMenu(HospitalPanel);
  else
    OpenMenu({});
}

void GameplayState::OnPause(bool paused) {
  // If another screen already lies over this one, no pause menu is pushed on top of it.
  if (paused && Manager::Get<StateMachineManager>().currentState() == this) OnPause();
}

void GameplayState::OnBlocks() { OpenMenu(BlocksPanel); }

// An empty `panel` means no choice. It can't be expressed as 0, because that is the number of the
// blocks panel.
void GameplayState::OpenMenu(std::optional<int> panel) {
  auto parameter = std::make_shared<PauseStateStartParameter>();
  parameter->canSave = parameter->allowTimeChange = parameter->allowMoveModeChange = true;
  parameter->categoryToOpen = panel;
  Manager::Get<StateMachineManager>().PushState<PauseState>(parameter);
}

void GameplayState::OnMoveModeChange() {
  // Any mode other than FLYING changes to FLYING, and FLYING changes to WALKING.
  GlobalSettings::SetMode(GlobalSettings::mode() == Mode::FLYING ? Mode::WALKING : Mode::FLYING);
  UpdateMoveModeButtons();
}

void GameplayState::UpdateMoveModeButtons() {
  if (!connector()) return;
  bool flying = GlobalSettings::mode() == Mode::FLYING;
  // The picture shows the mode that a press leads to, not the present one: a flying player sees
  // the walking picture.
  connector()->walkModeSprite->Owner().SetActive(flying);
  connector()->flyModeSprite->Owner().SetActive(!flying);
  if (flying)
    SetVisible({FALL_BUTTON}, true);
  else
    EnableMoveModeChange(true, false);
}

void GameplayState::SetVisible(Buttons buttons, bool visible) {
  if (!connector()) return;
  for (auto button : buttons) connector()->SetButtonVisibility(button, visible);
}
void GameplayState::SetAvailable(GameplayActionButton button, bool available) {
  if (connector()) connector()->SetButtonAvaibility(button, available);
}

void GameplayState::EnableMoveModeChange(bool enable, bool fallButtonEnable) {
  SetVisible({CHANGE_MOVE_MODE}, enable);
  SetVisible({FALL_BUTTON}, fallButtonEnable);
}
void GameplayState::EnableDigAndAdd(bool enable) {
  SetVisible({ADD_BUTTON, DIG_BUTTON, JUMP_BUTTON, FALL_BUTTON}, enable);
}

void GameplayState::SetButtonsVisible(bool mainButtons, bool useButton) {
  if (!connector()) return;
  SetVisible({DIG_BUTTON, FALL_BUTTON, JUMP_BUTTON, ADD_BUTTON, ROTATE_BUTTON, CHANGE_MOVE_MODE},
             mainButtons);
  SetVisible({USE_BUTTON}, useButton);
  // These three have no entry in GameplayActionButton, so they are scaled to 0 instead. Their
  // objects stay active.
  engine::vec3 scale(mainButtons ? 1.0f : 0.0f);
  GameplayStateConnector& view = *connector();
  view.pauseButton->Owner().SetLocalScale(scale);
  view.blocksButton->Owner().SetLocalScale(scale);
  view.analog->Owner().SetLocalScale(scale);
}

void GameplayState::SetReturnButtonActive(bool active, std::function<void()> returnButtonListener) {
  SetVisible({RETURN_BUTTON}, active);
  // The listener is replaced even if `active` is false, so an empty function removes the earlier
  // one.
  if (connector()) connector()->onReturnButtonClicked = std::move(returnButtonListener);
}
void GameplayState::ShowReturnButton(bool show) { SetAvailable(RETURN_BUTTON, show); }
void GameplayState::EnableFishingUI(bool enable) { SetAvailable(FISHING_BUTTON, enable); }
void GameplayState::EnableUnderwaterUI(bool newState) { SetAvailable(FALL_BUTTON, newState); }
// The parameter has the opposite sense to those above: true switches the overlay off.
void GameplayState::HideUnderwaterOverlay(bool enable) {
  if (connector()) connector()->underwaterOverlay->Owner().SetActive(!enable);
}

// Undoes the EnableMovement(false) of FreezeState, but finds the movement through the controlled
// player and not through the camera. The body is updated even if no movement is found.
void GameplayState::EnableUserMovement() {
  PlayerGraphic* player = PlayerGraphic::controlledPlayerInstance;
  if (!player) return;
  if (auto* movement = player->Owner().GetInParents<Dunmarl::PlayerMovement>())
    movement->EnableMovement(true);
  player->ShowBodyAndLegs(hasToShowBody);
}

void GameplayState::UpdateHeldBlockSprite() {
  if (!connector() || !Dunmarl::Engine::EngineInstance) return;  // no world
  // Declared outside the guarded function: if that ends early, the icon is still null and
  // ShowHeldBlock is called with it.
  std::shared_ptr<engine::Sprite> icon;
  engine::Guarded(
      [&] {
        const auto& block = Dunmarl::Engine::GetVoxelType(Dunmarl::ExampleInventory::HeldBlock);
        // The exchange stores the new index and compares the old one, so the button moves only
        // when the block changes: going from 1 to 7 animates it once, and further calls with 7
        // don't. As the field starts at 1, block 1 causes no animation at first.
        if (std::exchange(lastVoxelSet_, block.index) != block.index)
          connector()->AnimateAddButton();
        icon = VoxelSprite::GetVoxelSprite(block);
      },
      "Exception held block");
  connector()->ShowHeldBlock(icon);
}

void GameplayState::OnResourceGathered(int resourceId) {
  ShowGathered(std::make_shared<ResourceGatheredAnimator::ResourceInformation>(resourceId, 0.35f));
  // The event is raised even if nothing could be shown. Craftables have no such event.
  onResourceGathered(resourceId);
}
void GameplayState::OnCraftableGathered(std::uint16_t blockId) {
  ShowGathered(std::make_shared<ResourceGatheredAnimator::CraftableInformation>(blockId, 0.35f));
}
void GameplayState::ShowGathered(TopNotification::Information thing) {
  auto* spot = connector() ? connector()->resourceGatherSpot.Get() : nullptr;
  // The spot is tested first, so the model manager isn't needed when there is no place to show
  // anything.
  if (spot && Manager::Get<Gameplay::ModelManager>().craftingSettings->IsCraftingEnabled())
    spot->Show(std::move(thing));
}

// Called at the start and after a menu, not on each frame. It needs an open connector.
void GameplayState::UpdateDevMode() {
  if (Dunmarl::Engine::EditMode) UpdateEditMode();
  if (connector()->fpsCounter)
    connector()->fpsCounter->SetActive(engine::Store::GetInt("debugFpsCounter") == 1);
}

// UpdateState calls this on each update in edit mode, both to catch the key presses and to put the
// player back to flying if anything has changed the mode.
void GameplayState::UpdateEditMode() {
  if (Input::Pressed(engine::Key::E)) OnPause();
  if (Input::Pressed(engine::Key::Q)) DevHideUI();
  if (GlobalSettings::mode() != Mode::FLYING) GlobalSettings::SetMode(Mode::FLYING);
}

}  // namespace States
