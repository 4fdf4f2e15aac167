#pragma once

#include "player/hover/hover_action.h"
#include "player/movement/player_movement.h"
#include "screens/play/gameplay_state_connector.h"

/// The context that all hover actions share while a play screen is open: the HUD, the player's
/// movement, and the offers for the shared buttons.
class HoverActionsConnector : public engine::Referable {
 public:
  using View = States::GameplayStateConnector;
  static constexpr int DOORS_LAYER = engine::Layer::Doors, MOBS_LAYER = engine::Layer::Mobs,
                       CHANGE_CLOTHES_LAYER = engine::Layer::ChangingRooms;

  HoverActionsConnector(View& gameplay, Dunmarl::PlayerMovement& movement,
                        std::vector<HoverActionType> allowedHoverActions);

  /// What the use, fishing and cure buttons do in this frame; empty if nothing is offered.
  ButtonAction onUseAction, onFishingAction, onCureAction;
  /// Offers `action` for the use key in this frame. The action gets the key unless an earlier offer
  /// of this frame has a higher priority (`attention`).
  void EnableUseAction(const ButtonAction& action, Attention attention);
  /// Withdraws this frame's offer for the use key, if that offer is `action`.
  void DisableUseAction(const ButtonAction& action);

  bool IsHoverActionEnabled(HoverActionType type) const;
  View& gameplay() const { return *gameplay_; }
  Dunmarl::PlayerMovement& movement() const { return *movement_; }

  /// Clears the last frame's offers, and makes all shared buttons unavailable except those for
  /// moving.
  void OnBeforeActionsUpdate();
  /// Makes the use and cure buttons available if an action was offered for them in this frame.
  void OnAfterActionsUpdate();

  /// Places the held block against the aimed one, with its sound, or opens the aimed block if it is
  /// a door. Returns true if something was placed; the caller takes it from the inventory.
  bool OnVoxelPlace(const Dunmarl::VoxelInfo& aimed);
  /// Digs the block that the player aims at, plays its sound, and reports that to quests.
  void OnVoxelDestroyed(const Dunmarl::VoxelInfo& aimed);
  /// Rotates the block that the player aims at.
  void OnVoxelRotate(const Dunmarl::VoxelInfo& aimed);

 private:
  void OnUse() { onUseAction(); }
  void OnFishing() { onFishingAction(); }
  void OnCure() { onCureAction(); }

  Attention useAttention_;  // the priority of the action in onUseAction against other offers
  engine::Ref<View> gameplay_;
  engine::Ref<Dunmarl::PlayerMovement> movement_;
  std::vector<HoverActionType> allowedHoverActions_;
};
