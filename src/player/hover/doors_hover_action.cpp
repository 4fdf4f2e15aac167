#include "player/hover/doors_hover_action.h"

#include "common/scene/camera_handle.h"
#include "engine/bodies/capsule_mover.h"
#include "voxel/behaviours/door_trigger.h"

using Dunmarl::VoxelInfo;

// The night of monsters stops nobody from opening a door.
static const HoverActionKind<DoorsHoverAction> doors{HoverActionType::DOORS, 2},
    survivalDoors{HoverActionType::SURVIVAL_DOORS, 5};

VoxelInfo DoorsHoverAction::DoorAt(const RaycastHitInfo& aim) {
  if (!aim.collider) return {};
  const engine::Object& object = aim.collider->Owner();
  if (object.Layer() != HoverActionsConnector::DOORS_LAYER &&
      object.Layer() != HoverActionsConnector::CHANGE_CLOTHES_LAYER)
    return {};
  auto* door = object.GetInChildren<Dunmarl::DoorTrigger>();
  return door ? door->voxelInfo : VoxelInfo();
}

void DoorsHoverAction::Open(HoverActionsConnector& context, const VoxelInfo& door) {
  if (door && DoorGuard::get().MayOpen(door.Position())) context.OnVoxelPlace(door);
}

VoxelInfo DoorsHoverAction::DoorAhead() const {
  constexpr float Reach = 2.5f;
  const auto& movement = hoverContext.movement();
  const auto* body = movement.Owner().Get<engine::CapsuleMover>();
  const engine::Camera* camera = CameraHandle::Main();
  if (!body || !camera) return {};
  const engine::vec3 eyes = movement.Owner().ToWorld(
      body->center + engine::Up * (body->height / 2) + movement.cameraOffset);
  const auto hit = engine::Physics::Ray(eyes, camera->Owner().Forward(), Reach,
                                        {engine::Layer::Seen, engine::Triggers::Included});
  return hit && hit->object->Layer() == HoverActionsConnector::DOORS_LAYER
             ? DoorAt({hit->collider, hit->point, hit->normal, {}})
             : VoxelInfo();
}

void DoorsHoverAction::Update(const RaycastHitInfo& aim) {
  HoverAction::Update(aim);
  const bool aimed =
      aim.collider && aim.collider->Owner().Layer() == HoverActionsConnector::DOORS_LAYER;
  door_ = aimed ? DoorAt(aim) : DoorAhead();
  auto open = ButtonAction::Of<&DoorsHoverAction::OnDoorsClick>(*this);
  if (door_)
    hoverContext.onUseAction = open;
  else
    hoverContext.DisableUseAction(open);
}
