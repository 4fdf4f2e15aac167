#pragma once

#include <initializer_list>
#include <optional>

#include "common/core/claims.h"
#include "framework/states/pellmor_ui_state.h"
#include "player/hover/hover_action.h"
#include "screens/play/gameplay_state_connector.h"

class SunController;
namespace Dunmarl {
class PlayerMovement;
}

namespace States {

/// The screen over the running world. It lies below the pause menu and everything else that is
/// opened in play, and goes when the player leaves the world. Other features reach it as the
/// current screen, and change its buttons through it; while it is closed that does nothing.
class GameplayState : public PellmorUIState<GameplayStateConnector> {
 public:
  bool useMoveArrowsAndroid = false;  // the stick that is drawn as arrows
  bool hasToShowBody = true;          // of the player, once the player may move again
  /// What the player can do in this screen; none: everything there is.
  std::vector<HoverActionType> customHoverActions;
  DESCRIBE(GameplayState, PellmorUIState<GameplayStateConnector>, useMoveArrowsAndroid,
           hasToShowBody, customHoverActions)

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

  /// Opens the pause menu, at its own choice of a panel.
  virtual void OnPause();
  /// Somebody else's window is in front now: play waits in the pause menu.
  void OnPause(bool paused) override;
  /// Opens the picker of blocks.
  void OnBlocks();
  void OnMoveModeChange();
  void UpdateMoveModeButtons();

  // Which buttons the present mode has
  virtual void EnableMoveModeChange(bool enable, bool fallButtonEnable);
  virtual void EnableDigAndAdd(bool enable);
  void SetButtonsVisible(bool mainButtons, bool useButton);
  virtual void DevHideUI() { SetButtonsVisible(false, false); }
  void HideUI(bool useAction) { SetButtonsVisible(false, useAction); }
  void ShowUI() { SetButtonsVisible(true, true); }
  void SetReturnButtonActive(bool active, std::function<void()> returnButtonListener);
  void ShowReturnButton(bool show);
  void EnableFishingUI(bool enable);
  void EnableUnderwaterUI(bool newState);
  void HideUnderwaterOverlay(bool enable);

  /// Gives the player the hands back after a menu or a game of its own.
  void EnableUserMovement();
  /// Shows the held block on the button that places it.
  void UpdateHeldBlockSprite();

  /// The player picked up a resource, or the thing that places a block.
  void OnResourceGathered(int resourceId);
  void OnCraftableGathered(std::uint16_t blockId);
  engine::Event<int> onResourceGathered;

  /// The world's clock.
  SunController* sunController() const;
  Dunmarl::PlayerMovement* playerMovement() const;

 private:
  using Buttons = std::initializer_list<GameplayActionButton>;
  void SetVisible(Buttons buttons, bool visible);
  void SetAvailable(GameplayActionButton button, bool available);
  void ChooseStick();
  void OpenMenu(std::optional<int> panel);
  /// Takes the loading cover away as soon as there is a world to be seen.
  engine::Routine RevealWorld();
  void ShowGathered(TopNotification::Information thing);
  void UpdateDevMode();
  void UpdateEditMode();

  Common::Claim playerRests_;  // while something else is open
  std::uint16_t lastVoxelSet_ = 1;
};

}  // namespace States
