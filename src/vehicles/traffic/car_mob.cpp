#include "vehicles/traffic/car_mob.h"

#include "common/scene/camera_handle.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "mobs/human_mob.h"
#include "mobs/mob_navigator.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "ports/placed_objects.h"
#include "sky/sun_controller.h"
#include "vehicles/moving_effects.h"
#include "vehicles/road/hover_car.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(CarMob)

using engine::vec3;
namespace Standing = Dunmarl::Standing;

namespace {
constexpr int StepsPerLook = 10;  // physics steps from one search for obstacles to the next

float DistanceToCamera(vec3 position) {
  const auto* camera = CameraHandle::Main();
  return camera ? glm::distance(camera->Owner().Position(), position) : 0;
}

/// Plays the reaction of a driver who has lost his car: he protests, and soon cheers up.
engine::Routine ReactToLoss(engine::Ref<HumanMob> person) {
  co_await engine::Seconds(0.5);
  if (!person) co_return;
  person->Listen();
  person->Gesture("refuse");
  co_await engine::Seconds(2.6);
  if (person) person->Listen();
  if (person) person->Gesture("cheer");
}
}  // namespace

bool CarMob::Begin(Dunmarl::Index street, std::uint16_t block) {
  car_ = Owner().Get<VehicleController>();
  if (!car_ || !navigator_.Enter(street)) return false;
  const auto* shape = Owner().GetInChildren<engine::Collider>();
  const engine::Bounds space = shape ? shape->WorldBounds() : engine::Bounds{};
  size_ = space.size;
  height_ = Owner().Position().y - space.Min().y;
  body_ = Owner().GetInChildren<engine::Renderer>();
  block_ = block;
  person_ = engine::Random::Value();
  steps_ = engine::Random::Range(0, StepsPerLook);
  SetDriven(true);
  Owner().SetPosition(navigator_.position() + engine::Up * height_);
  Owner().SetRotation(engine::LookRotation(navigator_.forward()));
  return true;
}

/// Switches between the kinematic movement of traffic and the forces of a parked or player-driven
/// car.
void CarMob::SetDriven(bool driven) {
  car_->body().kinematic = driven;
  car_->SetEnabled(!driven);
  for (auto* dust : Owner().GetAll<ParticleEmitterBasedOnVelocity>()) dust->SetEnabled(!driven);
}

// Driving

void CarMob::OnPhysicsStep() {
  constexpr float Acceleration = 3, Braking = 12;  // units a second²
  const float seconds = engine::Clock::PhysicsDelta();
  if (++steps_ % StepsPerLook == 0) {
    ahead_ = LookAhead();
    if (navigator_.crossing() && !navigator_.isLetIn) navigator_.isLetIn = MayCross();
    UpdateNearEffects();
    if (ahead_ != Ahead::Free)
      Wait(seconds * StepsPerLook);
    else
      waited_ = 0, hooted_ = false;
  }
  if (ahead_ == Ahead::Free)
    speed_ = std::min(speed_ + Acceleration * seconds, vehicleSpeed);
  else
    speed_ = std::max(speed_ - Braking * seconds, 0.0f);
  if (speed_ == 0) return;
  const vec3 before = navigator_.position();
  navigator_.Drive(speed_ * seconds, seconds);
  rolled_ += glm::distance(before, navigator_.position());
  car_->body().MovePosition(navigator_.position() + engine::Up * height_);
  car_->body().MoveRotation(engine::LookRotation(navigator_.forward()));
}

CarMob::Ahead CarMob::LookAhead() {
  using namespace engine;
  // The car keeps Gap units from things in front of it, and SideMargin units from the player beside
  // its way. It starts again when the player is more than RoomToStart units ahead.
  constexpr float Gap = 1.2f, SideMargin = 0.5f, RoomToStart = 6;
  constexpr float BrakingTime = 0.45f;  // seconds; at a higher speed the car looks farther ahead
  creature_ = nullptr;
  // A waiting car only starts when the way is free for its full speed. Otherwise it would follow
  // the obstacle in small jerks.
  const bool blocked = ahead_ != Ahead::Free;
  const float reach = Gap + (blocked ? vehicleSpeed : speed_) * BrakingTime;
  const vec3 front = navigator_.position() + navigator_.forward() * (size_.z / 2);
  const Physics::Box space{front + navigator_.forward() * (reach / 2) + Up * 0.8f,
                           {size_.x, 1, reach},
                           LookRotation(navigator_.forward())};
  const Physics::Filter those{Layer::Mask(Layer::Mobs) | Layer::Mask(Layer::Vehicle),
                              Triggers::Ignored, &Owner()};
  const auto obstacles = Physics::Overlap(space, those);
  // A creature is shooed even while the car waits for the player.
  for (const Collider* met : obstacles)
    if (!creature_) creature_ = met->Owner().GetInParents<Mob>();
  if (const Player* player = Player::get(); player && !player->IsInVehicle()) {
    const vec3 between = player->Feet() - front, across = glm::cross(Up, navigator_.forward());
    const float distance = glm::dot(between, navigator_.forward());
    if (distance > -0.5f && distance < (blocked ? RoomToStart : reach + 1) &&
        std::abs(between.y) < 2 && std::abs(glm::dot(between, across)) < size_.x / 2 + SideMargin)
      return Ahead::Player;
  }
  if (creature_) return Ahead::Creature;
  if (!obstacles.empty()) {
    const Object& met = obstacles.front()->Owner();
    if (met.GetInParents<CarMob>()) return Ahead::Traffic;
    const auto* vehicle = met.GetInParents<VehicleController>();
    return vehicle && vehicle->isInUse() ? Ahead::Player : Ahead::Thing;
  }
  return navigator_.IsOpen() ? Ahead::Free : Ahead::NoStreet;
}

