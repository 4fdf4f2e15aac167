#include "vehicles/water/boat.h"

#include "combat/strike.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "mobs/mob_navigator.h"
#include "vehicles/hover_force.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(Boat)

using engine::vec3;

namespace {
/// How high the water stands above its usual surface.
float Swell(vec3 at) {
  const float time = float(std::fmod(engine::Clock::Time(), 1000));
  return 0.05f * std::sin(0.8f * at.x + 0.3f * at.z + 1.3f * time) +
         0.04f * std::sin(0.9f * at.z - 0.4f * at.x - 1.7f * time);
}
}  // namespace

std::optional<vec3> Boat::RoomInTerrainNear(vec3 place) const {
  const auto below = Dunmarl::Standing::Nearest(
      place, {.width = room, .height = 1, .element = Dunmarl::Standing::Element::Water});
  if (!below) return std::nullopt;
  const vec3 top = *below + engine::Up;
  const auto surface = WaterBelow(top, 1);
  return surface ? top - engine::Up * *surface : *below;
}

void Boat::OnCreated() {
  VehicleController::OnCreated();
  body().drag = groundedDrag;
}

/// Applies buoyancy. Without water below the hull it lets the boat fall, and returns false.
bool Boat::Float() {
  constexpr float Draught = 0.5f, HeaveDamping = 5;  // units; parts a second
  const vec3 place = Owner().Position(), above = place + engine::Up;
  const auto water = WaterBelow(above, 1 + Draught);
  body().useGravity = !water;
  if (!water) return false;
  LetFishPass();
  const float waterLevel = above.y - *water + Swell(place);
  for (const vec3 point : hoverPoints) {
    const vec3 at = Owner().ToWorld(point);
    body().AddForceAt(Owner().Up() * (at.y > waterLevel ? -gravityForce : gravityForce), at);
  }
  body().AddForce(-engine::Up * body().Velocity().y * HeaveDamping,
                  engine::ForceMode::Acceleration);
  return true;
}

/// They would lift it out of the water.
void Boat::LetFishPass() {
  using namespace engine;
  constexpr float Interval = 0.2f, Near = 1.5f;
  if (Clock::Time() < looksForFish_) return;
  looksForFish_ = Clock::Time() + Interval;
  for (Collider* hull : Owner().GetAllInChildren<Collider>()) {
    const Bounds space = hull->WorldBounds();
    const Physics::Box around{space.center, space.size + vec3(2 * Near)};
    for (Collider* met :
         Physics::Overlap(around, {Layer::Mask(Layer::Mobs), Triggers::Ignored, &Owner()}))
      if (met->Owner().GetInParents<SwimmingMobNavigator>() && !Combat::IsEnemy(met->Owner()))
        Physics::IgnoreCollision(*hull, *met);
  }
}

void Boat::StopDrifting() const { body().SetVelocity(body().Velocity() * engine::Up); }

void Boat::Rest() {
  if (Float()) StopDrifting();
}

/// Probes the cell below the waterline, one unit away in the direction of the stick.
bool Boat::IsHeadingForWater() const {
  using Dunmarl::Engine;
  constexpr float Below = 0.6f;
  const vec3 stick(steering().x, 0, steering().y);
  if (glm::length(stick) <= deadZone) return true;
  const auto cell =
      Engine::PositionToVoxelInfo(Owner().ToWorld(engine::Normalized(stick) - engine::Up * Below));
  return !cell || cell.GetVoxel() == Engine::usefulIDs.waterBlockID ||
         cell.GetVoxelType().isPlacingInWater;
}

void Boat::Drive() {
  constexpr float Keel = 3, Reversing = -0.3f;  // parts a second; units a second
  const bool afloat = Float();
  aground_ = afloat ? 0 : aground_ + engine::Clock::PhysicsDelta();
  if (!afloat) return ReturnToWater();
  const float turnValue = GetForwardVelocity() < Reversing ? -steering().x : steering().x;
  body().AddOwnTorque(engine::Up * turnStrength * turnValue);
  if (!IsHeadingForWater()) return StopDrifting();
  if (const float wish = steering().y; std::abs(wish) > deadZone)
    body().AddForce(Owner().Forward() * wish *
                    (wish > 0 ? forwardAcceleration : reverseAcceleration));
  LimitSpeed();
  body().SetVelocity(body().Velocity() * dumpValue);
  // The keel keeps the boat from sliding out of a bend.
  const float slip = glm::dot(body().Velocity(), Owner().Right());
  body().AddForce(-Owner().Right() * slip * Keel, engine::ForceMode::Acceleration);
}

void Boat::ReturnToWater() {
  constexpr float Patience = 1.5f;
  if (aground_ < Patience) return;
  aground_ = 0;
  if (const auto place = PlaceNear(Owner().Position())) Owner().SetPosition(*place);
}

void Boat::OnFrame() {
  constexpr float HalfLength = 1.2f, HalfWidth = 0.7f;
  const vec3 place = Owner().Position(), bow = Owner().Forward() * HalfLength,
             side = Owner().Right() * HalfWidth;
  auto slope = [&](vec3 half) {
    return glm::degrees(
        std::atan2(Swell(place + half) - Swell(place - half), 2 * glm::length(half)));
  };
  const float part = 1 - std::exp(-4 * engine::Clock::Delta());
  const float speed = GetForwardVelocity() / maxVelocity;
  const float bend = std::clamp(body().AngularVelocity().y * speed, -1.0f, 1.0f);
  pitch_ += (-slope(bow) - bowRise * speed - pitch_) * part;
  roll_ += (slope(side) - lean * bend - roll_) * part;
  chassis->SetLocalAngles({pitch_, 0, roll_});

  constexpr float WheelTurns = 80, RudderTurns = 28, SailSwings = 32;
  if (steeringWheel) steeringWheel->SetLocalAngles({0, 0, -WheelTurns * steering().x});
  if (rudder) rudder->SetLocalAngles({0, -RudderTurns * steering().x, 0});
  if (!sail) return;
  swing_ += ((isInUse() ? SailSwings * steering().x + 9 : 0) - swing_) * part / 2;
  sail->SetLocalAngles({0, swing_, 0});
}
