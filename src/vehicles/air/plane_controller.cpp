#include "vehicles/air/plane_controller.h"

#include <ranges>

#include "combat/health.h"
#include "combat/weapons/armed_player.h"
#include "economy/ad_for_respawn_state.h"
#include "engine/animation/animator.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "player/movement/places.h"
#include "player/player.h"
#include "screens/play/key_hint.h"

REGISTER_COMPONENT(PlaneController)

using engine::vec3;

void PlaneController::OnCreated() {
  FlyingVehicle::OnCreated();
  ShowRunningObjects(false);
  auto* health = Owner().Get<Health>();
  if (health && !canBeDestroyed) health->onDieAction = [this] { OnHitPointsGone(); };
}

void PlaneController::OnDriver(bool sits) {
  FlyingVehicle::OnDriver(sits);
  lastVelocity_ = body().Velocity();
  offerIsOpen_ = false;
  ShowRunningObjects(sits);
  if (auto* animator = model->GetInChildren<engine::Animator>())
    animator->SetTrigger(sits ? "Start" : "Stop");
  if (sits) ShowKeyHint("plane.keys", "Hold Shift to fly, S to climb, W to dive");
}

void PlaneController::ShowRunningObjects(bool running) const {
  for (const auto& object : gameobjectsToDisableWhileStopped)
    if (object) object->SetActive(running);
}

// Flight

void PlaneController::Fly(const Steering& pilot) {
  constexpr float MinThrust = 0.01f, BeforeObstacle = 0.8f;
  lastVelocity_ = body().Velocity();
  const Steering input = Assisted(pilot);
  const float seconds = engine::Clock::PhysicsDelta();
  const vec3 nose = Owner().Forward();
  const bool forwardObstacle = ObstacleAlong(nose, obstacleForwardCheck);
  if (isOnGround() && forwardObstacle) body().AddForce(-nose * goBackPower);

  if (input.isThrustHold) thrust_ = std::min(thrust_ + seconds * accelarate, maximalThrust);
  if (thrust_ > MinThrust) {
    const float pitch = isOnGround() ? std::min(input.y, 0.0f) : input.y;
    body().AddOwnTorque(vec3(pitch * pitchSpeed, input.x * yawSpeed, 0) * seconds);
    body().AddForce(nose * thrust_ + engine::Up * std::abs(GetForwardVelocity() * liftFactor));
  }
  thrust_ *= dumpValue * (forwardObstacle ? BeforeObstacle : 1);
  FakePlaneRotation(input.x);
  LevelBodyRoll();

  if (!ignoreRaycastChecks &&
      (isOnGround() || forwardObstacle || ObstacleAlong(Owner().Up(), obstacleUpCheck)))
    Hover(input.y);
  else
    body().AddForce(-engine::Up * gravityPower, engine::ForceMode::Acceleration);
}

bool PlaneController::ObstacleAlong(vec3 direction, float length) const {
  using namespace engine;
  return Physics::Ray(Owner().Position(), direction, length,
                      {Layer::RaycastDefault, Triggers::Ignored, &Owner()})
      .has_value();
}

/// Carries the plane near the ground. Its tail sinks when the pilot pulls the stick back, because
/// the hover points of the tail are raised.
void PlaneController::Hover(float pitchInput) {
  constexpr float TailAtRest = 0.39f, TailTravel = 0.61f;
  for (HoverPoint& tail : hoverPoints | std::views::drop(2) | std::views::take(2))
    tail.at.y = TailAtRest + TailTravel * engine::Clamp01(-pitchInput);
  HoverForce{hoverForce, hoverDamping}.Lift(body(), hoverPoints);
  for (const HoverPoint& point : hoverPoints)
    if (!point.Carried()) body().AddForceAt(-engine::Up * gravityForce, Owner().ToWorld(point.at));
}

/// Rolls the body back to level, also while the stick is held: a climbing turn would roll it over.
void PlaneController::LevelBodyRoll() const {
  const vec3 angles = Owner().Angles();
  const float roll = std::remainder(angles.z, 360.0f);
  if (std::abs(roll) > 1.5f * returnToZeroAngle)
    Owner().SetAngles({angles.x, angles.y, roll - std::copysign(returnToZeroAngle, roll)});
}

// Model and camera

