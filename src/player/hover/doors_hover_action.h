#pragma once

#include "player/hover/hover_actions_connector.h"
#include "ports/door_guard.h"

/// Offers the use key on doors, to open and close them.
class DoorsHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  /// The cell of the door or changing room that the collider belongs to; empty for anything else.
  static Dunmarl::VoxelInfo DoorOf(const engine::Collider* collider);
  static void Open(HoverActionsConnector& context, const Dunmarl::VoxelInfo& door);

  void Update(const RaycastHitInfo& aim) override;

 private:
  void OnDoorsClick() { Open(hoverContext, door_); }

  Dunmarl::VoxelInfo door_;
};
