/*
 * Lets other objects hold the player's body and move it along, then puts him back on his feet.
 * Take adds a Grip to the player's list and returns a Hold with a weak pointer to it; the last
 * Grip in the list decides where he is. OnLateFrame updates the place to get off and follows that
 * carrier. Releasing a Hold, Free and the loss of a carrier all end in LetGo, which follows the
 * next newest grip or, with none left, sets him down.
 */
#include "player/movement/carried.h"

#include <algorithm>

#include "engine/bodies/physics.h"
#include "player/cameras/camera_3rd_person.h"
#include "player/input/mouse_look_controller.h"
#include "player/looks/player_graphic.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "screens/play/visits.h"

REGISTER_COMPONENT(Carried)

using Common::Claim;
using engine::vec3;

// The state behind one Hold. The claims last as long as the grip, so no code has to undo them one
// by one. Take fills the first four fields in this order.
struct Carried::Grip {
  engine::Ref<Carried> rider;
  engine::Ref<engine::Object> carrier;
  Manner manner;
  engine::quat lastRotation{engine::NoTurn};  // the carrier's rotation in the last frame
  Claim movementBlock{}, motorCarried{}, firstPerson{}, lockedLook{}, hiddenFigure{};
  Claim busy{States::Visits::busy};

  // The carrier must still exist. `place` is in the carrier's axes if `turns` is set, otherwise in
  // the world's.
  vec3 BodyPosition() const {
    return carrier->Position() + (manner.turns ? carrier->Rotation() * manner.place : manner.place);
  }
};

Carried::Hold::operator bool() const {
  const auto grip = grip_.lock();
  return grip && grip->rider && grip->carrier;
}

void Carried::Hold::LetGo() {
  // Emptying grip_ first makes a second call do nothing. The local pointer keeps the grip and its
  // claims alive until the rider has been moved, so the motor stays off meanwhile.
  const auto grip = std::exchange(grip_, {}).lock();
  if (Carried* rider = grip ? grip->rider.Get() : nullptr) rider->LetGo(grip.get());
}

Carried::Hold Carried::Take(engine::Object& carrier, const Manner& manner) {
  Hold hold;
  auto* rider = Player::get() ? Player::get()->Owner().Get<Carried>() : nullptr;
  if (!rider) return hold;
  auto& movement = Player::get()->Movement();
  movement.Unmount();
  engine::Object& player = rider->Owner();
  // A grip taken while another holds him must not replace this place with a spot in mid-ride.
  if (rider->grips_.empty()) rider->home_ = {player.Position(), player.Angles().y};

  auto grip = std::make_shared<Grip>(Grip{rider, carrier, manner, carrier.Rotation()});
  grip->movementBlock = Claim(movement.movementBlock);
  grip->motorCarried = Claim(player.Get<Dunmarl::CapsuleMotor>()->carried);
  auto* look = player.GetInChildren<GameUI::MouseLookController>();
  auto* view = player.GetInChildren<Camera3rdPerson>();
  if (manner.looksAhead && look) {
    grip->lockedLook = Claim(look->resting);
    look->Owner().SetLocalRotation(engine::NoTurn);
  }
  if (manner.looksAhead && view) grip->firstPerson = Claim(view->needsFirst);
  if (PlayerGraphic* figure = manner.hidden ? Player::Figure() : nullptr)
    grip->hiddenFigure = Claim(figure->hidden);
  rider->grips_.push_back(grip);
  player.SetAngles({0, carrier.Angles().y, 0});
  if (manner.turns) player.SetRotation(carrier.Rotation());
  rider->Follow();
  hold.grip_ = grip;
  return hold;
}

engine::Object* Carried::Carrier() const {
  return grips_.empty() ? nullptr : grips_.back()->carrier.Get();
}
Carried::Manner Carried::Now() const { return grips_.empty() ? Manner() : grips_.back()->manner; }

Dunmarl::Standpoint Carried::PlaceOnFoot() const {
  if (grips_.empty()) return {Owner().Position(), Owner().Angles().y};
  return {Dunmarl::PlaceToStand(home_.position, Owner()), home_.yaw};
}

