#include "vehicles/air/plane_controller.h"

#include "combat/health.h"
#include "economy/ad_for_respawn_state.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "player/movement/places.h"
#include "player/player.h"

REGISTER_COMPONENT(PlaneController)

using engine::ForceMode;
using engine::vec3;

void PlaneController::OnCreated() {
  FlyingVehicle::OnCreated();
  auto* health = Owner().Get<Health>();
  if (health && !canBeDestroyed) health->onDieAction = [this] { OfferToTryAgain(); };
}

void PlaneController::OnDriver(bool sits) {
  lastVelocity_ = body().Velocity();
  if (!sits) return;
  thrust_ = 0;
  Tell("plane.keys", "Hold Shift to fly, S to climb, W to dive");
}

void PlaneController::Fly(const Steering& wish) {
  constexpr float Gravity = 9.81f, Weight = 7;  // the latter pulls it along its slope
  constexpr float AirDrag = 0.0175f, Keeping = 3.5f, GentleFall = 5;
  FeelBlows();
  const Steering hands = UpAndDownByHisLook(ByHisLook(Led(wish)));
  const float seconds = engine::Clock::PhysicsDelta();
  thrust_ =
      hands.thrust ? std::min(thrust_ + accelarate * seconds, maximalThrust) : thrust_ * dumpValue;

  const bool rolls = HoverForce{hoverForce, hoverDamping}.Lift(body(), hoverPoints) > 0;
  const vec3 nose = Owner().Forward(), velocity = body().Velocity();
  const float ahead = glm::dot(velocity, nose);
  const float lift = std::clamp(ahead * liftFactor, 0.0f, 1.0f);
  vec3 push = nose * (thrust_ - nose.y * Weight - ahead * std::abs(ahead) * AirDrag);
  push += engine::Up * Gravity * lift;
  push -= (velocity - nose * ahead) * Keeping * std::max(lift, rolls ? 0.5f : 0.0f);
  if (!rolls && velocity.y < -GentleFall) push += engine::Up * (-GentleFall - velocity.y) * Keeping;
  body().AddForce(push, ForceMode::Acceleration);
  FloatsUp(wish);
  if (BacksOff(wish)) return;  // also from below a tree that holds it down
  if (rolls) Roll(hands, ahead);

  const float flow = std::clamp(ahead / 5, 0.5f, 1.0f);
  Turn(Slope(hands, ahead, lift), hands.x * yawSpeed * flow);
  Lean(0, rolls ? 0 : -maxAngle * hands.x);
}

/// It also climbs to what he aims at, and dives, but not into the ground.
Steering PlaneController::UpAndDownByHisLook(Steering hands) const {
  constexpr float Level = 5, Rolls = 3;  // degrees; units above the ground
  if (!isInUse() || !IsAiming() || hands.y != 0 || Height() < Rolls) return hands;
  const float up = glm::degrees(std::asin(Player::get()->Eyes().Forward().y));
  if (up > Level || (up < -Level && Height() >= Sight))
    hands.y = std::clamp(-up / pitchSpeed, -1.0f, 1.0f) * (invertControls ? -1.0f : 1.0f);
  return hands;
}

/// On the ground without thrust it is pushed ahead and back at a walker's pace, and stops by
/// itself.
void PlaneController::Roll(const Steering& hands, float ahead) {
  constexpr float Pace = 4, Brakes = 1.2f, Running = 0.5f;
  if (hands.thrust || thrust_ > Running) return;
  const float wished = hands.y * Pace;
  body().AddForce(Owner().Forward() * (wished - ahead) * Brakes, ForceMode::Acceleration);
}

/// The land is in the way, so many degrees to the right of the nose.
bool PlaneController::HillAhead(float aside) const {
  using namespace engine;
  constexpr float Seconds = 2.4f, Below = 2;
  const vec3 way = FromEuler({-6, Owner().Angles().y + aside, 0}) * Forward;
  const Physics::Among land{Layer::Mask(Layer::Terrain), Triggers::Ignored};
  return Physics::Ray(Owner().Position() - Up * Below, way, GetForwardVelocity() * Seconds, land)
      .has_value();
}

/// Leads who lets go of the stick over hills and around mountains.
Steering PlaneController::Led(Steering hands) const {
  constexpr float Wings = 12, Aside = 35, Flies = 3;
  if (Height() < Flies || !hands.thrust || hands.x != 0 || hands.y != 0) return hands;
  const bool left = HillAhead(-Wings), right = HillAhead(Wings);
  if (!left && !right && !HillAhead(0)) return hands;
  const bool toTheRight = left == right ? !HillAhead(Aside) : left;
  hands.x = toTheRight ? 1 : -1;
  hands.y = invertControls ? 1 : -1;
  return hands;
}

/// Before a ledge it rises without a run, so that it finds its way out of every hollow.
void PlaneController::FloatsUp(const Steering& hands) {
  using namespace engine;
  constexpr float Low = 3, Rises = 5, Firmness = 5;  // units; units a second
  if (!hands.thrust || backsOff_ > 0) return;
  const vec3 ahead = Normalized(Owner().Forward() * vec3(1, 0, 1)), here = Owner().Position();
  const float nose = 2.6f + std::max(GetForwardVelocity(), 0.0f) * 0.35f;
  auto isLandAhead = [&](float above) {
    return Physics::Ray(here + above * Up, ahead, nose,
                        {Layer::Mask(Layer::Terrain), Triggers::Ignored})
        .has_value();
  };
  const bool isHeldUp = isLandAhead(-0.9f) || isLandAhead(-0.15f) || isLandAhead(0.5f);
  if (!isHeldUp || (isLandAhead(Low) && isLandAhead(2 * Low))) return;
  body().AddForce(Up * (Rises - body().Velocity().y) * Firmness, ForceMode::Acceleration);
}

