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
constexpr int LooksEach = 10;  // steps

float FromTheEyes(vec3 place) {
  const auto* eyes = CameraHandle::Main();
  return eyes ? glm::distance(eyes->Owner().Position(), place) : 0;
}

/// Surprised, but not for long.
engine::Routine GetOverIt(engine::Ref<HumanMob> person) {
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
  if (!car_ || !way_.Enter(street)) return false;
  const auto* shape = Owner().GetInChildren<engine::Collider>();
  const engine::Bounds space = shape ? shape->WorldBounds() : engine::Bounds{};
  size_ = space.size;
  height_ = Owner().Position().y - space.Min().y;
  body_ = Owner().GetInChildren<engine::Renderer>();
  block_ = block;
  person_ = engine::Random::Value();
  steps_ = engine::Random::Range(0, LooksEach);
  SetLed(true);
  Owner().SetPosition(way_.place() + engine::Up * height_);
  Owner().SetRotation(engine::LookRotation(way_.ahead()));
  return true;
}

/// What moves and drives by forces rests.
void CarMob::SetLed(bool led) {
  car_->body().kinematic = led;
  car_->SetEnabled(!led);
  for (auto* dust : Owner().GetAll<ParticleEmitterBasedOnVelocity>()) dust->SetEnabled(!led);
}

// Driving

void CarMob::OnPhysicsStep() {
  constexpr float SpeedsUp = 3, Brakes = 12;  // units a second²
  const float seconds = engine::Clock::PhysicsDelta();
  if (++steps_ % LooksEach == 0) {
    ahead_ = LookAhead();
    if (way_.crossing() && !way_.isLetIn) way_.isLetIn = MayCross();
    ShowLife();
    if (ahead_ != Ahead::Free)
      Wait(seconds * LooksEach);
    else
      waited_ = 0, hooted_ = false;
  }
  if (ahead_ == Ahead::Free)
    speed_ = std::min(speed_ + SpeedsUp * seconds, vehicleSpeed);
  else
    speed_ = std::max(speed_ - Brakes * seconds, 0.0f);
  if (speed_ == 0) return;
  const vec3 before = way_.place();
  way_.Drive(speed_ * seconds, seconds);
  rolled_ += glm::distance(before, way_.place());
  car_->body().MovePosition(way_.place() + engine::Up * height_);
  car_->body().MoveRotation(engine::LookRotation(way_.ahead()));
}

CarMob::Ahead CarMob::LookAhead() {
  using namespace engine;
  constexpr float Gap = 1.2f, Brakes = 0.45f, Aside = 0.5f, RoomToStart = 6;
  creature_ = nullptr;
  // A blocked car looks as far as at full speed. Otherwise it would creep up in fits and starts.
  const bool blocked = ahead_ != Ahead::Free;
  const float reach = Gap + (blocked ? vehicleSpeed : speed_) * Brakes;
  const vec3 front = way_.place() + way_.ahead() * (size_.z / 2);
  const Physics::Box space{front + way_.ahead() * (reach / 2) + Up * 0.8f,
                           {size_.x, 1, reach},
                           LookRotation(way_.ahead())};
  const Physics::Filter those{Layer::Mask(Layer::Mobs) | Layer::Mask(Layer::Vehicle),
                              Triggers::Ignored, &Owner()};
  const auto obstacles = Physics::Overlap(space, those);
  // A creature is shooed even while the car waits for the player.
  for (const Collider* met : obstacles)
    if (!creature_) creature_ = met->Owner().GetInParents<Mob>();
  if (const Player* player = Player::get(); player && !player->IsInVehicle()) {
    const vec3 between = player->Feet() - front, across = glm::cross(Up, way_.ahead());
    const float far = glm::dot(between, way_.ahead());
    if (far > -0.5f && far < (blocked ? RoomToStart : reach + 1) && std::abs(between.y) < 2 &&
        std::abs(glm::dot(between, across)) < size_.x / 2 + Aside)
      return Ahead::Player;
  }
  if (creature_) return Ahead::Creature;
  if (!obstacles.empty()) {
    const Object& met = obstacles.front()->Owner();
    if (met.GetInParents<CarMob>()) return Ahead::Traffic;
    const auto* vehicle = met.GetInParents<VehicleController>();
    return vehicle && vehicle->isInUse() ? Ahead::Player : Ahead::Thing;
  }
  return way_.IsOpen() ? Ahead::Free : Ahead::NoStreet;
}

/// One after the other.
bool CarMob::MayCross() const {
  constexpr float Same = 8;
  for (const CarMob* other : engine::FindAll<CarMob>())
    if (other != this && other->way_.isLetIn && other->way_.crossing() &&
        glm::distance(*other->way_.crossing(), *way_.crossing()) < Same)
      return false;
  return true;
}

