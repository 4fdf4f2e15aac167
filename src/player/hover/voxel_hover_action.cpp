#include "player/hover/voxel_hover_action.h"

#include "quests/quests.h"
#include "voxel/types/voxel.h"

using enum GameplayActionButton;

static const HoverActionKind<VoxelHoverAction> common{HoverActionType::COMMON, 1};

VoxelHoverAction::VoxelHoverAction(HoverActionsConnector& context) : HoverAction(context) {
  context.gameplay().SetButtonCallback(ADD_BUTTON, [this] { OnAdd(); });
  context.gameplay().SetButtonCallback(DIG_BUTTON, [this] { OnDig(); });
  context.gameplay().SetButtonCallback(ROTATE_BUTTON, [this] { OnRotate(); });
}

void VoxelHoverAction::Update(const RaycastHitInfo& aim) {
  HoverAction::Update(aim);
  hoverContext.gameplay().SetButtonAvaibility(ADD_BUTTON, true);
  hoverContext.gameplay().SetButtonAvaibility(DIG_BUTTON, true);
}

void VoxelHoverAction::OnAdd() {
  if (customAddAction) return customAddAction();
  if (hitInfo.voxelHit && hoverContext.OnVoxelPlace(hitInfo.voxelHit))
    Quests::get().OnBlockPut(Dunmarl::ExampleInventory::HeldBlock);
}

void VoxelHoverAction::OnDig() {
  if (customDeleteAction) return customDeleteAction();
  if (hitInfo.voxelHit) hoverContext.OnVoxelDestroyed(hitInfo.voxelHit);
}

void VoxelHoverAction::OnRotate() {
  if (hitInfo.voxelHit) hoverContext.OnVoxelRotate(hitInfo.voxelHit);
}
