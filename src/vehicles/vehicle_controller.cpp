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
#include "screens/play/key_hint.h"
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

/// Moves a smoothed stick value towards the input for one physics step. Keys are only on or off,
/// which would jerk the wheel.
float Smooth(float value, float input) {
  constexpr float PressTime = 0.22f, ReleaseTime = 0.1f;  // seconds for the whole range
  const bool grows = std::abs(input) > std::abs(value) && input * value >= 0;
  const float step = engine::Clock::PhysicsDelta() / (grows ? PressTime : ReleaseTime);
  return value + std::clamp(input - value, -step, step);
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
  health->onHitAction.Add(*this, [this](vec3 direction) {
    if (auto* driver = isInUse_ ? ArmedPlayer::get() : nullptr) driver->OnHitEffects(direction);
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
  // Stops all other vehicles, not only Driven(): one whose driver was removed in this frame may
  // still be in use.
  for (auto* other : engine::FindAll<VehicleController>()) other->StopUsing();
  hands->EnablePlayerVehicleScripts(false, seat,
                                    {.place = Carried::Seated,
                                     .sits = true,
                                     .seenFrom = cameraPosition,
                                     .eyes = insideCameraPosition});
  if (!hands->isInVehicle()) return;
  isInUse_ = true;
  steering_ = input_ = {};
  lastPosition_ = Owner().Position();
  UseColliders();
  if (auto* fighter = ArmedPlayer::get())
    fighter->OnVehicleEnter(Owner().GetAllInChildren<Weapon>());
  if (engineTurnOnClip) Gameplay::Audio::MixersManager::Play(engineTurnOnClip);
  OnDriver(true);
}

void VehicleController::BeginAt(vec3 position, float yaw) {
  constexpr float DropHeight = 1.5f;  // units above the ground, from which the vehicle drops
  Owner().SetPosition(FreePositionNear(position).value_or(position) + engine::Up * DropHeight);
  Owner().SetAngles({0, yaw, 0});
  Dunmarl::PlacedObjects::get().RegisterTransform(Owner());
  VehicleActivate();
}

void VehicleController::StopUsing() {
  if (!std::exchange(isInUse_, false)) return;
  HideKeyHint();
  fovChange_.End();
  view_.End();
  steering_ = input_ = {};
  if (lights) lights->SetActive(false);
  UseColliders();  // must come before OnDriver, which looks for a free position beside the vehicle
  OnDriver(false);
  if (PlayerController* hands = Hands()) hands->EnablePlayerVehicleScripts(true);
  if (auto* fighter = ArmedPlayer::get()) fighter->OnVehicleExit();
}

void VehicleController::OnDisabled() {
  fovChange_.End();
  view_.End();
}

// Driving

void VehicleController::OnPhysicsStep() {
  if (WaitForTerrain()) return;
  ReturnFromBelowTheWorld();
  if (!isInUse_) return Rest();
  steering_.x = Smooth(steering_.x, input_.x);
  steering_.y = Smooth(steering_.y, input_.y);
  steering_.isThrustHold = input_.isThrustHold;
  steering_.isAscendHold = input_.isAscendHold;
  steering_.isDescendHold = input_.isDescendHold;
  PushCreaturesAside();
  SlideOffVehicles();
  Drive();
}

/// Makes creatures and people in the vehicle's way hop aside, unharmed, so that they don't block
/// it.
void VehicleController::PushCreaturesAside() {
  using namespace engine;
  constexpr float MinSpeed = 2;  // units a second
  // Creatures hop if the vehicle would touch them within LookAhead seconds, and again after Pause
  // seconds at the earliest.
  constexpr float LookAhead = 0.12f, Pause = 0.3f;
  vec3 velocity = body_->Velocity();
  if (glm::length(velocity) < MinSpeed)  // blocked or starting: use the direction of the input
    velocity = Owner().Forward() * steering_.y * 2.0f * MinSpeed;
  const vec3 direction = Normalized({velocity.x, 0, velocity.z});
  if (direction == vec3(0) || Clock::Time() < nextPushTime_) return;
  std::optional<Bounds> hull;
  for (const auto* part : Owner().GetAllInChildren<Collider>())
    if (part->GetBody() == body_.Get() && !part->trigger)
      hull = hull ? hull->Union(part->WorldBounds()) : part->WorldBounds();
  if (!hull) return;
  const Physics::Box reach{hull->center + velocity * LookAhead,
                           hull->size + vec3(0.5f, 1.5f, 0.5f)};
  const auto layers = Layer::Mask(Layer::Mobs) | Layer::Mask(Layer::Default);
  for (Collider* met : Physics::Overlap(reach, {layers, Triggers::Ignored, &Owner()})) {
    if (auto* creature = met->Owner().GetInParents<Pushable>()) {
      const vec3 right = glm::cross(Up, direction);
      const float side = glm::dot(met->Owner().Position() - Owner().Position(), right);
      creature->Push(velocity * 0.7f + right * (side < 0 ? -4.0f : 4.0f) + Up * 3.0f);
      nextPushTime_ = Clock::Time() + Pause;
    }
    if (As<CapsuleCollider>(met)) {  // a person hops back to the same spot, so drive through him
      for (auto* own : Owner().GetAllInChildren<Collider>()) Physics::IgnoreCollision(*own, *met);
    }
  }
}

/// Slides off the roof of another vehicle in the steered direction, because the springs don't find
/// any ground there.
void VehicleController::SlideOffVehicles() {
  using namespace engine;
  // A vehicle slower than MaxSpeed slides with SlideSpeed, both in units a second.
  constexpr float MaxSpeed = 2, SlideSpeed = 3.5f;
  // The ray that looks for a vehicle below starts RayStart units above this one's origin.
  constexpr float RayStart = 0.5f, RayLength = 2;
  const vec3 velocity = body_->Velocity();
  const bool isSteered = steering_.isThrustHold || std::abs(steering_.y) > 0.5f;
  if (!isSteered || glm::length(velocity) > MaxSpeed ||
      !Physics::Ray(Owner().Position() + RayStart * Up, -Up, RayLength,
                    {Layer::Mask(Layer::Vehicle), Triggers::Ignored, &Owner()}))
    return;
  const vec3 slide =
      Owner().Forward() * (steering_.y < 0 && !steering_.isThrustHold ? -SlideSpeed : SlideSpeed);
  body_->SetVelocity({slide.x, std::max(velocity.y, 0.5f), slide.z});
}

/// Runs after PlayerController::OnFrame, which may have taken the player out of the vehicle.
void VehicleController::OnLateFrame() {
  if (!isInUse_) return;
  const auto* carrier = Hands() && Hands()->isInVehicle() ? Player::get()->Carrier() : nullptr;
  if (!carrier) return StopUsing();  // other code has moved the player out
  ReadInput();
  view_.Update(*body_, lookDown, IsAiming());
  if (auto* eyes = Player::get()->Owner().GetInChildren<engine::Camera>())
    fovChange_.Widen(*eyes, fovChangeType.At(UpdateFov()));
  if (lights) lights->SetActive(SunController::IsNightNow());
  ReportTravel();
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

void VehicleController::ReadInput() {
  const auto& hands = Player::get()->Movement();
  input_.x = hands.playerInputX;
  input_.y = hands.playerInputY;
  const auto* view = States::GameplayStateConnector::Current();
  auto held = [&](const engine::Ref<GameUI::SimpleRepeatButton>& button) {
    return button && button->pressed();
  };
  input_.isThrustHold = view && held(view->thrustButton);
  input_.isAscendHold = view && held(view->ascendButton);
  input_.isDescendHold = view && held(view->descendButton);
}

/// Slows the vehicle down before it reaches terrain that isn't loaded yet. Returns true if the
/// vehicle shall do nothing else in this step.
bool VehicleController::WaitForTerrain() {
  // The vehicle brakes if the place that it will reach in LookAhead seconds isn't loaded. Each
  // physics step then multiplies its speed by Braking.
  constexpr float LookAhead = 0.5f, Braking = 0.9f;
  using Dunmarl::Engine;
  const vec3 velocity = body_->Velocity(), position = Owner().Position();
  if (velocity == vec3(0) || !Engine::Initialized ||
      position.y < Dunmarl::PlayerMovement::MAX_DEPTH ||  // ReturnFromBelowTheWorld handles this
      Engine::PositionToVoxelInfo(position + velocity * LookAhead))
    return false;
  const bool isLoadedHere = bool(Engine::PositionToVoxelInfo(position));
  body_->SetVelocity(isLoadedHere ? velocity * Braking : vec3(0));
  return isInUse_ || !isLoadedHere;
}

/// Lets a vehicle that fell out of the world come down from above it.
void VehicleController::ReturnFromBelowTheWorld() {
  constexpr int Width = 5;  // cells of ground on which any vehicle finds a hold
  const vec3 position = Owner().Position();
  if (position.y > Dunmarl::PlayerMovement::MAX_DEPTH) return;
  Owner().SetPosition(Dunmarl::PlaceToComeDown(position, Width));
  body_->SetVelocity(vec3(0));
}

void VehicleController::ReportTravel() {
  const vec3 from = std::exchange(lastPosition_, Owner().Position());
  const float distance = glm::distance(from, lastPosition_);
  constexpr float MinTeleport = 33;  // units; a longer move in one frame is a teleport
  if (distance <= 0 || distance >= MinTeleport) return;
  Quests::get().OnPlayerWalk(lastPosition_, distance, TravelsBy());
  unreportedDistance_ += distance;
  if (const int units = int(unreportedDistance_)) {
    unreportedDistance_ -= float(units);
    if (const int id = CraftableId(); id >= 0)
      Quests::get().IncreaseQuestOfTypeParametric(QuestType::VehicleDistance, id, units);
  }
}

int VehicleController::CraftableId() const {
  if (const auto* craftable = Owner().GetInChildren<VehicleCraftable>()) return craftable->id();
  return spawnedByBlock_ < 0 ? -1
                             : CraftingCatalogue::get().GetCraftableIdFromBlock(spawnedByBlock_);
}

// Spawning and removal

std::optional<vec3> VehicleController::RoomInTerrainNear(vec3 position) const {
  return Dunmarl::Standing::Nearest(position, {.width = 2, .height = 2});
}

std::optional<vec3> VehicleController::FreePositionNear(vec3 position) const {
  const auto nearest = RoomInTerrainNear(position);
  if (!nearest || !OverlapsVehicleAt(*nearest)) return nearest;
  for (const float distance : {3.0f, 5.0f, 8.0f, 12.0f})
    for (float yaw = 0; yaw < 360; yaw += 45) {
      const vec3 offset = engine::FromEuler({0, yaw, 0}) * engine::Forward * distance;
      const auto other = RoomInTerrainNear(*nearest + offset);
      if (other && !OverlapsVehicleAt(*other)) return other;
    }
  return std::nullopt;
}

/// Whether the vehicle would touch another one at the position. The test uses a sphere, because the
/// vehicle may face any direction when it spawns.
bool VehicleController::OverlapsVehicleAt(vec3 position) const {
  using namespace engine;
  float radius = 0;
  for (const auto* box : Owner().GetAllInChildren<BoxCollider>(Search::All))
    radius = std::max(radius, glm::length(glm::abs(box->center) + box->size / 2.0f));
  const auto met = Physics::Overlap(Physics::Sphere{position + Up, radius},
                                    {Layer::Mask(Layer::Vehicle), Triggers::Ignored, &Owner()});
  const auto* craftable = Owner().Get<VehicleCraftable>();
  return std::ranges::any_of(met, [&](const Collider* other) {
    return !craftable || !craftable->WouldBring(other->Owner());
  });
}

void VehicleController::Remove(Leaving how) {
  if (auto* stored = Owner().Get<STController>()) return stored->Leave(how);
  OnLeave(how);
  engine::Destroy(&Owner());
}

void VehicleController::Wreck() {
  if (wreckedTemplate)
    engine::Instantiate(wreckedTemplate->Prototype(), Owner().Position(), engine::NoTurn);
  Remove(Leaving::Destroyed);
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
