#pragma once

#include "player/hover/hover_actions_connector.h"
#include "player/hover/selected_block.h"

/// Offers the building buttons: it places the held block, digs and rotates what is aimed at, and
/// outlines it.
class VoxelHoverAction : public HoverAction {
 public:
  explicit VoxelHoverAction(HoverActionsConnector& context);

  void Update(const RaycastHitInfo& aim) override;

  /// While set, these actions replace the normal placing and digging of blocks. Blueprints use
  /// them.
  ButtonAction customAddAction, customDeleteAction;
  /// While set, it replaces the hint that the player aims at nothing in reach to build on.
  ButtonAction customAddHint;
  /// Sets `customAddAction` to `action` if `wanted`; otherwise clears it if it is `action`.
  void SetCustomAddAction(const ButtonAction& action, bool wanted);
  /// Sets `customDeleteAction` to `action` if `wanted`; otherwise clears it if it is `action`.
  void SetCustomDeleteAction(const ButtonAction& action, bool wanted);

  /// Whether the player is far enough from the cell to place a block against it. A block below the
  /// feet or above the head is never too near.
  bool CanAddBlock(const Dunmarl::VoxelInfo& cell) const;

 protected:
  /// Clears the target and hides the outline.
  void ClearTarget();

 private:
  /// Returns the cell that the player aims at. If nothing is aimed at, it is the gap above a player
  /// who looks up out of a narrow shaft.
  Dunmarl::VoxelInfo CellToBuildAt() const;

  /// The creature or vehicle that the collider belongs to, if digging may remove it.
  Removable* RemovableOf(const engine::Collider* collider) const;
  bool MayDigCell() const { return (!guard_ || guard_->AllowsDigging(cell_)) && !CarriesTrain(); }
  bool MayRotateCell() const { return !guard_ || guard_->AllowsRotating(cell_); }
  void UpdateOutline();
  /// In edit mode, calls OnLook of the block under the mouse pointer, however far away it is.
  void UpdateDeveloperCursor();

  void OnAdd();
  /// Shows the hint "Too far away".
  void TellDistance() const;
  /// Does so if the aim ray hit nothing, at most once a minute.
  void ShowOutOfReachHint();
  /// True if the aimed block is a rail with something removable on it, usually a train.
  bool CarriesTrain() const;
  void OnDig();
  void OnRotate();

  engine::Ref<SelectedBlock> selectedBlock_;
  // The buttons' target; at most one of thing_ and cell_ is set.
  engine::Ref<Removable> thing_;
  Dunmarl::VoxelInfo cell_;
  /// The aimed object if a block spawned it, else null. It can forbid digging or rotating that
  /// block.
  engine::Ref<BlockGuard> guard_;
  bool isDoor_ = false;      // the aimed cell is a door or a changing room
  bool outOfReach_ = false;  // the aim ray hit nothing
  double nextHintTime_ = 0;  // the earliest game time for another "Too far away" hint
};
