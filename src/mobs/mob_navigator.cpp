/*
 * Steers mobs straight at a destination, one physics step at a time. SetDestination stores the
 * point and StartMovement arms the timeout; from then on OnPhysicsStep updates the velocity, jumps
 * if needed and checks whether the walk is over. Nothing here changes a position: the velocity
 * goes to Mob::SetVelocity, and the mob or the physics engine turns it into motion. Birds and fish
 * replace single steps of this cycle and keep the rest.
 */
#include "mobs/mob_navigator.h"

#include "engine/core/clock.h"
#include "engine/sketch/sketch.h"
#include "mobs/horizontal.h"
#include "mobs/mob.h"
#include "player/player.h"
#include "voxel/core/standing.h"

namespace Standing = Dunmarl::Standing;
using engine::vec3;

REGISTER_COMPONENT(MobNavigator)
REGISTER_COMPONENT(FlyingMobNavigator)
REGISTER_COMPONENT(SwimmingMobNavigator)

namespace {
const engine::Sketch destinations("destinations");

bool IsWater(vec3 position) { return Standing::At(position) == Standing::Matter::Water; }
}  // namespace

void MobNavigator::OnCreated() { mob_ = Owner().Get<Mob>(); }

// The point is stored even if it is too near to start a walk. A walk already under way then ends
// in its next step, because EndMovementCondition uses the same limit. Only the horizontal distance
// counts, so a point straight overhead is already reached.
void MobNavigator::SetDestination(vec3 point) {
  destination_ = point;
  if (DistanceToDestination() >= MIN_OFFSET_TO_APPLY_DESTINATION) StartMovement();
}

void MobNavigator::StartMovement() {
  const double now = engine::Clock::Time();
  blockedSince_.reset();
  movementTimeout_ = now + TIMEOUT_AFTER;
  SetMoving(true);
}

void MobNavigator::SetMoving(bool moving) {
  moving_ = moving;
  if (auto* animator = mob_->animator()) {
    animator->SetBool("walking", moving);
    // At a speed of 2.4 and a usualPace of 1.2, the animation plays at 2, so that the feet don't
    // slide.
    if (moving) animator->SetFloat("speed", speed / usualPace);
  }
}

// Keeps the vertical speed, so that a mob stopped in mid-air goes on falling.
void MobNavigator::EndMovement() {
  mob_->SetVelocity({0, mob_->Velocity().y, 0});
  if (moving_) SetMoving(false);
}

// Keeps the horizontal speed, so the mob leaps forwards. In water, Mob::Move overrides upward
// speeds below 2.5, so jumpPower must be at least that to lift a swimmer out.
void MobNavigator::Jump() {
  const double now = engine::Clock::Time();
  if (!(mob_->grounded() || mob_->swims()) || now < lastJumpTime_ + JUMP_BLOCK_DURATION) return;
  lastJumpTime_ = now;
  vec3 velocity = mob_->Velocity();
  velocity.y = mob_->jumpPower;
  mob_->SetVelocity(velocity);
}

void MobNavigator::OnPhysicsStep() {
  if (!moving_) return;
  // The walk is only suspended: moving_ and the destination stay. The timeout keeps running, so a
  // mob that was left behind for longer gives up soon after the player returns. A bird in flight
  // has no gravity and gets a vertical speed of 0, or it would drift up or down.
  if (dontMoveIfTooFar && IsTooFarToMove())
    return mob_->SetVelocity({0, mob_->useGravity ? mob_->Velocity().y : 0, 0});
  DrawDebugGizmos();
  // UpdateMovement must come before UpdateJump, which acts on the ahead_ found there.
  UpdateMovement();
  UpdateJump();
  if (EndMovementCondition()) EndMovement();
}

bool MobNavigator::IsTooFarToMove() const {
  const Player* player = Player::get();
  if (!player) return false;
  const vec3 offset = glm::abs(player->Feet() - mob_->groundPosition());
  // The larger of the two offsets counts, so the area is a square: a mob 80 units away along x and
  // 90 along z still moves.
  return std::max(offset.x, offset.z) > MAX_DISTANCE_TO_MOVE;
}

bool MobNavigator::obstacleAhead() const {
  const vec3 front = mob_->groundPosition() + Owner().Forward() * (mob_->Width() / 2 + 0.3f);
  // Probes one point per unit of height. It starts at LowStep so that low ledges don't count; a
  // mob 1.8 units high gets two probes.
  for (float height = Standing::LowStep; height < mob_->Height() + Standing::LowStep; ++height)
    if (Standing::IsSolid(front + engine::Up * height)) return true;
  return false;
}

