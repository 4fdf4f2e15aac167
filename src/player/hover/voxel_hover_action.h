#pragma once

#include "player/hover/hover_actions_connector.h"
#include "player/hover/selected_block.h"

/// Places the held block, digs and turns what is aimed at, and frames it.
class VoxelHoverAction : public HoverAction {
 public:
  explicit VoxelHoverAction(HoverActionsConnector& context);

  void Update(const RaycastHitInfo& aim) override;

  /// In place of placing and digging, while they are set.
  ButtonAction customAddAction, customDeleteAction;

  /// The player is far enough away from the cell to place a block against it.
  bool CanAddBlock(const Dunmarl::VoxelInfo& cell) const;

 protected:
  /// Nothing is aimed at.
  void Forget();

 private:
  /// The cell that is aimed at, or that of a roof that is missing.
  Dunmarl::VoxelInfo PlaceToBuildAt() const;

  /// The creature or vehicle that the collider belongs to, if digging may remove it.
  Removable* RemovableOf(const engine::Collider* collider) const;
  bool MayDigCell() const { return (!guard_ || guard_->AllowsDigging(cell_)) && !CarriesTrain(); }
  bool MayRotateCell() const { return !guard_ || guard_->AllowsRotating(cell_); }
  void UpdateOutline();
  /// In edit mode, calls OnLook of the block under the mouse pointer, however far away it is.
  void UpdateDeveloperCursor();

  void OnAdd();
  /// Once in a while, to who works at nothing.
  void TellWhatIsReached();
  /// A train stands on these rails, and would fall.
  bool CarriesTrain() const;
  void OnDig();
  void OnRotate();

  engine::Ref<SelectedBlock> selectedBlock_;
  // What the buttons work on: one of these, or none.
  engine::Ref<Removable> thing_;
  Dunmarl::VoxelInfo cell_;
  engine::Ref<BlockGuard> guard_;  // of the aimed object; usually null
  bool isDoor_ = false;            // the cell, or a changing room
  bool outOfReach_ = false;        // whatever he looks at
  double tellsAgain_ = 0;          // game time
};