/// Returns `yaw`, or the closest heading for which the third-person camera has room behind the
/// eyes.
static float YawWithRoomForCamera(vec3 eyes, float yaw) {
  using namespace engine;
  constexpr float Radius = 0.3f, CameraDistance = 3.2f;
  constexpr LayerMask Solid = Layer::Mask(Layer::Terrain) | Layer::Mask(Layer::ChunkExtensions) |
                              Layer::Mask(Layer::Vehicle);
  // Small turns come first: at yaw 90 with a wall behind, it tries 135, then 45. If all eight are
  // blocked, the heading stays.
  for (const float turn : {0.0f, 45.0f, -45.0f, 90.0f, -90.0f, 135.0f, -135.0f, 180.0f}) {
    const vec3 behind = FromEuler({0, yaw + turn, 0}) * -Forward;
    if (!Physics::Sweep(Physics::Sphere{eyes, Radius}, behind, CameraDistance,
                        {Solid, Triggers::Ignored}))
      return yaw + turn;
  }
  return yaw;
}

void Carried::LetGo(const Grip* grip) {
  // Must come before the erasing, as he may get off beside the very carrier that is ending. A
  // destroyed carrier is skipped, which leaves the place noted earlier.
  NoteHome();
  const bool getsOut =
      std::ranges::any_of(grips_, [](const auto& other) { return other->manner.takesAlong; });
  std::erase_if(grips_, [&](const auto& other) { return other.get() == grip || !other->carrier; });
  if (!grips_.empty()) return Follow();
  PlaceFigure();
  Owner().SetPosition(Dunmarl::PlaceToStand(home_.position, Owner()));
  constexpr float Eyes = 0.6f;  // units from the middle of the player's body up to his eyes
  if (getsOut) home_.yaw = YawWithRoomForCamera(Owner().Position() + Eyes * engine::Up, home_.yaw);
  Owner().SetAngles({0, home_.yaw, 0});
}

void Carried::Free() {
  if (grips_.empty()) return;
  NoteHome();
  grips_.clear();
  // The list is empty by now, so this puts him down at once, without looking for camera room.
  LetGo(nullptr);
}

/// Updates where the player will stand when he gets off. That is beside the newest carrier with
/// Manner::takesAlong, such as a vehicle, even while something else holds him.
void Carried::NoteHome() {
  for (const auto& grip : grips_)
    if (const engine::Object* carrier = grip->manner.takesAlong ? grip->carrier.Get() : nullptr)
      home_ = {grip->BodyPosition(), carrier->Angles().y};
}

void Carried::Follow() {
  Grip& grip = *grips_.back();
  if (!grip.carrier) return;
  // Adds just the carrier's turn since the last call, which keeps the player's own turning: when
  // the carrier goes from yaw 10 to 15, a player at 40 goes to 45.
  const engine::quat before = std::exchange(grip.lastRotation, grip.carrier->Rotation());
  if (grip.manner.turns)
    Owner().SetRotation(
        glm::normalize(grip.lastRotation * glm::inverse(before) * Owner().Rotation()));
  Owner().SetPosition(grip.BodyPosition());
  PlaceFigure();
}

void Carried::PlaceFigure() {
  PlayerGraphic* graphic = Player::Figure();
  if (!graphic) return;
  engine::Object& figure = graphic->Owner();
  const engine::Object* carrier = Now().sits ? Carrier() : nullptr;
  if (carrier) {
    // Stored only once, because in later frames the figure is already in its seated position.
    if (!standingOffset_) standingOffset_ = figure.LocalPosition();
    figure.SetRotation(carrier->Rotation());
    figure.SetPosition(carrier->Position() +
                       carrier->Rotation() * (Now().place + *standingOffset_));
  } else if (standingOffset_) {
    figure.SetLocalPosition(*std::exchange(standingOffset_, std::nullopt));
    figure.SetLocalRotation(engine::NoTurn);
  }
}

void Carried::OnLateFrame() {
  if (grips_.empty()) return;
  if (std::ranges::any_of(grips_, [](const auto& grip) { return !grip->carrier; }))
    return LetGo(nullptr);
  NoteHome();
  Follow();
}