void MobNavigator::DrawDebugGizmos() const {
  constexpr vec3 AboveGround{0, 0.01f, 0};
  destinations.Line(mob_->groundPosition() + AboveGround, destination_ + AboveGround,
                    {.color = {1, 0, 0, 1}});
}

vec3 MobNavigator::DirectionToDestination() const {
  return engine::Normalized(Horizontal(destination_ - mob_->groundPosition()));
}
float MobNavigator::DistanceToDestination() const {
  return glm::length(Horizontal(destination_ - mob_->groundPosition()));
}

bool MobNavigator::EndMovementCondition() const {
  // A mob that has been blocked for this many seconds gives up its destination.
  constexpr float BlockedTimeout = 0.6f;
  const double now = engine::Clock::Time();
  // At speed 1, the timeout of 6 seconds ends a walk after about 6 units, so a farther destination
  // needs another StartMovement.
  return DistanceToDestination() < MIN_OFFSET_TO_APPLY_DESTINATION || now > movementTimeout_ ||
         (blockedSince_ && now > *blockedSince_ + BlockedTimeout);
}

// `direction` must be normalised, as its dot product is compared with a cosine; the limit is an
// angle of about 0.8 degrees. The velocity doesn't wait for the turn, so a mob may briefly walk
// sideways.
void MobNavigator::TurnTowards(vec3 direction) {
  // If the cosine of the angle to `direction` is larger than this, the mob already faces there.
  constexpr float MinCosine = 0.9999f;
  if (direction == vec3(0) || glm::dot(Owner().Forward(), direction) > MinCosine) return;
  const engine::quat target = engine::LookRotation(direction);
  Owner().SetRotation(engine::RotateTowards(Owner().Rotation(), target,
                                            rotationSpeed * engine::Clock::PhysicsDelta()));
}

// Walking

/// Checks the terrain in front only ten times a second, which is enough at walking speed.
void MobNavigator::UpdateMovement() {
  // The terrain is checked every Interval seconds. In the air, a mob only moves at the fraction
  // AirControl of its speed.
  constexpr float Interval = 0.1f, AirControl = 0.5f;
  const vec3 direction = DirectionToDestination();
  const double now = engine::Clock::Time();
  // In the air the last result is kept, so a mob that jumps at a step keeps pushing towards it
  // until it lands.
  if (now >= nextLookAheadTime_ && (mob_->grounded() || mob_->swims())) {
    nextLookAheadTime_ = now + Interval;
    ahead_ = LookAhead(direction);
    waitsForPlayer_ = IsBlockedByPlayer(direction);
  }
  // A step doesn't block: the mob walks against it while UpdateJump lifts it.
  const bool isBlocked = ahead_ == Ahead::Wall || waitsForPlayer_;
  if (!isBlocked)
    blockedSince_.reset();
  else if (!blockedSince_)
    blockedSince_ = now;
  const bool hasGrip = mob_->grounded() || mob_->swims();
  const float pace = isBlocked ? 0 : hasGrip ? speed : AirControl * speed;
  mob_->SetVelocity({direction.x * pace, mob_->Velocity().y, direction.z * pace});
  TurnTowards(direction);
}

MobNavigator::Ahead MobNavigator::LookAhead(vec3 direction) const {
  const Standing::Body body = mob_->Room();
  const vec3 feet = mob_->groundPosition();
  // The last term is the distance walked until the next check. At speed 2, a mob 0.6 wide looks
  // 0.3 + 0.1 + 0.2 = 0.6 units ahead.
  const vec3 next = feet + direction * (body.width / 2 + 0.1f + 0.1f * speed);
  // A swimmer needs no floor, so it never meets a Wall; anything solid at the shore is a step to
  // jump onto.
  if (mob_->swims()) {
    const vec3 edge = next + direction * (body.width / 2);
    return Standing::IsSolid(edge + engine::Up * 0.25f) ? Ahead::Step : Ahead::Free;
  }
  if (likesWater && IsWater(next - engine::Up * 0.3f)) return Ahead::Free;
  const auto floor = Standing::FloorAhead(next, body);
  if (!floor) return Ahead::Wall;
  // A lower floor gives a negative difference and counts as Free.
  return *floor - feet.y > Standing::LowStep ? Ahead::Step : Ahead::Free;
}

bool MobNavigator::IsBlockedByPlayer(vec3 direction) const {
  const Player* player = Player::get();
  if (!player) return false;
  const vec3 between = player->Feet() - mob_->groundPosition();
  // Only the sign of the dot product matters: a player behind the mob doesn't hold it up.
  return glm::length(between) < mob_->Width() / 2 + 0.7f && glm::dot(between, direction) > 0;
}

