#include "player/hover/camera_events_sender.h"

#include "engine/bodies/capsule_mover.h"
#include "engine/bodies/physics.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "framework/managers/manager.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(CameraEventsSender)

namespace Input = engine::Input;
using engine::vec2, engine::vec3;

namespace {
/// Returns the flower or tall grass that the view ray passes through, or an empty cell. Plants look
/// taller than their colliders, so a physics ray can miss them.
Dunmarl::VoxelInfo PlantAt(vec3 eyes, vec3 forward, float range) {
  constexpr float HalfHeight = 0.35f, HalfWidth = 0.3f;  // the space in which a ray hits a plant
  auto isHit = [&](std::span<const Dunmarl::VoxelInfo> cells) {
    if (cells.empty() || !cells.back().GetVoxelType().isThatFlower) return false;
    const vec3 offset = cells.back().Position() - eyes;
    const vec2 flatOffset(offset.x, offset.z), flatForward(forward.x, forward.z);
    const float squaredLength = glm::dot(flatForward, flatForward);
    if (squaredLength == 0) return true;
    // The point of the ray that is closest to the plant's axis, relative to the plant.
    const vec3 nearest = forward * (glm::dot(flatOffset, flatForward) / squaredLength) - offset;
    return glm::length(vec2(nearest.x, nearest.z)) < HalfWidth && std::abs(nearest.y) < HalfHeight;
  };
  const auto cells = Dunmarl::Engine::VoxelGridRaycast(eyes, forward, range, isHit);
  if (!isHit(cells)) return {};
  Dunmarl::VoxelInfo plant = cells.back();
  plant.adjacentIndex = plant.index.GetAdjacentIndex(Dunmarl::Direction::up);
  return plant;
}

/// Returns the block's cell if the ray hit something that the player can walk through, such as a
/// swing. Returns an empty cell for wide triggers, which mark an area.
Dunmarl::VoxelInfo PassableThingAt(const engine::Physics::Hit& hit) {
  constexpr float MaxWidth = 1.5f;
  const vec3 size = hit.collider->WorldBounds().size;
  const auto* chunk = hit.object->Parent() ? hit.object->Parent()->Get<Dunmarl::Chunk>() : nullptr;
  if (!chunk || !hit.collider->trigger || !hit.object->Get<Dunmarl::ChunkExtension>() ||
      std::max(size.x, size.z) > MaxWidth)
    return {};
  return {chunk->PositionToVoxelIndex(hit.object->Position()),
          chunk->PositionToVoxelIndex(hit.point, hit.normal, true), *chunk};
}
}  // namespace

void CameraEventsSender::OnCreated() {
  movement_ = Owner().Get<Dunmarl::PlayerMovement>();
  if (auto* camera = Owner().GetInChildren<engine::Camera>()) mainCamera_ = camera->Owner();
}

void CameraEventsSender::InitializeWithConnector(States::GameplayStateConnector& view,
                                                 GameUI::AnalogController& stick,
                                                 GameUI::SimpleRepeatButton& stickButton) {
  gameplay_ = view;
  analogInput_ = std::make_unique<Gameplay::UniversalAnalogInput>(stick, stickButton);
  movement_->AssignUnderwaterOverlay(view.underwaterOverlay);
  InitHoverActions();
}

void CameraEventsSender::InitHoverActions() {
  std::vector<HoverActionType> allowed = allowedActions;
  if (allowed.empty()) {
    using enum HoverActionType;
    for (const auto& [name, type] : NamedValues(HoverActionType()))
      if (type != TRAIN_PLACEMENT && type != (survival ? COMMON : SURVIVAL_COMMON) &&
          type != (survival ? DOORS : SURVIVAL_DOORS))
        allowed.push_back(type);
  }
  hoverActions_.clear();
  hoverConnector_ =
      std::make_unique<HoverActionsConnector>(*gameplay_, *movement_, std::move(allowed));
  for (const auto& kind : HoverActionKinds::All())
    if (hoverConnector_->IsHoverActionEnabled(kind.type) && (!kind.exists || kind.exists()))
      hoverActions_.push_back(kind.make(*hoverConnector_));
}

void CameraEventsSender::OnFrame() {
  if (!gameplay_) return;
  UpdateHoverActions();
  UpdateInput();
}

vec3 CameraEventsSender::FacePosition(const engine::CapsuleMover& body) const {
  return Owner().ToWorld(body.center + engine::Up * (body.height / 2) + movement_->cameraOffset);
}

float CameraEventsSender::DistanceToBody(vec3 camera, vec3 forward) const {
  const auto* body = Owner().Get<engine::CapsuleMover>();
  return body ? std::max(glm::dot(FacePosition(*body) - camera, forward) - body->radius, 0.0f) : 0;
}

engine::Collider* CameraEventsSender::FindBeforeEyes(vec3 forward) const {
  constexpr float Range = 2.5f;
  const auto* body = Owner().Get<engine::CapsuleMover>();
  if (!body) return nullptr;
  const auto hit =
      engine::Physics::Ray(FacePosition(*body), forward, Range,
                           {engine::Layer::RaycastDefault, engine::Triggers::Included});
  return hit ? hit->collider : nullptr;
}

void CameraEventsSender::UpdateHoverActions() {
  using namespace engine;
  const vec3 camera = mainCamera_->Position(), forward = mainCamera_->Forward();
  const PlayerGraphic* body = Player::Figure();
  const float range = RANGE + (body ? glm::distance(camera, body->Owner().Position()) : 0);
  // In third person the ray begins at the player, because things between him and the camera are
  // behind him.
  const float skipped = DistanceToBody(camera, forward);
  const vec3 from = camera + forward * skipped;
  aim_ = {};
  aim_.voxelHit = Dunmarl::Engine::VoxelRaycast(from, forward, range - skipped, false);
  auto hit =
      Physics::Ray(from, forward, range - skipped, {Layer::RaycastDefault, Triggers::Included});
  if (hit) aim_.collider = hit->collider, aim_.point = hit->point, aim_.normal = hit->normal;
  if (!hit || hit->object->Get<Dunmarl::Chunk>())  // objects take precedence over plants
    if (auto plant = PlantAt(from, forward, hit ? hit->distance : range - skipped))
      aim_.voxelHit = plant;
  if (hit)
    if (auto thing = PassableThingAt(*hit)) aim_.voxelHit = thing;
  aim_.beforeEyes = FindBeforeEyes(forward);
  hoverConnector_->OnBeforeActionsUpdate();
  for (const auto& action : hoverActions_) action->Update(aim_);
  for (const auto& action : hoverActions_) action->AfterUpdates();
  hoverConnector_->OnAfterActionsUpdate();
}

void CameraEventsSender::UpdateInput() {
  vec2 direction(Input::Horizontal(), Input::Vertical());
  vec2 stick = analogInput_->CalculatePosition();
  // Only the direction of the stick counts: the player always walks at full speed.
  if (analogInput_->IsTouching())
    direction = glm::length(stick) > 0.2f ? glm::normalize(stick) : vec2(0);
  movement_->playerInputX = direction.x;
  movement_->playerInputY = direction.y;
  movement_->jumpPressed = gameplay_->jumpButton->pressed() || Input::Held(engine::Key::Space);
  movement_->fallPressed =
      gameplay_->fallButton->pressed() || Input::Held(engine::Key::LeftControl);
}
