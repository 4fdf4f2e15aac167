/*
 * Offers the use key for a door that is aimed at or before the eyes, and opens it by passing its
 * cell to OnVoxelPlace, as if the player clicked the block. DoorOf and Open are static, so other
 * code can use them without an action.
 */
#include "player/hover/doors_hover_action.h"

#include "voxel/behaviours/door_trigger.h"

using Dunmarl::VoxelInfo;

// Doors also open during the monster nights.
static const HoverActionKind<DoorsHoverAction> doors{HoverActionType::DOORS},
    survivalDoors{HoverActionType::SURVIVAL_DOORS};

VoxelInfo DoorsHoverAction::DoorOf(const engine::Collider* collider) {
  if (!collider) return {};
  const engine::Object& object = collider->Owner();
  // Changing rooms are accepted here, though Update below offers the key only for the doors layer.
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
  const auto seen = FindCollider(aim, NearRange{0}, [](const engine::Collider& collider) {
    return collider.Owner().Layer() == HoverActionsConnector::DOORS_LAYER && DoorOf(&collider);
  });
  // Without a target this becomes an empty cell, which clears the last frame's door.
  door_ = DoorOf(seen.thing);
  if (door_)
    hoverContext.EnableUseAction(ButtonAction::Of<&DoorsHoverAction::OnDoorsClick>(*this),
                                 seen.attention);
}
