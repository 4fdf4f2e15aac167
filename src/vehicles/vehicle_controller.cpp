#include "vehicles/vehicle_controller.h"

#include "combat/health.h"
#include "combat/weapons/armed_player.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "engine/graphics/camera.h"
#include "framework/audio/mixers_manager.h"
#include "player/inventory/player_data.h"
#include "player/movement/places.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "ports/crafting.h"
#include "ports/placed_objects.h"
#include "sky/sun_controller.h"
#include "vehicles/traffic/car_mob.h"
#include "vehicles/vehicle_craftable.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(VehicleController)

using engine::vec3;

namespace {
constexpr const char* HP = "hp";

PlayerController* Hands() {
  return Player::get() ? Player::get()->Owner().Get<PlayerController>() : nullptr;
}

/// Goes there at a steady pace: keys are pressed or not, but nobody turns a wheel at once.
float Towards(float now, float wish) {
  constexpr float ToFull = 0.22f, Back = 0.1f;  // seconds
  const bool onward = std::abs(wish) > std::abs(now) && wish * now >= 0;
  const float step = engine::Clock::PhysicsDelta() / (onward ? ToFull : Back);
  return now + std::clamp(wish - now, -step, step);
}
}  // namespace

void VehicleController::OnCreated() {
  body_ = Owner().Get<engine::Body>();
  if (!seat) seat = Owner();
  lastPosition_ = Owner().Position();
  UseColliders();
  if (lights) lights->SetActive(false);
  auto* health = Owner().Get<Health>();
  if (!health) return;
  health->onDieAction = [this] { Wreck(); };
  health->onHitAction.Add(*this, [this](vec3 way) {
    if (auto* driver = isInUse_ ? ArmedPlayer::get() : nullptr) driver->OnHitEffects(way);
  });
}

VehicleController* VehicleController::Driven() {
  const engine::Object* carrier = Player::get() ? Player::get()->Carrier() : nullptr;
  auto* vehicle = carrier ? carrier->GetInParents<VehicleController>() : nullptr;
  return vehicle && vehicle->isInUse_ ? vehicle : nullptr;
}

void VehicleController::UseColliders() {
  if (colliderStatic) colliderStatic->SetActive(!isInUse_);
  if (colliderRide) colliderRide->SetActive(isInUse_);
}

// Getting in and out

void VehicleController::VehicleActivate() {
  PlayerController* hands = Hands();
  if (!hands || isInUse_) return;
  if (auto* driver = Owner().Get<CarMob>()) driver->HijackCar();
  // Not only Driven(): a vehicle that lost its driver in this frame hasn't noticed yet.
  for (auto* other : engine::FindAll<VehicleController>()) other->StopUsing();
  hands->EnablePlayerVehicleScripts(false, seat,
                                    {.place = Carried::Seated,
                                     .sits = true,
                                     .seenFrom = cameraPosition,
                                     .eyes = insideCameraPosition});
  if (!hands->isInVehicle()) return;
  isInUse_ = true;
  steering_ = wish_ = {};
  lastPosition_ = Owner().Position();
  UseColliders();
  if (auto* fighter = ArmedPlayer::get())
    fighter->OnVehicleEnter(Owner().GetAllInChildren<Weapon>());
  if (engineTurnOnClip) Gameplay::Audio::MixersManager::Play(engineTurnOnClip);
  OnDriver(true);
}

void VehicleController::BeginAt(vec3 place, float yaw) {
  constexpr float Above = 1.5f;  // it settles
  Owner().SetPosition(PlaceNear(place).value_or(place) + engine::Up * Above);
  Owner().SetAngles({0, yaw, 0});
  Dunmarl::PlacedObjects::get().RegisterTransform(Owner());
  VehicleActivate();
}

void VehicleController::StopUsing() {
  if (!std::exchange(isInUse_, false)) return;
  wide_.End();
  view_.End();
  steering_ = wish_ = {};
  if (lights) lights->SetActive(false);
  UseColliders();  // he finds a place beside them
  OnDriver(false);
  if (PlayerController* hands = Hands()) hands->EnablePlayerVehicleScripts(true);
  if (auto* fighter = ArmedPlayer::get()) fighter->OnVehicleExit();
}

void VehicleController::OnDisabled() {
  wide_.End();
  view_.End();
}

// Driving

void VehicleController::OnPhysicsStep() {
  if (WaitsForLand()) return;
  if (!isInUse_) return Rest();
  steering_.x = Towards(steering_.x, wish_.x);
  steering_.y = Towards(steering_.y, wish_.y);
  steering_.isThrustHold = wish_.isThrustHold;
  steering_.isAscendHold = wish_.isAscendHold;
  steering_.isDescendHold = wish_.isDescendHold;
  PushAside();
  ClimbDown();
  Drive();
  Rescue();
}

