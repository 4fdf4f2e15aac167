#pragma once

#include "player/hover/hover_action.h"
#include "player/movement/player_movement.h"
#include "screens/play/gameplay_state_connector.h"

/// What all hover actions share while a play screen is open.
class HoverActionsConnector : public engine::Referable {
 public:
  using View = States::GameplayStateConnector;
  static constexpr int DOORS_LAYER = engine::Layer::Doors, MOBS_LAYER = engine::Layer::Mobs,
                       CHANGE_CLOTHES_LAYER = engine::Layer::ChangingRooms;

  HoverActionsConnector(View& gameplay, Dunmarl::PlayerMovement& movement,
                        std::vector<HoverActionType> allowedHoverActions);

  /// What the buttons of the same names do in this frame.
  ButtonAction onUseAction, onFishingAction, onCureAction;
  /// Offers an action for the use key. It gets the key unless an earlier offer of this frame beats
  /// its `attention`.
  void EnableUseAction(const ButtonAction& action, Attention attention);
  /// Hides the use button if `action` has the key.
  void DisableUseAction(const ButtonAction& action);

  bool IsHoverActionEnabled(HoverActionType type) const;
  View& gameplay() const { return *gameplay_; }
  Dunmarl::PlayerMovement& movement() const { return *movement_; }

  /// Around the actions' updates, each frame.
  void OnBeforeActionsUpdate();
  void OnAfterActionsUpdate();

  // What the hand does to an aimed block, with its sound.
  /// Places the held block against it, or opens it if it is a door. False if the player keeps what
  /// is in the hand.
  bool OnVoxelPlace(const Dunmarl::VoxelInfo& aimed);
  void OnVoxelDestroyed(const Dunmarl::VoxelInfo& aimed);
  void OnVoxelRotate(const Dunmarl::VoxelInfo& aimed);

 private:
  void OnUse() { onUseAction(); }
  void OnFishing() { onFishingAction(); }
  void OnCure() { onCureAction(); }

  Attention useAttention_;  // of onUseAction
  engine::Ref<View> gameplay_;
  engine::Ref<Dunmarl::PlayerMovement> movement_;
  std::vector<HoverActionType> allowedHoverActions_;
};
