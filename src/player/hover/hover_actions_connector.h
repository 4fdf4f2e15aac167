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

  /// CameraEventsSender calls these before and after the hover actions, every frame.
  void OnBeforeActionsUpdate();
  void OnAfterActionsUpdate();

  // These place, dig and rotate an aimed block, with its sound.
  /// Places the held block against the aimed one, or opens it if it is a door. Returns true if a
  /// block was used up.
  bool OnVoxelPlace(const Dunmarl::VoxelInfo& aimed);
  void OnVoxelDestroyed(const Dunmarl::VoxelInfo& aimed);
  void OnVoxelRotate(const Dunmarl::VoxelInfo& aimed);

 private:
  void OnUse() { onUseAction(); }
  void OnFishing() { onFishingAction(); }
  void OnCure() { onCureAction(); }

  Attention useAttention_;  // belongs to the offer in onUseAction
  engine::Ref<View> gameplay_;
  engine::Ref<Dunmarl::PlayerMovement> movement_;
  std::vector<HoverActionType> allowedHoverActions_;
};