void MobNavigator::UpdateJump() {
  if (ahead_ == Ahead::Step) Jump();
}

// Flying

/// Returns the height of the highest ground from the bird to five units ahead.
float FlyingMobNavigator::HighestGroundAhead(vec3 direction) const {
  constexpr float SearchFrom = 5;  // units above the feet
  const vec3 feet = mob().groundPosition();
  // The search ends one unit below cruising height. If it finds nothing, the bird aims one unit
  // lower than it is and so sinks towards the ground.
  float highest = feet.y - cruisingHeight - 1;
  for (float distance : {0.0f, 1.0f, 2.0f, 3.0f, 5.0f})
    for (float y = feet.y + SearchFrom; y > highest; --y)
      if (const auto matter = Standing::At(vec3(feet.x, y, feet.z) + direction * distance);
          matter != Standing::Matter::Air && matter != Standing::Matter::NotLoaded) {
        // Cells are centred on whole heights: a hit at 10.3 lies in cell 10, whose top is 10.5.
        // Later columns search only above this.
        highest = std::round(y) + 0.5f;
        break;
      }
  return highest;
}

void FlyingMobNavigator::UpdateMovement() {
  // The height of the ground is checked every Interval seconds. Near its destination, the bird
  // slows down, at most to the fraction MinPace of its speed.
  constexpr float Interval = 0.25f, MinPace = 0.35f;
  const vec3 direction = DirectionToDestination();
  if (const double now = engine::Clock::Time(); now >= nextGroundCheckTime_) {
    nextGroundCheckTime_ = now + Interval;
    floor_ = HighestGroundAhead(direction);
  }
  // Five units from the destination, `left` is 0.5: the bird aims at half its cruising height and
  // flies at 1 - 0.125 = 0.875 of its speed.
  const float left = std::min(DistanceToDestination() / FALLING_START_DISTANCE, 1.0f);
  const float braking = (1 - left) * (1 - left) * (1 - left);
  const float pace = speed * std::max(1 - braking, MinPace);
  const float rise = (floor_ + cruisingHeight * left - mob().groundPosition().y) * 2;
  vec3 velocity = mob().Velocity();
  // Covers a fifth of the difference in each step, which smooths the jumps in floor_.
  velocity.y = std::lerp(velocity.y, std::clamp(rise, -maxFlyingSpeed, maxFlyingSpeed), 0.2f);
  mob().useGravity = false;
  mob().SetVelocity({direction.x * pace, velocity.y, direction.z * pace});
  TurnTowards(direction);
}

void FlyingMobNavigator::EndMovement() {
  mob().useGravity = true;
  MobNavigator::EndMovement();
}

// Swimming

void SwimmingMobNavigator::OnStart() { mob().useGravity = false; }

void SwimmingMobNavigator::SetDestination(vec3 point) {
  constexpr int Tries = 50, TriesPerRadius = 5;
  const vec3 here = mob().groundPosition(), wanted = point;
  // First tries points on the line back to the fish, a tenth of the way at a time.
  for (float back = 0.1f; back < 1 && !IsWater(point); back += 0.1f)
    point = glm::mix(wanted, here, back);
  float radius = glm::distance(here, point);
  // Then tries random points around the fish, on a sphere that shrinks by a tenth every five
  // tries. If all 50 are dry, the old destination and any movement towards it stay.
  for (int i = 0; !IsWater(point); ++i) {
    if (i == Tries) return;
    if (i % TriesPerRadius == TriesPerRadius - 1) radius *= 0.9f;
    point = here + radius * engine::Normalized(engine::Random::InsideUnitSphere());
  }
  MobNavigator::SetDestination(point);
}

void SwimmingMobNavigator::UpdateMovement() {
  const vec3 here = mob().groundPosition();
  const vec3 direction = engine::Normalized(destination_ - here);
  const vec3 next = here + direction * (mob().Width() / 2 + 0.3f);
  // Both the feet and the top of the body must stay under water, or the fish stops short of the
  // shore or surface.
  if (!IsWater(next) || !IsWater(next + engine::Up * mob().Height())) return EndMovement();
  mob().SetVelocity(direction * speed);
  // Without the vertical part, the fish stays level while it rises or dives.
  TurnTowards(engine::Normalized(Horizontal(direction)));
}

void SwimmingMobNavigator::EndMovement() {
  MobNavigator::EndMovement();
  // The base version keeps the vertical speed, and without gravity the fish would rise or sink on
  // and on.
  mob().SetVelocity(vec3(0));
}