/// Creatures and people in the way are no walls: they hop aside, unharmed.
void VehicleController::PushAside() {
  using namespace engine;
  constexpr float Slowest = 2, Ahead = 0.12f, Pause = 0.3f;  // units a second; seconds
  vec3 velocity = body_->Velocity();
  if (glm::length(velocity) < Slowest)  // it is held up, or begins to go
    velocity = Owner().Forward() * steering_.y * 2.0f * Slowest;
  const vec3 way = Normalized({velocity.x, 0, velocity.z});
  if (way == vec3(0) || Clock::Time() < nextPush_) return;
  const auto* shape = Owner().GetInChildren<Collider>();
  if (!shape) return;
  const Bounds space = shape->WorldBounds();
  const Physics::Box reach{space.center + velocity * Ahead, space.size + vec3(0.5f, 1.5f, 0.5f)};
  const auto seen = Layer::Mask(Layer::Mobs) | Layer::Mask(Layer::Default);
  for (Collider* met : Physics::Overlap(reach, {seen, Triggers::Ignored, &Owner()})) {
    if (auto* creature = met->Owner().GetInParents<Pushable>()) {
      const vec3 aside = glm::cross(Up, way);
      const float side = glm::dot(met->Owner().Position() - Owner().Position(), aside);
      creature->Push(velocity * 0.7f + aside * (side < 0 ? -4.0f : 4.0f) + Up * 3.0f);
      nextPush_ = Clock::Time() + Pause;
    }
    if (As<CapsuleCollider>(met)) {  // who hops back to where he was stands in nobody's way
      for (auto* part : Owner().GetAllInChildren<Collider>()) Physics::IgnoreCollision(*part, *met);
    }
  }
}

/// On the roof of another vehicle its wheels have no ground: it slides off, to where it is steered.
void VehicleController::ClimbDown() {
  using namespace engine;
  constexpr float Slowest = 2, Slides = 3.5f, Above = 0.5f, Reach = 2;  // units, and units a second
  const vec3 velocity = body_->Velocity();
  const bool wantsAway = steering_.isThrustHold || std::abs(steering_.y) > 0.5f;
  if (!wantsAway || glm::length(velocity) > Slowest ||
      !Physics::Ray(Owner().Position() + Above * Up, -Up, Reach,
                    {Layer::Mask(Layer::Vehicle), Triggers::Ignored, &Owner()}))
    return;
  const vec3 way =
      Owner().Forward() * (steering_.y < 0 && !steering_.isThrustHold ? -Slides : Slides);
  body_->SetVelocity({way.x, std::max(velocity.y, 0.5f), way.z});
}

/// After the hands' own frame.
void VehicleController::OnLateFrame() {
  if (!isInUse_) return;
  const auto* carrier = Hands() && Hands()->isInVehicle() ? Player::get()->Carrier() : nullptr;
  if (!carrier) return StopUsing();  // somebody took him out
  Steer();
  view_.Update(*body_, lookDown, IsAiming());
  if (auto* eyes = Player::get()->Owner().GetInChildren<engine::Camera>())
    wide_.Widen(*eyes, fovChangeType.At(UpdateFov()));
  if (lights) lights->SetActive(SunController::IsNightNow());
  InformOnMovement();
}

void VehicleController::LimitSpeed() const {
  const vec3 velocity = body_->Velocity();
  if (glm::length(velocity) > maxVelocity)
    body_->SetVelocity(engine::Normalized(velocity) * maxVelocity);
}

bool VehicleController::IsAiming() {
  const auto* fighter = ArmedPlayer::get();
  return fighter && fighter->weapon();
}

void VehicleController::Steer() {
  const auto& hands = Player::get()->Movement();
  wish_.x = hands.playerInputX;
  wish_.y = hands.playerInputY;
  const auto* view = States::GameplayStateConnector::Current();
  auto held = [&](const engine::Ref<GameUI::SimpleRepeatButton>& button) {
    return button && button->pressed();
  };
  wish_.isThrustHold = view && held(view->thrustButton);
  wish_.isAscendHold = view && held(view->ascendButton);
  wish_.isDescendHold = view && held(view->descendButton);
}

/// It never outruns the land: before it gets to where none is loaded yet it slows down.
bool VehicleController::WaitsForLand() {
  constexpr float Ahead = 0.5f, Slower = 0.9f;  // seconds; part of the speed that is left
  using Dunmarl::Engine;
  const vec3 velocity = body_->Velocity(), place = Owner().Position();
  if (velocity == vec3(0) || !Engine::Initialized ||
      place.y < Dunmarl::PlayerMovement::MAX_DEPTH ||  // which Rescue cares for
      Engine::PositionToVoxelInfo(place + velocity * Ahead))
    return false;
  const bool isLandHere = bool(Engine::PositionToVoxelInfo(place));
  body_->SetVelocity(isLandHere ? velocity * Slower : vec3(0));
  return isInUse_ || !isLandHere;
}

