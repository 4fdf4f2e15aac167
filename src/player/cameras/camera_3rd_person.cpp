#include "player/cameras/camera_3rd_person.h"

#include "engine/bodies/body.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "player/cameras/camera_nearby_ground_check.h"
#include "player/looks/player_graphic.h"
#include "player/movement/carried.h"
#include "player/movement/underwater_view.h"
#include "player/player.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(Camera3rdPerson)

using engine::vec3;

namespace {
bool choseFirst = false;  // whether the player chose first person since the game started
const engine::LoopStep reset(engine::Phase::Reset, [] { choseFirst = false; });

constexpr float ZoomInSpeed = 12;  // a rate per second; zooming out uses camSpeed instead
constexpr float Neck = 0.5f;       // the distance from the eyes down to the neck
// Height offsets that are tried when something is right behind the player. The lower one looks from
// below branches, the upper one from above the edge of a pit.
constexpr float BelowBranches = -0.9f, OutOfAPit = 0.9f;

/// Returns the vehicle, mount or seat that carries the player, or null.
const engine::Object* CarrierOfPlayer() {
  const Player* player = Player::get();
  const engine::Object* seat = player ? player->Carrier() : nullptr;
  const auto* vehicle = seat ? seat->GetInParents<engine::Body>() : nullptr;
  return vehicle ? &vehicle->Owner() : seat;
}

/// What the camera doesn't look through. It ignores what carries the player and, while he drives,
/// all other vehicles: the cars of his train are always right behind him.
engine::Physics::Filter Opaque() {
  using namespace engine;
  const Object* carrier = CarrierOfPlayer();
  LayerMask layers =
      Layer::Mask(Layer::Terrain) | Layer::Mask(Layer::ChunkExtensions) | Layer::Mask(Layer::Doors);
  if (!carrier || carrier->Layer() != Layer::Vehicle) layers |= Layer::Mask(Layer::Vehicle);
  return {layers, Triggers::Ignored, carrier};
}

/// Returns the fraction of `offset` that a sphere of the radius `room` can move before it hits
/// something solid.
float FreeFraction(vec3 from, vec3 offset, float room) {
  using namespace engine;
  float length = glm::length(offset);
  if (length < 1e-3f) return 1;
  auto hit = Physics::Sweep(Physics::Sphere{from, room}, offset, length, Opaque());
  return hit ? hit->distance / length : 1;
}

/// Returns the fraction of `back` at which the camera should be. It zooms in early when something
/// solid is close to its left or right, so that it doesn't jump when that thing comes between it
/// and the player. Along a wall it still stays some distance behind him.
float ComfortableFraction(vec3 shoulder, vec3 back, engine::quat look) {
  constexpr float MinAlongWall = 0.5f;
  const float free = FreeFraction(shoulder, back, 0.15f);
  float comfortable = free;
  for (float side : {-0.9f, 0.9f})
    comfortable =
        std::min(comfortable, FreeFraction(shoulder, back + look * vec3(side, 0, 0), 0.15f));
  return std::max(comfortable, std::min(free, MinAlongWall));
}

/// Returns the fraction of `back` that the camera can move and still see the player's head over a
/// low wall or the edge of a pit.
float FractionWithHeadInView(vec3 eyes, vec3 shoulder, vec3 back) {
  const vec3 head = eyes - vec3(0, Neck, 0);
  return FreeFraction(head, shoulder + back - head, 0.1f);
}

/// Returns the position of the eyes moved up or down by `height`, or by less under a low ceiling.
vec3 RaiseEyes(vec3 eyes, float height) {
  const vec3 neck = eyes - vec3(0, Neck, 0), up(0, Neck + height, 0);
  return neck + up * FreeFraction(neck, up, 0.2f);
}

/// Whether the camera can be at the position without looking into a block or a vehicle.
bool HasRoomForCamera(vec3 position) {
  using namespace engine;
  return Physics::Overlap(Physics::Sphere{position, 0.15f}, Opaque()).empty();
}

/// Eases `fraction` towards `wanted`, and keeps it below `free`.
void Ease(float& fraction, float free, float wanted, float speed) {
  fraction += (wanted - fraction) * (1 - std::exp(-speed * engine::Clock::Delta()));
  fraction = std::min(fraction, free);
}
}  // namespace

void Camera3rdPerson::OnStart() {
  eyes_ = Owner().Parent();
  nearbyCheck_ = Owner().GetInChildren<CameraNearbyGroundCheck>();
  SetFirst(bool(needsFirst));
  sidewaysFraction_ = backFraction_ = first_ ? 0 : 1;
  offset_ = cameraPosition;
}

void Camera3rdPerson::SetFirst(bool first) { first_ = first || choseFirst; }

void Camera3rdPerson::OnFrame() {
  if (!engine::Input::Pressed(engine::Key::V) || engine::Clock::Scale() <= 0) return;
  first_ = !first_;
  if (!needsFirst) choseFirst = first_;
}

