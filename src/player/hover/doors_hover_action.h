#pragma once

#include "player/hover/hover_actions_connector.h"
#include "ports/door_guard.h"

/// Opens and closes doors.
class DoorsHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  /// The cell of the door or changing room that is aimed at, or none. They can be aimed at as a
  /// whole, also where one sees through them.
  static Dunmarl::VoxelInfo DoorAt(const RaycastHitInfo& aim);
  static void Open(HoverActionsConnector& context, const Dunmarl::VoxelInfo& door);

  void Update(const RaycastHitInfo& aim) override;

 private:
  void OnDoorsClick() { Open(hoverContext, door_); }

  Dunmarl::VoxelInfo door_;
};
