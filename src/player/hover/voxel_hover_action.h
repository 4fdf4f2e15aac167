#pragma once

#include "player/hover/hover_actions_connector.h"
#include "player/hover/selected_block.h"

/// Offers the building buttons: it places the held block, digs and rotates what is aimed at, and
/// outlines it.
class VoxelHoverAction : public HoverAction {
 public:
  explicit VoxelHoverAction(HoverActionsConnector& context);

  void Update(const RaycastHitInfo& aim) override;

  /// While set, these replace placing and digging. Blueprints use them.
  ButtonAction customAddAction, customDeleteAction;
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
  /// The aimed cell, or else the gap above a player who looks up out of a narrow shaft.
  Dunmarl::VoxelInfo PlaceToBuildAt() const;

  /// The creature or vehicle that the collider belongs to, if digging may remove it.
  Removable* RemovableOf(const engine::Collider* collider) const;
  bool MayDigCell() const { return (!guard_ || guard_->AllowsDigging(cell_)) && !CarriesTrain(); }
  bool MayRotateCell() const { return !guard_ || guard_->AllowsRotating(cell_); }
  void UpdateOutline();
  /// In edit mode, calls OnLook of the block under the mouse pointer, however far away it is.
  void UpdateDeveloperCursor();

  void OnAdd();
  /// Shows the hint "Too far away" if the aim ray hit nothing, at most once a minute.
  void ShowOutOfReachHint();
  /// Whether a train stands on the aimed rails, which protects them.
  bool CarriesTrain() const;
  void OnDig();
  void OnRotate();

  engine::Ref<SelectedBlock> selectedBlock_;
  // The buttons' target; at most one of thing_ and cell_ is set.
  engine::Ref<Removable> thing_;
  Dunmarl::VoxelInfo cell_;
  engine::Ref<BlockGuard> guard_;  // the aimed object, if a block spawned it
  bool isDoor_ = false;            // cell_ is a door or a changing room
  bool outOfReach_ = false;        // the aim ray hit nothing
  double nextHintTime_ = 0;        // the earliest game time for another "Too far away" hint
};