vec3 Camera3rdPerson::WantedOffset() const {
  if (cameraFollower)
    return glm::inverse(cameraFollower->Rotation()) *
           (cameraFollower->Position() - eyes_->Position());
  const auto* carried = Owner().GetInParents<Carried>();
  return carried ? carried->Now().seenFrom.value_or(cameraPosition) : cameraPosition;
}

void Camera3rdPerson::OnLateFrame() {
  ShowCreatures();
  if (!eyes_ || Owner().Parent() != eyes_) return;
  const auto* carried = Owner().GetInParents<Carried>();
  offset_ += (WantedOffset() - offset_) * (1 - std::exp(-camSpeed * engine::Clock::Delta()));
  engine::quat look = eyes_->Rotation();
  // The camera moves sideways from the eyes first and then straight back, so that it looks past the
  // player's body.
  const vec3 straightBack = look * vec3(0, 0, offset_.z);
  clearWay_ = first_ || cameraFollower ? Way{} : ClearWay(straightBack);
  way_.MoveTowards(clearWay_, 1 - std::exp(-camSpeed * engine::Clock::Delta()));
  // On its way over, the camera skips what it can't pass, such as a branch above a player who
  // jumps. That is a shorter jump than one into the player's head.
  auto isInBlock = [&] {
    return !HasRoomForCamera(RaiseEyes(eyes_->Position(), way_.height) +
                             look * vec3(offset_.x * way_.shoulder, offset_.y, 0) *
                                 sidewaysFraction_ +
                             straightBack * vec3(1, way_.rise, 1) * backFraction_);
  };
  while (!way_.IsNear(clearWay_) && isInBlock()) way_.MoveTowards(clearWay_, 0.3f);
  if (first_) way_ = {};
  const vec3 back = straightBack * vec3(1, way_.rise, 1);
  const vec3 sideways = look * vec3(offset_.x * way_.shoulder, offset_.y, 0);
  // Each sphere that tests the camera's way is smaller than the one before, so that it doesn't
  // touch a wall at its start. With a radius below 0.12, the camera could look into walls.
  const vec3 eyes = RaiseEyes(eyes_->Position(), way_.height);
  float room = first_ ? 0 : FreeFraction(eyes, sideways, 0.175f);
  // When the player looks steeply down, his body would fill the view: the camera zooms in to the
  // eyes.
  float slope = (look * engine::Forward).y;
  Ease(sidewaysFraction_, room, std::min(room, engine::Clamp01((slope + 0.98f) * 20)), camSpeed);
  vec3 shoulder = eyes + sideways * sidewaysFraction_;
  room = first_ ? 0 : FreeFraction(shoulder, back, 0.15f);
  // While the camera moves over to another way, a trunk or a branch may come between it and the
  // player. To jump in front of that, and back a moment later, would be worse.
  if (room < backFraction_ && !way_.IsNear(clearWay_) &&
      HasRoomForCamera(shoulder + back * backFraction_))
    room = backFraction_;
  float wanted = std::min(
      {room, ComfortableFraction(shoulder, back, look), engine::Clamp01((slope + 0.95f) * 12)});
  // The camera only moves for things that hide the player for some time, not for those that he
  // passes.
  const float visible = FractionWithHeadInView(eyes_->Position(), shoulder, back * wanted) * wanted;
  const float hidden = visible < wanted ? 1 : 0;
  hidden_ += (hidden - hidden_) * (1 - std::exp(-2 * engine::Clock::Delta()));
  if (hidden_ > 0.5f) wanted = std::min(visible, backFraction_);
  constexpr float Tolerance = 0.001f;
  // At the eyes, the probe would touch the wall before the player.
  if (wanted > backFraction_ + Tolerance && !closeUp_ && nearbyCheck_ &&
      nearbyCheck_->groundNearby())
    wanted = backFraction_;
  Ease(backFraction_, room, wanted, wanted < backFraction_ ? ZoomInSpeed : camSpeed);
  UpdateCloseUp(backFraction_ * glm::length(back));
  const float behind = backFraction_ * (1 - toEyes_);
  vec3 position = shoulder + back * backFraction_;
  if (toEyes_ > 0) position = glm::mix(position, RaiseEyes(eyes_->Position(), 0), toEyes_);
  if (const engine::Object* carrier = carried ? carried->Carrier() : nullptr)
    position += carrier->Rotation() * carried->Now().eyes * (1 - behind);
  RiseFromWater(position);
  Owner().SetPosition(position);
  ShowBody(behind * glm::length(back));
  HideCreaturesBefore(position);
}

/// Decides whether the third-person camera is at the eyes, and moves it there or back. `distance`
/// is how far behind the player it could be.
void Camera3rdPerson::UpdateCloseUp(float distance) {
  // A closer camera sees little but the player's head. The camera needs some more room to return.
  constexpr float MinDistance = 1.2f, MinDistanceToReturn = 1.4f;
  constexpr float ReturnSpeed = 8;  // a rate per second
  auto ease = [](float& value, float wanted, float speed) {
    value += (wanted - value) * (1 - std::exp(-speed * engine::Clock::Delta()));
  };
  // A short squeeze doesn't move the camera to the eyes, nor does a short gap bring it back.
  ease(cramped_, !first_ && distance < (closeUp_ ? MinDistanceToReturn : MinDistance) ? 1 : 0, 3);
  closeUp_ = !first_ && cramped_ > (closeUp_ ? 0.3f : 0.5f);
  ease(toEyes_, closeUp_ ? 1 : 0, closeUp_ ? ZoomInSpeed : ReturnSpeed);
}

