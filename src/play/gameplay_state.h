#pragma once

#include "framework/states/pellmor_ui_state.h"
#include "player/hover/hover_action_type.h"
#include "screens/play/gameplay_state_connector.h"

namespace States {

/// The screen over the running world. It lies below the pause menu and everything else that is
/// opened in play, and goes when the player leaves the world. What others want of it stands in
/// screens/play/play.h; what is seen on it, in files of its own (hud_element.h).
class GameplayState : public PellmorUIState<GameplayStateConnector> {
 public:
  bool useMoveArrowsAndroid = false;  // the stick that is drawn as arrows
  bool hasToShowBody = true;          // of the player, once the player may move again
  /// Keeps the clothes screen, the wardrobe, the list of worlds and the world shop from opening by
  /// themselves.
  bool supressAllStartupWindows = false;
  /// What the player can do in this screen; none: everything there is.
  std::vector<HoverActionType> customHoverActions;
  DESCRIBE(GameplayState, PellmorUIState<GameplayStateConnector>, useMoveArrowsAndroid,
           hasToShowBody, supressAllStartupWindows, customHoverActions)

  /// A screen of the mode in which monsters come at night.
  virtual bool hasSurvival() const { return false; }
  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }

  /// May be given a ShouldSaveParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FreezeState() override;
  void UnfreezeState() override;
  void FinishState() override;
  World world() const override;
  void Leave() override {}  // its own buttons lead away

  /// Opens the pause menu, as OpenMenu has it.
  virtual void OnPause(const std::string& panel, std::uint16_t blockCaused);
  /// Somebody else's window is in front now: play waits in the pause menu.
  void OnPause(bool paused) override;
  /// For pictures without buttons; the second time brings them back.
  virtual void DevHideUI();

  /// Gives the player the hands back after a menu or a game of its own.
  void EnableUserMovement();

  /// The player picked up a resource, or the thing that places a block.
  void OnResourceGathered(int resourceId);
  void OnCraftableGathered(int craftableId);

 private:
  void ChooseStick();
  /// Takes the loading cover away as soon as there is a world to be seen.
  engine::Routine RevealWorld();
  void ShowGathered(TopNotification::Information thing);
  void UpdateEditMode();

  Common::Claim playerRests_;  // while something else is open
  Hidden hiddenByDeveloper_;
};

}  // namespace States