/// Rolls the model with the sideways stick: quickly at first, then more and more slowly.
void PlaneController::FakePlaneRotation(float stickX) {
  constexpr float DeadZone = 0.39f, TurnRate = 0.08f;
  float rollPower = stickX;
  if (isOnGround() || std::abs(stickX) < DeadZone) {
    if (!analogStick) return;
    if (std::abs(currentAngleValue_) < epsilon) {
      currentAngleValue_ = 0;
      return TurnModel(engine::NoTurn, TurnRate);
    }
    const float rolled = std::abs(currentAngleValue_) / maxAngle;
    rollPower = -std::copysign(rolled * 0.9f + 0.1f, currentAngleValue_);
  }
  const float fraction =
      std::clamp(rollPower / angleDumpValue + currentAngleValue_ / maxAngle, -1.0f, 1.0f);
  currentAngleValue_ = fraction * maxAngle;
  const float shown = maxAngle * (std::log(std::abs(fraction) + 0.02f) * 0.25f + 1);
  TurnModel(engine::FromEuler({0, 0, -std::copysign(shown, fraction)}), TurnRate);
}

float PlaneController::CameraStep() {
  return glm::dot(body().Velocity(), body().Velocity()) / maximumVelocity;
}

// Crashes

void PlaneController::OnCollision(engine::Object&) {
  if (!isInUse() || glm::distance(lastVelocity_, body().Velocity()) < crashSpeed) return;
  if (auto* pilot = ArmedPlayer::get()) pilot->OnHitEffects(engine::Up);
  OfferToTryAgain();
}

void PlaneController::OnHitPointsGone() {
  if (!OfferToTryAgain()) GiveUp();
}

/// Offers the pilot of a crashed plane to fly on after an ad. Returns false if there is no pilot,
/// or if this edition makes no such offers.
bool PlaneController::OfferToTryAgain() {
  using Common::Managers::Manager, Common::Managers::StateMachineManager;
  if (!isInUse() || !Player::get()->Owner().Get<PlayerController>()->showAdPopupOnDeath)
    return false;
  if (std::exchange(offerIsOpen_, true)) return true;
  auto offer = std::make_shared<States::AdForRespawnStartParameter>();
  offer->buttonOkTextKey = "menu.watch";
  offer->buttonCancelTextKey = "resetworld.return";
  auto close = [] { Manager::Get<StateMachineManager>().PopState(); };
  offer->rewardedTag = "Title";
  offer->onRefuse = [plane = engine::Ref(*this), close] {
    engine::Log::Info("Refused!");
    close();
    if (plane) plane->GiveUp();
  };
  offer->onAccept = [plane = engine::Ref(*this), close] {
    engine::Log::Info("Ad watched. Popping ads state and respawning.");
    close();
    if (plane) plane->Respawn();
  };
  Manager::Get<StateMachineManager>().PushState<States::AdForRespawnState>(offer);
  return true;
}

/// Puts the plane high above the crash site, fully repaired and already flying.
void PlaneController::Respawn() {
  // The plane starts Above units over the crash site, with Speed units a second.
  constexpr float Above = 20, Speed = 12;
  offerIsOpen_ = false;
  if (auto* health = Owner().Get<Health>()) {
    health->SetHp(health->maxHp);
    if (!canBeDestroyed) health->onDieAction = [this] { OnHitPointsGone(); };
  }
  Owner().SetPosition(Dunmarl::PlaceWithRoom(Owner().Position() + engine::Up * Above));
  Owner().SetAngles({0, Owner().Angles().y, 0});
  lastVelocity_ = Owner().Forward() * Speed;
  body().SetVelocity(lastVelocity_);
  body().SetAngularVelocity(vec3(0));
  thrust_ = std::min(ThrustFor(Speed), maximalThrust);
}

/// The plane stays where it is and needs repair. The pilot gets out, and dies in games where the
/// player has hit points.
void PlaneController::GiveUp() {
  // The crash takes FatalDamage hit points from the pilot. The plane keeps at most the fraction
  // HpLeft of its maximum hit points.
  constexpr float FatalDamage = 100, HpLeft = 0.2f;
  const bool flown = isInUse();
  StopUsing();
  if (auto* health = Owner().Get<Health>()) {
    const float damaged = health->maxHp * HpLeft;
    health->SetHp(health->IsDead() ? damaged : std::min(health->hp(), damaged));
    if (!canBeDestroyed) health->onDieAction = [this] { OnHitPointsGone(); };
  }
  const Player* player = Player::get();
  if (auto* pilot = flown && player ? player->Owner().Get<Health>() : nullptr) {
    pilot->invulnerability = false;
    pilot->OnHit(FatalDamage, engine::Up, 1, DamageCause::Crash);
  }
}