bool Camera3rdPerson::HasRoom() const {
  return HasRoomForCamera(Owner().Position()) && !SurfaceAbove(Owner().Position());
}

/// Returns the height of the water surface above the position; none while the eyes are under water.
std::optional<float> Camera3rdPerson::SurfaceAbove(vec3 position) const {
  auto surfaceAbove = [](vec3 point) {
    return Dunmarl::WaterSurfaceAbove(Dunmarl::Engine::PositionToVoxelInfo(point));
  };
  const auto surface = surfaceAbove(position);
  return surface && eyes_ && !surfaceAbove(eyes_->Position()) ? surface : std::nullopt;
}

/// Keeps the camera above the surface of the water while the player's eyes are.
void Camera3rdPerson::RiseFromWater(vec3& position) {
  constexpr float Clearance = 0.15f;  // units between the surface and the camera
  risen_ *= std::exp(-camSpeed * engine::Clock::Delta());
  if (const auto surface = SurfaceAbove(position - vec3(0, Clearance, 0)))
    risen_ = std::max(risen_, *surface + Clearance - position.y);
  position.y += risen_;
}

/// Hides the creatures that stand right before the camera, where they would fill the picture.
void Camera3rdPerson::HideCreaturesBefore(vec3 position) {
  using namespace engine;
  constexpr float Reach = 1, Radius = 0.3f;
  constexpr float NearPlayer = 1;  // creatures this close to the player stay visible
  const vec3 toEyes = eyes_->Position() - position;
  const float length = std::clamp(glm::length(toEyes) - NearPlayer, 0.0f, Reach);
  const Physics::Capsule space{position, position + Normalized(toEyes) * length, Radius};
  for (const Collider* met :
       Physics::Overlap(space, {Layer::Mask(Layer::Mobs), Triggers::Ignored, CarrierOfPlayer()}))
    if (auto* figure = met->Owner().GetInChildren<Figure>()) {
      figure->visible = false;
      hiddenCreatures_.emplace_back(figure);
    }
}

void Camera3rdPerson::ShowCreatures() {
  for (const auto& figure : hiddenCreatures_)
    if (figure) figure->visible = true;
  hiddenCreatures_.clear();
}

void Camera3rdPerson::Way::MoveTowards(const Way& other, float fraction) {
  shoulder += (other.shoulder - shoulder) * fraction;
  height += (other.height - height) * fraction;
  rise += (other.rise - rise) * fraction;
}

bool Camera3rdPerson::Way::IsNear(const Way& other) const {
  return std::abs(shoulder - other.shoulder) + std::abs(height - other.height) +
             std::abs(rise - other.rise) <
         0.2f;
}

Camera3rdPerson::Way Camera3rdPerson::ClearWay(vec3 straightBack) const {
  constexpr float MinFraction = 0.42f;  // a closer camera would have to hide the player's body
  const engine::quat look = eyes_->Rotation();
  Way best;
  float maxFree = 0;
  constexpr Way Ways[] = {{}, {.height = BelowBranches, .rise = 0}, {.height = OutOfAPit}};
  for (Way way : Ways)
    for (const float shoulderSide : {1.0f, -1.0f}) {
      way.shoulder = shoulderSide;
      const float height = way.height;
      const vec3 back = straightBack * vec3(1, way.rise, 1);
      const bool isUsual = way == Way{};
      const vec3 eyes = RaiseEyes(eyes_->Position(), height);
      const vec3 sideways = look * vec3(offset_.x * shoulderSide, offset_.y, 0);
      const float side = FreeFraction(eyes, sideways, 0.175f);
      if (height < 0 && side < 0.9f) continue;  // the player's back would fill the view
      const vec3 shoulder = eyes + sideways * side;
      // A level way is short when the player looks down.
      float free =
          ComfortableFraction(shoulder, back, look) * glm::length(back) / glm::length(straightBack);
      if (height != 0) free *= FractionWithHeadInView(eyes_->Position(), shoulder, back * free);
      if (!isUsual && free < MinFraction) continue;
      if (way == clearWay_) free += 0.15f;  // keeps the camera from jumping to and fro
      if (isUsual) free += 0.2f;
      if (free > maxFree) maxFree = free, best = way;
      if (isUsual && free > 0.75f) return best;
    }
  return best;
}

void Camera3rdPerson::ShowBody(float distance) {
  PlayerGraphic* graphic = Player::Figure();
  if (!graphic || distance > (tooNear_ ? 1.4f : 1.2f))
    tooNear_.Release();
  else if (!tooNear_)
    tooNear_ = Common::Claim(graphic->hidden);
}
