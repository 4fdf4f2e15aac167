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
  LetCreaturesPass();
  const float waterLevel = above.y - *water + Swell(place);
  for (const vec3 point : hoverPoints) {
    const vec3 at = Owner().ToWorld(point);
    body().AddForceAt(Owner().Up() * (at.y > waterLevel ? -gravityForce : gravityForce), at);
  }
  body().AddForce(-engine::Up * body().Velocity().y * HeaveDamping,
                  engine::ForceMode::Acceleration);
  return true;
}

/// Creatures would press the hull under water or lift it out. One that got into it swims aside.
void Boat::LetCreaturesPass() {
  using namespace engine;
  constexpr float Interval = 0.2f, Near = 1.5f, Aside = 3;
  if (Clock::Time() < looksForCreatures_) return;
  looksForCreatures_ = Clock::Time() + Interval;
  for (Collider* hull : Owner().GetAllInChildren<Collider>()) {
    const Bounds space = hull->WorldBounds();
    const Physics::Box around{space.center, space.size + vec3(2 * Near)};
    for (Collider* met :
         Physics::Overlap(around, {Layer::Mask(Layer::Mobs), Triggers::Ignored, &Owner()})) {
      auto* creature = met->Owner().GetInParents<Mob>();
      if (!creature || As<ShipEnemy>(creature)) continue;
      Physics::IgnoreCollision(*hull, *met);
      const bool staysAway = creature->navigator() && !Combat::IsEnemy(creature->Owner());
      if (!staysAway || !hull->Intersects(*met)) continue;
      const vec3 place = creature->groundPosition();
      const float side = Owner().ToLocal(place).x < 0 ? -Aside : Aside;
      creature->navigator()->SetDestination(place + Owner().Right() * side);
    }
  }
}

void Boat::Rest() {
  if (Float()) body().SetVelocity(body().Velocity() * engine::Up);  // it doesn't drift
}

void Boat::OnContactStay(const engine::Contact& contact) {
  constexpr float HeadOn = 0.3f;  // the least part of the normal that points against the thrust
  const vec3 thrust = Owner().Forward() * steering().y;
  for (const auto& point : contact.points)
    isBlocked_ = isBlocked_ || glm::dot(point.normal, thrust) < -HeadOn;
}

void Boat::Drive() {
  constexpr float Keel = 3;                            // parts a second
  constexpr float Reversing = -0.3f, GathersSoon = 2;  // units a second
  const bool afloat = Float();
  aground_ = afloat ? 0 : aground_ + engine::Clock::PhysicsDelta();
  if (!afloat) return ReturnToWater();
  const Steering& stick = steering();
  const bool reverses = GetForwardVelocity() + GathersSoon * stick.y < Reversing;
  body().AddOwnTorque(engine::Up * turnStrength * (reverses ? -stick.x : stick.x));
  // Thrust against a shore turns the hull more strongly than the rudder does.
  const bool turnsAway = std::exchange(isBlocked_, false) && std::abs(stick.x) > deadZone;
  if (std::abs(stick.y) > deadZone && !turnsAway)
    body().AddForce(Owner().Forward() * stick.y *
                    (stick.y > 0 ? forwardAcceleration : reverseAcceleration));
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
