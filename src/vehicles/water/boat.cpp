#include "vehicles/water/boat.h"

#include "combat/strike.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "mobs/mob_navigator.h"
#include "mobs/pirates/ship_enemy.h"
#include "vehicles/hover_force.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(Boat)

using engine::vec3;

namespace {
/// Returns the height of the waves at a position, relative to the calm water.
float WaveHeight(vec3 at) {
  const float time = float(std::fmod(engine::Clock::Time(), 1000));
  return 0.05f * std::sin(0.8f * at.x + 0.3f * at.z + 1.3f * time) +
         0.04f * std::sin(0.9f * at.z - 0.4f * at.x - 1.7f * time);
}
}  // namespace

std::optional<vec3> Boat::RoomInTerrainNear(vec3 position) const {
  const auto below = Dunmarl::Standing::Nearest(
      position, {.width = room, .height = 1, .element = Dunmarl::Standing::Element::Water});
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
  // The boat floats if there is water at most Draught units below its origin. HeaveDamping is the
  // rate per second at which it stops moving up and down.
  constexpr float Draught = 0.5f, HeaveDamping = 5;
  const vec3 position = Owner().Position(), above = position + engine::Up;
  const auto water = WaterBelow(above, 1 + Draught);
  body().useGravity = !water;
  if (!water) return false;
  LetCreaturesPass();
  const float waterLevel = above.y - *water + WaveHeight(position);
  for (const vec3 point : hoverPoints) {
    const vec3 at = Owner().ToWorld(point);
    body().AddForceAt(Owner().Up() * (at.y > waterLevel ? -gravityForce : gravityForce), at);
  }
  body().AddForce(-engine::Up * body().Velocity().y * HeaveDamping,
                  engine::ForceMode::Acceleration);
  return true;
}

/// Lets creatures pass through the hull, because they would press it under water or lift it out. A
/// creature inside the hull is sent to the side.
void Boat::LetCreaturesPass() {
  using namespace engine;
  // Every Interval seconds, this looks for creatures within Margin units of the hull. Those that
  // touch it walk SideStep units to the side.
  constexpr float Interval = 0.2f, Margin = 1.5f, SideStep = 3;
  if (Clock::Time() < nextCreatureCheck_) return;
  nextCreatureCheck_ = Clock::Time() + Interval;
  for (Collider* hull : Owner().GetAllInChildren<Collider>()) {
    const Bounds space = hull->WorldBounds();
    const Physics::Box around{space.center, space.size + vec3(2 * Margin)};
    for (Collider* met :
         Physics::Overlap(around, {Layer::Mask(Layer::Mobs), Triggers::Ignored, &Owner()})) {
      auto* creature = met->Owner().GetInParents<Mob>();
      if (!creature || As<ShipEnemy>(creature)) continue;
      Physics::IgnoreCollision(*hull, *met);
      const bool staysAway = creature->navigator() && !Combat::IsEnemy(creature->Owner());
      if (!staysAway || !hull->Intersects(*met)) continue;
      const vec3 position = creature->groundPosition();
      const float side = Owner().ToLocal(position).x < 0 ? -SideStep : SideStep;
      creature->navigator()->SetDestination(position + Owner().Right() * side);
    }
  }
}

void Boat::Rest() {
  if (Float()) body().SetVelocity(body().Velocity() * engine::Up);  // a parked boat doesn't drift
}

void Boat::OnContactStay(const engine::Contact& contact) {
  constexpr float MinAgainst = 0.3f;  // how far the normal must point against the thrust, 0..1
  const vec3 thrust = Owner().Forward() * steering().y;
  for (const auto& point : contact.points)
    isBlocked_ = isBlocked_ || glm::dot(point.normal, thrust) < -MinAgainst;
}

void Boat::Drive() {
  constexpr float KeelDamping = 3;       // per second
  constexpr float ReverseSpeed = -0.3f;  // units a second at which the rudder reverses
  constexpr float ExpectedSpeedUp = 2;   // units a second that the boat soon gains at full stick
  const bool afloat = Float();
  aground_ = afloat ? 0 : aground_ + engine::Clock::PhysicsDelta();
  if (!afloat) return ReturnToWater();
  const Steering& stick = steering();
  const bool reverses = GetForwardVelocity() + ExpectedSpeedUp * stick.y < ReverseSpeed;
  body().AddOwnTorque(engine::Up * turnStrength * (reverses ? -stick.x : stick.x));
  // The boat gets no thrust while the player steers away from a shore. Pushing against the shore
  // would turn the hull more strongly than the rudder does.
  const bool turnsAway = std::exchange(isBlocked_, false) && std::abs(stick.x) > deadZone;
  if (std::abs(stick.y) > deadZone && !turnsAway)
    body().AddForce(Owner().Forward() * stick.y *
                    (stick.y > 0 ? forwardAcceleration : reverseAcceleration));
  LimitSpeed();
  body().SetVelocity(body().Velocity() * dumpValue);
  // The keel keeps the boat from sliding out of a bend.
  const float slip = glm::dot(body().Velocity(), Owner().Right());
  body().AddForce(-Owner().Right() * slip * KeelDamping, engine::ForceMode::Acceleration);
}

void Boat::ReturnToWater() {
  constexpr float Timeout = 1.5f;  // seconds aground after which the boat is put back into water
  if (aground_ < Timeout) return;
  aground_ = 0;
  if (const auto position = FreePositionNear(Owner().Position())) Owner().SetPosition(*position);
}

void Boat::OnFrame() {
  constexpr float HalfLength = 1.2f, HalfWidth = 0.7f;
  const vec3 position = Owner().Position(), bow = Owner().Forward() * HalfLength,
             side = Owner().Right() * HalfWidth;
  auto slope = [&](vec3 half) {
    return glm::degrees(std::atan2(WaveHeight(position + half) - WaveHeight(position - half),
                                   2 * glm::length(half)));
  };
  const float fraction = 1 - std::exp(-4 * engine::Clock::Delta());
  const float speed = GetForwardVelocity() / maxVelocity;
  const float bend = std::clamp(body().AngularVelocity().y * speed, -1.0f, 1.0f);
  pitch_ += (-slope(bow) - bowRise * speed - pitch_) * fraction;
  roll_ += (slope(side) - lean * bend - roll_) * fraction;
  chassis->SetLocalAngles({pitch_, 0, roll_});

  constexpr float WheelAngle = 80, RudderAngle = 28, SailAngle = 32;  // degrees at full stick
  if (steeringWheel) steeringWheel->SetLocalAngles({0, 0, -WheelAngle * steering().x});
  if (rudder) rudder->SetLocalAngles({0, -RudderAngle * steering().x, 0});
  if (!sail) return;
  swing_ += ((isInUse() ? SailAngle * steering().x + 9 : 0) - swing_) * fraction / 2;
  sail->SetLocalAngles({0, swing_, 0});
}