void CarMob::Wait(float seconds) {
  constexpr float Surprise = 0.4f, Patience = 9, ForThePlayer = 25;
  waited_ += seconds;
  const bool isSomebody = ahead_ == Ahead::Player || ahead_ == Ahead::Creature;
  if (isSomebody && waited_ > Surprise) {
    if (!std::exchange(hooted_, true)) Hoot();
    if (creature_) ShooAside(*creature_);
  }
  const float patience = ahead_ == Ahead::Player ? ForThePlayer : Patience + sleepy;
  if (ahead_ == Ahead::NoStreet ? waited_ < 1 : waited_ < patience) return;
  waited_ = 0;
  way_.TurnRound();
  ahead_ = Ahead::Free;
}

/// The creature hops, because one that is talking or resting would ignore a new destination.
void CarMob::ShooAside(Mob& creature) {
  constexpr float Walks = 3, Hops = 4, Pause = 0.7f;  // units; units a second; seconds
  if (engine::Clock::Time() < nextShoo_) return;
  nextShoo_ = engine::Clock::Time() + Pause;
  vec3 aside = glm::cross(engine::Up, way_.ahead());
  if (glm::dot(creature.groundPosition() - way_.place(), aside) < 0) aside = -aside;
  if (auto* legs = creature.navigator())
    legs->SetDestination(creature.groundPosition() + aside * Walks);
  creature.Push((aside + engine::Up * 0.75f) * Hops);
}

void CarMob::Hoot() {
  using Common::Managers::Audio::Sound;
  Sound sound = Sound::InTheWorld(horn, 30);
  sound.pitch = 0.9f + 0.3f * person_;
  sound.Play(&Owner());
}

/// What is only heard and seen from near.
void CarMob::ShowLife() {
  constexpr float Heard = 18, Loudest = 0.35f, DriverSeen = 32, LightSeen = 45;
  const float away = FromTheEyes(way_.place());
  if (auto* sound = Owner().Get<EngineSoundsBasedOnVelocity>(); sound && sound->engineSound) {
    if (away < Heard)
      sound->PlayAtVolume(Loudest * (1 - away / Heard) * (0.4f + 0.6f * speed_ / vehicleSpeed));
    else if (sound->engineSound->IsPlaying())
      sound->engineSound->Stop();
  }
  if (car_->lights) car_->lights->SetActive(away < LightSeen && SunController::IsNightNow());
  if (!driver_ && away < DriverSeen) {
    driver_ = engine::Instantiate("mobs/Person/figure", &*car_->seat);
    if (!driver_) return;
    driver_->SetLocalPosition(-Carried::Seated);
    driver_->Get<PlayerGraphic>()->SetWholeBodyl(HumanMob::FindRandomSkin(person_));
    if (auto* animator = driver_->GetInChildren<engine::Animator>())
      animator->SetBool("sitting", true);
  }
  if (driver_) driver_->SetActive(away < DriverSeen);
}

void CarMob::OnFrame() {
  if (speed_ == 0 || !body_ || !body_->InView()) return;
  auto* car = dynamic_cast<HoverCar*>(car_.Get());
  if (!car) return;
  for (auto& wheel : car->wheels)
    if (wheel) wheel->SetLocalAngles({glm::degrees(rolled_ / car->wheelRadius), 0, 0});
}

// The player takes it

void CarMob::HijackCar() {
  DestroyCar();
  Dunmarl::PlacedObjects::get().RegisterTransform(Owner());
  SummonHuman(Owner().Right() * 2.3f);
}

void CarMob::OnCarPickup() {
  DestroyCar();
  SummonHuman(vec3(0));
}

/// What is left is a car like any other.
void CarMob::DestroyCar() {
  engine::Destroy(driver_);
  SetLed(false);
  for (auto* part : Owner().GetAllInChildren<Dunmarl::MadeFromBlock>())
    part->InitAfterSpawnByPlayer(block_);
  engine::Destroy(this);
}

void CarMob::SummonHuman(vec3 offset) {
  MobsManager* mobs = MobsManager::get();
  const auto place = Standing::Nearest(way_.place() + offset, {.width = 0.6f, .height = 1.6f});
  if (!mobs || !place) return;
  Mob* mob = mobs->Spawn(
      {.kind = MobsContainer::GetMobByName("Person"), .place = *place, .randomNumber = person_});
  auto* person = dynamic_cast<HumanMob*>(mob);
  if (!person) return;
  person->home = *place;
  person->StartRoutine(GetOverIt(*person));
}
