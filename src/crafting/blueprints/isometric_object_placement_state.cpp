/*
 * Runs the placement screen: StartState takes over the object, connects the buttons and swaps the
 * player's camera for an orbiting one, UpdateState moves the object, and FinishState undoes all of
 * this. Accepting and cancelling both leave through ReturnToPlay, so the cleanup is in FinishState
 * alone. Accepting places the building first and then turns the player's view towards it.
 */
#include "crafting/blueprints/isometric_object_placement_state.h"

#include "common/scene/camera_handle.h"
#include "engine/input/input.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "player/input/mouse_look_controller.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "screens/play/controls_for.h"
#include "screens/play/play.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/popups/toast_manager.h"

namespace States {

REGISTER_COMPONENT(IsometricObjectPlacementState)
REGISTER_COMPONENT(IsometricObjectPlacementStateConnector)

using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Gameplay::Audio::GameSound, Gameplay::Audio::MixersManager;
using Popup = GenericPopupStateStartParameter;

void IsometricObjectPlacementState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  // The cast is to a reference, so a parameter of another type throws std::bad_cast instead of
  // giving null.
  const auto& given = dynamic_cast<IsometricObjectPlacementStateStartParameter&>(*parameter);
  placedObject_ = given.obj;
  auto& view = *connector();
  view.title->text = given.title;
  analogInput_.emplace(*view.analog, *view.analogButton);
  view.acceptButton->clicked.Add(*this, [this] { OnAcceptPlacement(); });
  view.backButton->clicked.Add(*this, [this] { OnCancel(); });
  view.rotateButton->clicked.Add(*this, [this] { OnRotate(); });

  // The longest side sets the camera's height, so the object must have its blueprint by now. With
  // the camera's default settings, a building of 5 x 8 x 6 cells gives 8, which is half of 16, and
  // so a height halfway between 5 and 15, which is 10.
  const engine::vec3 size = placedObject_->GetBounds().size;
  cam_ = engine::Instantiate(*cameraTemplate).GetInChildren<IsometricCamera>();
  cam_->Init(*view.dragButton, placedObject_->Owner(), std::max({size.x, size.y, size.z}));
  placedObject_->SetCamera(cam_->Owner());
  if ((playersCamera_ = CameraHandle::Main())) {
    // The sign flips because the orbit angle tells where the camera stands, not where it looks. A
    // player who faces +x has a yaw of 90; the camera must then stand on the -x side, at -90, to
    // look the same way.
    cam_->LookFrom(-playersCamera_->Owner().Angles().y);
    playersCamera_->SetEnabled(false);
  }
  if (PlayerGraphic* player = Player::Figure()) playerHidden_ = Common::Claim(player->hidden);

  distanceBarrier_ = engine::Instantiate(*distanceBarrierTemplate);
  // The barrier stays at the object's starting point while the object moves, so that it marks a
  // fixed limit.
  distanceBarrier_->SetPosition(placedObject_->Owner().Position());
  distanceBarrier_->SetLocalScale(engine::vec3(IsometricPlaceableObject::MAX_DISTANCE_FROM_PLAYER));
}

void IsometricObjectPlacementState::UpdateState() {
  PellmorScreen::UpdateState();
  engine::vec2 input(engine::Input::Horizontal(), engine::Input::Vertical());
  const engine::vec2 stick = analogInput_->CalculatePosition();
  // A touched stick replaces the keys even when it is centred; the two are never added.
  if (analogInput_->IsTouching()) input = stick;
  // Two keys at once give (1, 1), of length 1.41, which becomes (0.71, 0.71), so diagonal movement
  // is no faster. Shorter input is kept, so a slight push of the stick stays slight.
  if (const float length = glm::length(input); length > 1) input /= length;
  placedObject_->Move(input, cam_->Owner());
}

void IsometricObjectPlacementState::FinishState() {
  // The camera component may sit on a child of its template's instance, so the whole instance is
  // destroyed from its root. The placed object goes too, even after it was accepted.
  for (engine::Object* object : {placedObject_ ? &placedObject_->Owner() : nullptr,
                                 cam_ ? &cam_->Owner().Root() : nullptr, distanceBarrier_.Get()})
    engine::Destroy(object);
  if (playersCamera_) playersCamera_->SetEnabled(true);
  playerHidden_.Release();
  PellmorScreen::FinishState();
}

/// Turns the player's view to the middle of the building's floor, which may be up on a hill. If he
/// stands in the site, he goes on looking ahead.
static void LookAtSite(const engine::Bounds& site) {
  constexpr float PitchInside = -20;
  const Player* player = Player::get();
  auto* look = player ? player->Owner().GetInChildren<GameUI::MouseLookController>() : nullptr;
  if (!look) return;
  const engine::vec3 eyes = look->Owner().Position();
  const engine::vec3 floor(site.center.x, site.Min().y + 1, site.center.z), offset = floor - eyes;
  // The eyes' own height is left out of this test: a player above or below the building also
  // counts as inside.
  const bool isInside = site.Contains({eyes.x, site.center.y, eyes.z});
  const float yaw = glm::degrees(std::atan2(offset.x, offset.z)) - player->Owner().Angles().y;
  const float pitch = glm::degrees(std::asin(look->Owner().Forward().y));
  const float pitchToFloor = glm::degrees(std::asin(engine::Normalized(offset).y));
  // Turn gets differences from the current view, not absolute angles. The remainder picks the
  // shorter way round: from a yaw of 170 to -170 the difference is -340, which becomes 20. Inside
  // the site, a player who looks 10 degrees up is turned by -30, to end at -20.
  look->Turn({isInside ? 0 : std::remainder(yaw, 360.0f),
              (isInside ? PitchInside : pitchToFloor) - pitch});
}

void IsometricObjectPlacementState::OnAcceptPlacement() {
  auto toast = [](const char* key, const char* english) {
    Manager::Get<ToastManager>().ShowToast(
        Common::Managers::TranslationsManager::GetText(key, english), 3);
  };
  if (!placedObject_->IsSiteFree())
    return toast("blueprint.blocked", "Something that was built here is in the way.");
  // The bounds are copied now because leaving the screen destroys the object, and LookAtSite still
  // needs them.
  const engine::Bounds site = placedObject_->GetBounds();
  // If the object refuses to be placed, the screen stays open and the player can go on moving it.
  if (!placedObject_->OnPlace()) return;
  MixersManager::Play(GameSound::BLOCK_PLACE);
  ReturnToPlay();
  LookAtSite(site);
  if (ControlsFor::InUse() == ControlsFor::Hands::Touch)
    toast("blueprint.placed", "Go there, and hold the button with the block to build it!");
  else
    toast("blueprint.placed.mouse", "Go there, and hold the right mouse button to build it!");
}

void IsometricObjectPlacementState::OnRotate() {
  MixersManager::Play(GameSound::BUTTON_CLICK);
  placedObject_->OnRotate();
}

void IsometricObjectPlacementState::OnCancel() {
  auto question = std::make_shared<Popup>();
  question->configureMessage =
      Popup::Text("leave.blueprint", "Do you want to cancel blueprint placement?");
  question->configureLeftButton = Popup::Button("date.no", "No");
  // Only this button has an action. After "No" the object is still where it was, and placement
  // goes on.
  question->configureRightButton = Popup::Button("date.yes", "Yes", [] { ReturnToPlay(); });
  Manager::Get<StateMachineManager>().PushState<GenericPopupState>(question);
}

}  // namespace States
