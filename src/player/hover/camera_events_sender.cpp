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
/// A flower or tall grass in the middle of the view. They are seen much taller than what stops
/// feet, and so rays.
Dunmarl::VoxelInfo PlantAt(vec3 eyes, vec3 ahead, float range) {
  constexpr float Top = 0.35f, HalfWidth = 0.3f;
  auto isSeen = [&](std::span<const Dunmarl::VoxelInfo> cells) {
    if (cells.empty() || !cells.back().GetVoxelType().isThatFlower) return false;
    const vec3 way = cells.back().Position() - eyes;
    const vec2 level(way.x, way.z), onward(ahead.x, ahead.z);
    const float speed = glm::dot(onward, onward);
    if (speed == 0) return true;
    const vec3 nearest = ahead * (glm::dot(level, onward) / speed) - way;
    return glm::length(vec2(nearest.x, nearest.z)) < HalfWidth && std::abs(nearest.y) < Top;
  };
  const auto cells = Dunmarl::Engine::VoxelGridRaycast(eyes, ahead, range, isSeen);
  if (!isSeen(cells)) return {};
  Dunmarl::VoxelInfo plant = cells.back();
  plant.adjacentIndex = plant.index.GetAdjacentIndex(Dunmarl::Direction::up);
  return plant;
}

/// The cell of a thing that one walks through, such as a swing. What is wider is a place.
Dunmarl::VoxelInfo PassableThingAt(const engine::Physics::Hit& hit) {
  constexpr float Widest = 1.5f;
  const vec3 size = hit.collider->WorldBounds().size;
  const auto* chunk = hit.object->Parent() ? hit.object->Parent()->Get<Dunmarl::Chunk>() : nullptr;
  if (!chunk || !hit.collider->trigger || !hit.object->Get<Dunmarl::ChunkExtension>() ||
      std::max(size.x, size.z) > Widest)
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

float CameraEventsSender::DistanceToBody(vec3 camera, vec3 ahead) const {
  const auto* body = Owner().Get<engine::CapsuleMover>();
  return body ? std::max(glm::dot(FacePosition(*body) - camera, ahead) - body->radius, 0.0f) : 0;
}

engine::Collider* CameraEventsSender::FindBeforeEyes(vec3 ahead) const {
  constexpr float Range = 2.5f;
  const auto* body = Owner().Get<engine::CapsuleMover>();
  if (!body) return nullptr;
  const auto hit =
      engine::Physics::Ray(FacePosition(*body), ahead, Range,
                           {engine::Layer::RaycastDefault, engine::Triggers::Included});
  return hit ? hit->collider : nullptr;
}

void CameraEventsSender::UpdateHoverActions() {
  using namespace engine;
  const vec3 camera = mainCamera_->Position(), ahead = mainCamera_->Forward();
  const PlayerGraphic* body = Player::Figure();
  const float range = RANGE + (body ? glm::distance(camera, body->Owner().Position()) : 0);
  // Seen from behind, what stands between the camera and the player is out of the hands' reach.
  const float passed = DistanceToBody(camera, ahead);
  const vec3 from = camera + ahead * passed;
  aim_ = {};
  aim_.voxelHit = Dunmarl::Engine::VoxelRaycast(from, ahead, range - passed, false);
  auto hit = Physics::Ray(from, ahead, range - passed, {Layer::RaycastDefault, Triggers::Included});
  if (hit) aim_.collider = hit->collider, aim_.point = hit->point, aim_.normal = hit->normal;
  if (!hit || hit->object->Get<Dunmarl::Chunk>())  // people and things come first
    if (auto plant = PlantAt(from, ahead, hit ? hit->distance : range - passed))
      aim_.voxelHit = plant;
  if (hit)
    if (auto thing = PassableThingAt(*hit)) aim_.voxelHit = thing;
  aim_.beforeEyes = FindBeforeEyes(ahead);
  hoverConnector_->OnBeforeActionsUpdate();
  for (const auto& action : hoverActions_) action->Update(aim_);
  for (const auto& action : hoverActions_) action->AfterUpdates();
  hoverConnector_->OnAfterActionsUpdate();
}

void CameraEventsSender::UpdateInput() {
  vec2 wish(Input::Horizontal(), Input::Vertical());
  vec2 stick = analogInput_->CalculatePosition();
  // The stick tells the direction only: there is no half speed.
  if (analogInput_->IsTouching())
    wish = glm::length(stick) > 0.2f ? glm::normalize(stick) : vec2(0);
  movement_->playerInputX = wish.x;
  movement_->playerInputY = wish.y;
  movement_->jumpPressed = gameplay_->jumpButton->pressed() || Input::Held(engine::Key::Space);
  movement_->fallPressed =
      gameplay_->fallButton->pressed() || Input::Held(engine::Key::LeftControl);
}
