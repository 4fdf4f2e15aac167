#include "player/cameras/camera_3rd_person.h"

#include "engine/bodies/body.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "player/cameras/camera_nearby_ground_check.h"
#include "player/looks/player_graphic.h"
#include "player/movement/carried.h"
#include "player/player.h"

REGISTER_COMPONENT(Camera3rdPerson)

using engine::vec3;

namespace {
bool choseFirst = false;  // for as long as the game runs
const engine::LoopStep reset(engine::Phase::Reset, [] { choseFirst = false; });

constexpr float InSpeed = 12;  // as camSpeed
constexpr float Neck = 0.5f;   // below the eyes, where the body always has room
// Where the usual way back is barred, another one may be free: beside the hips, or over the head.
constexpr float BelowBranches = -0.9f, OutOfAPit = 0.9f;

/// The part of a way that the camera can go, with so much room around it. What carries the player
/// is never in its way.
float FreePart(vec3 from, vec3 way, float room) {
  using namespace engine;
  float length = glm::length(way);
  if (length < 1e-3f) return 1;
  constexpr LayerMask solid = Layer::Mask(Layer::Terrain) | Layer::Mask(Layer::ChunkExtensions) |
                              Layer::Mask(Layer::Doors) | Layer::Mask(Layer::Vehicle);
  const Player* player = Player::get();
  const Object* seat = player ? player->Carrier() : nullptr;
  const auto* vehicle = seat ? seat->GetInParents<Body>() : nullptr;
  auto hit = Physics::Sweep(Physics::Sphere{from, room}, way, length,
                            {solid, Triggers::Ignored, vehicle ? &vehicle->Owner() : seat});
  return hit ? hit->distance / length : 1;
}

/// The part of the way back that is wanted: what comes close from a side will soon be in it, and
/// going in early, the camera needs no leap. But along a wall it stays behind the player. Ceilings
/// and floors don't come.
float EasyPart(vec3 shoulder, vec3 back, engine::quat look) {
  constexpr float AlongAWall = 0.5f;
  const float free = FreePart(shoulder, back, 0.15f);
  float easy = free;
  for (float side : {-0.9f, 0.9f})
    easy = std::min(easy, FreePart(shoulder, back + look * vec3(side, 0, 0), 0.15f));
  return std::max(easy, std::min(free, AlongAWall));
}

/// How far the camera can go back and still see the player's head over a low wall or the edge of a
/// pit, as a fraction of `back`.
float SeenPart(vec3 eyes, vec3 shoulder, vec3 back) {
  const vec3 head = eyes - vec3(0, Neck, 0);
  return FreePart(head, shoulder + back - head, 0.1f);
}

/// The eyes, moved up or down; under a low ceiling they duck.
vec3 Raised(vec3 eyes, float height) {
  const vec3 neck = eyes - vec3(0, Neck, 0), up(0, Neck + height, 0);
  return neck + up * FreePart(neck, up, 0.2f);
}

/// Moves softly to `wanted`, and is never beyond `free`.
void Follow(float& part, float free, float wanted, float speed) {
  part += (wanted - part) * (1 - std::exp(-speed * engine::Clock::Delta()));
  part = std::min(part, free);
}
}  // namespace

void Camera3rdPerson::OnStart() {
  eyes_ = Owner().Parent();
  nearbyCheck_ = Owner().GetInChildren<CameraNearbyGroundCheck>();
  SetFirst(bool(needsFirst));
  aside_ = back_ = first_ ? 0 : 1;
  place_ = cameraPosition;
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
  if (!eyes_ || Owner().Parent() != eyes_) return;
  const auto* carried = Owner().GetInParents<Carried>();
  place_ += (WantedOffset() - place_) * (1 - std::exp(-camSpeed * engine::Clock::Delta()));
  // The near plane needs a room of 0.12. Each way is narrower than the one before it, so that none
  // begins in touch with a wall.
  engine::quat look = eyes_->Rotation();
  // First to the side and then straight back: so nothing stands between the camera and what is
  // aimed at but what the player could touch, too.
  const vec3 aside = look * vec3(place_.x, place_.y, 0), back = look * vec3(0, 0, place_.z);
  const bool onFoot = !carried || !carried->Carrier();
  clearHeight_ = first_ || !onFoot ? 0 : ClearHeight(aside, back);
  height_ += (clearHeight_ - height_) * (1 - std::exp(-camSpeed * engine::Clock::Delta()));
  if (first_) height_ = 0;
  const vec3 eyes = Raised(eyes_->Position(), height_);
  float room = first_ ? 0 : FreePart(eyes, aside, 0.175f);
  // Who looks down at his feet would stand in his own way: the camera goes in to the eyes.
  float slope = (look * engine::Forward).y;
  Follow(aside_, room, std::min(room, engine::Clamp01((slope + 0.98f) * 20)), camSpeed);
  vec3 shoulder = eyes + aside * aside_;
  room = first_ ? 0 : FreePart(shoulder, back, 0.15f);
  float wanted =
      std::min({room, EasyPart(shoulder, back, look), engine::Clamp01((slope + 0.95f) * 12)});
  // What hides the player only while he passes it doesn't move the camera.
  const float seen = SeenPart(eyes_->Position(), shoulder, back * wanted) * wanted;
  const float hidden = seen < wanted ? 1 : 0;
  hidden_ += (hidden - hidden_) * (1 - std::exp(-2 * engine::Clock::Delta()));
  if (hidden_ > 0.5f) wanted = std::min(seen, back_);
  constexpr float Settled = 0.001f;
  if (wanted > back_ + Settled && nearbyCheck_ && nearbyCheck_->groundNearby()) wanted = back_;
  Follow(back_, room, wanted, wanted < back_ ? InSpeed : camSpeed);
  vec3 inside{0};
  if (const engine::Object* carrier = carried ? carried->Carrier() : nullptr)
    inside = carrier->Rotation() * carried->Now().eyes * (1 - back_);
  Owner().SetPosition(shoulder + back * back_ + inside);
  ShowBody(back_ * glm::length(back));
}

float Camera3rdPerson::ClearHeight(vec3 aside, vec3 back) const {
  constexpr float ShowsHim = 0.42f;  // nearer, the body is hidden, and nothing is won
  float best = 0, most = 0;
  for (float height : {0.0f, BelowBranches, OutOfAPit}) {
    const vec3 eyes = Raised(eyes_->Position(), height);
    const float side = FreePart(eyes, aside, 0.175f);
    if (height < 0 && side < 0.9f) continue;  // his own back would fill the picture
    const vec3 shoulder = eyes + aside * side;
    float free = EasyPart(shoulder, back, eyes_->Rotation());
    if (height != 0) free *= SeenPart(eyes_->Position(), shoulder, back * free);
    if (height != 0 && free < ShowsHim) continue;
    if (height == clearHeight_) free += 0.15f;  // no wavering
    if (height == 0) free += 0.2f;
    if (free > most) most = free, best = height;
    if (height == 0 && free > 0.75f) break;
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
