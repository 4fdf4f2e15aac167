#pragma once

#include "player/hover/hover_actions_connector.h"

/// Places the held block, digs and turns what is aimed at.
class VoxelHoverAction : public HoverAction {
 public:
  explicit VoxelHoverAction(HoverActionsConnector& context);

  void Update(const RaycastHitInfo& aim) override;

  /// In place of placing and digging, while they are set.
  std::function<void()> customAddAction, customDeleteAction;

 private:
  void OnAdd();
  void OnDig();
  void OnRotate();
};