/// Who pushes against a wall or a tree is drawn back from it and turned aside.
bool PlaneController::BacksOff(const Steering& hands) {
  constexpr float Slow = 0.7f, Patience = 1.5f, Lasts = 1.6f, goBackPower = 8, Turns = 60;
  const float seconds = engine::Clock::PhysicsDelta();
  if (backsOff_ <= 0) {
    const bool pushes = hands.thrust || hands.y > 0.5f;
    const bool stands = glm::length(body().Velocity()) < Slow;
    // Who lets go for a moment and pushes again hasn't lost patience any less.
    stuck_ = stands ? std::max(stuck_ + (pushes ? seconds : -seconds), 0.0f) : 0;
    if (stuck_ < Patience) return false;
    stuck_ = 0;
    backsOff_ = Lasts;
  }
  backsOff_ -= seconds;
  thrust_ = 0;
  const float ahead = GetForwardVelocity();
  body().AddForce(Owner().Forward() * (-goBackPower - ahead * 2), ForceMode::Acceleration);
  Turn(0, Turns);
  return true;
}

/// The nose's, in degrees; above 0 it points down.
float PlaneController::Slope(const Steering& hands, float ahead, float lift) const {
  constexpr float TakesOff = 9, Rising = 14, Ceiling = 150;
  constexpr float Glides = 10, GlideSlope = 5, StallSlope = 22;
  float wished = hands.y * pitchSpeed * (invertControls ? -1.0f : 1.0f);
  if (lift < 1 && Height() > 3) return std::max(wished, 0.0f) + (1 - lift) * StallSlope;
  if (ahead < TakesOff) return 0;
  if (hands.thrust && hands.y == 0)
    wished -= Rising * (1 - Height() / Sight);
  else
    wished += std::clamp((Glides + 2 - ahead) * 2, 0.0f, GlideSlope);
  return Owner().Position().y > Ceiling ? std::max(wished, 2.0f) : wished;
}

// Crashes

/// What stops it suddenly was hard.
void PlaneController::FeelBlows() {
  constexpr float Low = 6, HpForEach = 3;
  const float harmless = Height() < Low ? 13 : 8;  // a ledge in its way is no crash
  const vec3 before = std::exchange(lastVelocity_, body().Velocity());
  const float blow = glm::distance(before, lastVelocity_);
  auto* health = isInUse() ? Owner().Get<Health>() : nullptr;
  if (health && blow > harmless) health->OnHit((blow - harmless) * HpForEach, vec3(0), 0);
}

void PlaneController::OfferToTryAgain() {
  using Common::Managers::Manager, Common::Managers::StateMachineManager;
  const Player* player = Player::get();
  const auto* hands = player ? player->Owner().Get<PlayerController>() : nullptr;
  if (!isInUse() || !hands || !hands->showAdPopupOnDeath) return GiveUp();
  auto offer = std::make_shared<States::AdForRespawnStartParameter>();
  offer->buttonOkTextKey = "menu.watch";
  offer->buttonCancelTextKey = "resetworld.return";
  auto close = [] { Manager::Get<StateMachineManager>().PopState(); };
  offer->rewardedTag = "Title";
  offer->onRefuse = [plane = engine::Ref(*this), close] {
    close();
    if (plane) plane->GiveUp();
  };
  offer->onAccept = [plane = engine::Ref(*this), close] {
    close();
    if (plane) plane->Respawn();
  };
  Manager::Get<StateMachineManager>().PushState<States::AdForRespawnState>(offer);
}

/// High above the place of the crash, as good as new.
void PlaneController::Respawn() {
  constexpr float Above = 20, Speed = 12;
  auto* health = Owner().Get<Health>();
  health->SetHp(health->maxHp);
  health->onDieAction = [this] { OfferToTryAgain(); };
  Owner().SetPosition(Dunmarl::PlaceWithRoom(Owner().Position() + engine::Up * Above));
  Owner().SetAngles({0, Owner().Angles().y, 0});
  lastVelocity_ = Owner().Forward() * Speed;
  body().SetVelocity(lastVelocity_);
  body().SetAngularVelocity(vec3(0));
  thrust_ = maximalThrust;
}

/// The plane stays where it is, in need of repair; its pilot gets out. Where players have hit
/// points it costs him his life.
void PlaneController::GiveUp() {
  constexpr float Fatal = 100, Left = 0.2f;
  const bool flown = isInUse();
  StopUsing();
  auto* health = Owner().Get<Health>();
  health->SetHp(health->maxHp * Left);
  health->onDieAction = [this] { OfferToTryAgain(); };
  const Player* player = Player::get();
  if (auto* pilot = flown && player ? player->Owner().Get<Health>() : nullptr) {
    pilot->invulnerability = false;
    pilot->OnHit(Fatal, engine::Up);
  }
}
