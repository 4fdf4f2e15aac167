#include "player/hover/doors_hover_action.h"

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

void DoorsHoverAction::Update(const RaycastHitInfo& aim) {
  HoverAction::Update(aim);
  door_ = {};
  for (engine::Collider* seen : {aim.collider.Get(), hoverContext.beforeEyes()})
    if (!door_ && seen && seen->Owner().Layer() == HoverActionsConnector::DOORS_LAYER)
      door_ = DoorAt({seen, {}, {}, {}});
  auto open = ButtonAction::Of<&DoorsHoverAction::OnDoorsClick>(*this);
  if (door_)
    hoverContext.onUseAction = open;
  else
    hoverContext.DisableUseAction(open);
}