/// Out of the world, it comes back from above.
void VehicleController::Rescue() {
  using Dunmarl::PlayerMovement;
  const vec3 place = Owner().Position();
  if (place.y > PlayerMovement::MAX_DEPTH) return;
  Owner().SetPosition(
      Dunmarl::PlaceWithRoom({place.x, PlayerMovement::HEIGHT_TO_TELEPORT_IF_FALLING, place.z}));
  body_->SetVelocity(vec3(0));
}

void VehicleController::InformOnMovement() {
  const vec3 from = std::exchange(lastPosition_, Owner().Position());
  const float distance = glm::distance(from, lastPosition_);
  constexpr float Farthest = 33;  // what is farther was no way
  if (distance <= 0 || distance >= Farthest) return;
  Quests::get().OnPlayerWalk(lastPosition_, distance, TravelsBy());
  untold_ += distance;
  if (const int units = int(untold_)) {
    untold_ -= float(units);
    if (const int id = CraftableId(); id >= 0)
      Quests::get().IncreaseQuestOfTypeParametric(QuestType::VehicleDistance, id, units);
  }
}

int VehicleController::CraftableId() const {
  if (const auto* called = Owner().GetInChildren<VehicleCraftable>()) return called->id();
  return spawnedByBlock_ < 0 ? -1
                             : CraftingCatalogue::get().GetCraftableIdFromBlock(spawnedByBlock_);
}

// In the land

std::optional<vec3> VehicleController::RoomInTerrainNear(vec3 place) const {
  return Dunmarl::Standing::Nearest(place, {.width = 2, .height = 2});
}

std::optional<vec3> VehicleController::PlaceNear(vec3 place) const {
  const auto nearest = RoomInTerrainNear(place);
  if (!nearest || !OverlapsVehicleAt(*nearest)) return nearest;
  for (const float distance : {3.0f, 5.0f, 8.0f, 12.0f})
    for (float yaw = 0; yaw < 360; yaw += 45) {
      const vec3 aside = engine::FromEuler({0, yaw, 0}) * engine::Forward * distance;
      const auto other = RoomInTerrainNear(*nearest + aside);
      if (other && !OverlapsVehicleAt(*other)) return other;
    }
  return std::nullopt;
}

/// Tests a sphere, because the vehicle may be turned any way when it spawns.
bool VehicleController::OverlapsVehicleAt(vec3 place) const {
  using namespace engine;
  float radius = 0;
  for (const auto* box : Owner().GetAllInChildren<BoxCollider>(Search::All))
    radius = std::max(radius, glm::length(glm::abs(box->center) + box->size / 2.0f));
  const auto met = Physics::Overlap(Physics::Sphere{place + Up, radius},
                                    {Layer::Mask(Layer::Vehicle), Triggers::Ignored, &Owner()});
  const auto* called = Owner().Get<VehicleCraftable>();
  return std::ranges::any_of(
      met, [&](const Collider* other) { return !called || !called->WouldBring(other->Owner()); });
}

void VehicleController::Go(Leaving how) {
  if (auto* thing = Owner().Get<STController>()) return thing->Leave(how);
  OnLeave(how);
  engine::Destroy(&Owner());
}

void VehicleController::Wreck() {
  if (wreckedTemplate)
    engine::Instantiate(wreckedTemplate->Prototype(), Owner().Position(), engine::NoTurn);
  Go(Leaving::Destroyed);
}

void VehicleController::OnLeave(Leaving how) {
  StopUsing();
  if (auto* driver = Owner().Get<CarMob>()) driver->OnCarPickup();
  PlayerItems& bag = PlayerData::get().playerItems;
  if (how == Leaving::Taken && spawnedByBlock_ > 0) bag.AddToBlocks(spawnedByBlock_, 1);
}

void VehicleController::InitAfterSpawnByPlayer(std::uint16_t block) {
  spawnedByBlock_ = block == Dunmarl::NotLoaded ? -1 : block;
}
void VehicleController::Remember(Common::Model::Settings& record) const {
  if (const auto* health = Owner().Get<Health>()) record.SetFloat(HP, health->hp());
}
void VehicleController::Recall(const Common::Model::Settings& record) {
  if (auto* health = Owner().Get<Health>(); health && record.HasFloat(HP))
    health->SetHp(record.GetFloat(HP));
}