/// Returns false while another car is on the crossing.
bool CarMob::MayCross() const {
  constexpr float SameCrossing = 8;  // units; centres that are closer belong to the same crossing
  for (const CarMob* other : engine::FindAll<CarMob>())
    if (other != this && other->navigator_.isLetIn && other->navigator_.crossing() &&
        glm::distance(*other->navigator_.crossing(), *navigator_.crossing()) < SameCrossing)
      return false;
  return true;
}

void CarMob::Wait(float seconds) {
  // Seconds: the car hoots at someone in its way after HootDelay. It turns round after Timeout, or
  // after PlayerTimeout if the player is in its way.
  constexpr float HootDelay = 0.4f, Timeout = 9, PlayerTimeout = 25;
  waited_ += seconds;
  const bool isAlive = ahead_ == Ahead::Player || ahead_ == Ahead::Creature;
  if (isAlive && waited_ > HootDelay) {
    if (!std::exchange(hooted_, true)) Hoot();
    if (creature_) ShooAside(*creature_);
  }
  const float timeout = ahead_ == Ahead::Player ? PlayerTimeout : Timeout + sleepy;
  if (waited_ < (ahead_ == Ahead::NoStreet ? 1 : timeout)) return;
  waited_ = 0;
  navigator_.TurnRound();
  ahead_ = Ahead::Free;
}

/// Sends a creature out of the car's way. It also hops, because one that is talking or resting
/// would ignore a new destination.
void CarMob::ShooAside(Mob& creature) {
  // The creature walks WalkDistance units aside, and hops with about HopSpeed units a second. The
  // next creature is sent away after Pause seconds at the earliest.
  constexpr float WalkDistance = 3, HopSpeed = 4, Pause = 0.7f;
  if (engine::Clock::Time() < nextShooTime_) return;
  nextShooTime_ = engine::Clock::Time() + Pause;
  vec3 aside = glm::cross(engine::Up, navigator_.forward());
  if (glm::dot(creature.groundPosition() - navigator_.position(), aside) < 0) aside = -aside;
  if (auto* legs = creature.navigator())
    legs->SetDestination(creature.groundPosition() + aside * WalkDistance);
  creature.Push((aside + engine::Up * 0.75f) * HopSpeed);
}

void CarMob::Hoot() {
  using Common::Managers::Audio::Sound;
  Sound sound = Sound::InTheWorld(horn, 30);
  sound.pitch = 0.9f + 0.3f * person_;
  sound.Play(&Owner());
}

/// Updates the engine sound, the lights and the driver's figure, which exist only near the camera.
void CarMob::UpdateNearEffects() {
  // Distances from the camera, in units, up to which the sound, the driver and the lights are on.
  constexpr float SoundRange = 18, DriverRange = 32, LightRange = 45;
  constexpr float MaxVolume = 0.35f;
  const float distance = DistanceToCamera(navigator_.position());
  if (auto* sound = Owner().Get<EngineSoundsBasedOnVelocity>(); sound && sound->engineSound) {
    if (distance < SoundRange)
      sound->PlayAtVolume(MaxVolume * (1 - distance / SoundRange) *
                          (0.4f + 0.6f * speed_ / vehicleSpeed));
    else if (sound->engineSound->IsPlaying())
      sound->engineSound->Stop();
  }
  if (car_->lights) car_->lights->SetActive(distance < LightRange && SunController::IsNightNow());
  if (!driver_ && distance < DriverRange) {
    driver_ = engine::Instantiate("mobs/Person/figure", &*car_->seat);
    if (!driver_) return;
    driver_->SetLocalPosition(-Carried::Seated);
    driver_->Get<PlayerGraphic>()->SetWholeBodyl(HumanMob::FindRandomSkin(person_));
    if (auto* animator = driver_->GetInChildren<engine::Animator>())
      animator->SetBool("sitting", true);
  }
  if (driver_) driver_->SetActive(distance < DriverRange);
}

void CarMob::OnFrame() {
  if (speed_ == 0 || !body_ || !body_->InView()) return;
  auto* car = dynamic_cast<HoverCar*>(car_.Get());
  if (!car) return;
  for (auto& wheel : car->wheels)
    if (wheel) wheel->SetLocalAngles({glm::degrees(rolled_ / car->wheelRadius), 0, 0});
}

// When the player takes the car

void CarMob::HijackCar() {
  EndTraffic();
  Dunmarl::PlacedObjects::get().RegisterTransform(Owner());
  SummonHuman(Owner().Right() * 2.3f);
}

void CarMob::OnCarPickup() {
  EndTraffic();
  SummonHuman(vec3(0));
}

/// Turns the traffic car into an ordinary parked car.
void CarMob::EndTraffic() {
  engine::Destroy(driver_);
  SetDriven(false);
  for (auto* component : Owner().GetAllInChildren<Dunmarl::MadeFromBlock>())
    component->InitAfterSpawnByPlayer(block_);
  engine::Destroy(this);
}

void CarMob::SummonHuman(vec3 offset) {
  MobsManager* mobs = MobsManager::get();
  const auto position =
      Standing::Nearest(navigator_.position() + offset, {.width = 0.6f, .height = 1.6f});
  if (!mobs || !position) return;
  Mob* mob = mobs->Spawn({.kind = MobsContainer::GetMobByName("Person"),
                          .position = *position,
                          .randomNumber = person_});
  auto* person = dynamic_cast<HumanMob*>(mob);
  if (!person) return;
  person->home = *position;
  person->StartRoutine(ReactToLoss(*person));
}
