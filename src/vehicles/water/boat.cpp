#include "vehicles/water/boat.h"

#include "combat/strike.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "mobs/mob_navigator.h"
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

/// False where there is no water.
bool Boat::Float() {
  constexpr float Draught = 0.5f, Spring = 22, Damping = 5;
  const vec3 place = Owner().Position(), above = place + engine::Up;
  const auto water = WaterBelow(above, 1 + Draught);
  if (!water) return false;
  LetFishPass();
  const float sunk = std::min(above.y - *water + Swell(place) - place.y, 1.0f);
  if (sunk > -Draught)
    body().AddForce(engine::Up * (9.81f + sunk * Spring - body().Velocity().y * Damping),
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

void Boat::Rest() {
  constexpr float Mooring = 1.5f;
  if (!Float()) return;
  const vec3 drift = body().Velocity() * vec3(1, 0, 1);
  body().AddForce(-drift * Mooring, engine::ForceMode::Acceleration);
}

void Boat::Drive() {
  constexpr float DeadZone = 0.1f, Keel = 3, Backwards = -0.3f;
  constexpr float TurnsStanding = 0.4f, FullTurnAt = 4;  // part; units a second
  const bool afloat = Float();
  aground_ = afloat ? 0 : aground_ + engine::Clock::PhysicsDelta();
  if (!afloat) return ReturnToWater();
  const float wish = steering().y, ahead = GetForwardVelocity();
  if (std::abs(wish) > DeadZone)
    body().AddForce(Owner().Forward() * wish *
                    (wish > 0 ? forwardAcceleration : reverseAcceleration));
  const float slip = glm::dot(body().Velocity(), Owner().Right());
  body().AddForce(-Owner().Right() * slip * Keel, engine::ForceMode::Acceleration);
  const float flow = std::clamp(std::abs(ahead) / FullTurnAt, TurnsStanding, 1.0f);
  body().AddTorque(engine::Up * turnStrength * flow * steering().x *
                   (ahead < Backwards ? -1.0f : 1.0f));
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
