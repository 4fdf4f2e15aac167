#pragma once

#include "framework/states/pellmor_ui_state.h"
#include "player/hover/hover_action_type.h"
#include "screens/play/gameplay_state_connector.h"

namespace States {

/// The play screen, shown over the running world. It stays at the bottom of the screen stack until
/// the player leaves the world. Other code reaches it through screens/play/play.h; its HUD elements
/// are described in hud_element.h.
class GameplayState : public PellmorUIState<GameplayStateConnector> {
 public:
  bool useMoveArrowsAndroid = false;  // uses the touch stick that is drawn as arrows
  bool hasToShowBody = true;          // shows the player's body and legs when play resumes
  /// Keeps the clothes screen, the wardrobe, the list of worlds and the world shop from opening by
  /// themselves.
  bool supressAllStartupWindows = false;
  /// The hover actions that this screen allows. Empty means the default set.
  std::vector<HoverActionType> customHoverActions;
  DESCRIBE(GameplayState, PellmorUIState<GameplayStateConnector>, useMoveArrowsAndroid,
           hasToShowBody, supressAllStartupWindows, customHoverActions)

  /// True in the editions where monsters come at night; it selects the survival hover actions.
  virtual bool hasSurvival() const { return false; }
  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }

  /// Starts play in the loaded world. If `parameter` is a ShouldSaveParameter that says so, it
  /// saves the world at once.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FreezeState() override;
  void UnfreezeState() override;
  void FinishState() override;
  World world() const override;
  void Leave() override {}  // Escape is handled by the HUD's own buttons

  /// Opens the pause menu at the named panel; empty means its default one. `blockCaused` is the
  /// block whose recipe the crafting panel shows, or 0.
  virtual void OnPause(const std::string& panel, std::uint16_t blockCaused);
  /// Hides the toasts, which would cover the menu's tabs, until play resumes.
  void PostponeToasts();
  /// Opens the pause menu when the window loses the focus.
  void OnPause(bool paused) override;
  /// Toggles the whole HUD, for screenshots.
  virtual void DevHideUI();

  /// Lifts the block on movement that this screen sets while another one covers it, and shows or
  /// hides the player's body as `hasToShowBody` says.
  void EnableUserMovement();

  /// Shows on the HUD the icon of a resource that the player has just picked up, if crafting is
  /// enabled.
  void OnResourceGathered(int resourceId);
  /// Shows on the HUD the icon of a crafted item that the player has just picked up, if crafting is
  /// enabled.
  void OnCraftableGathered(int craftableId);

 private:
  void ChooseStick();
  /// Fades the loading cover out once the ground around the player is loaded, or after four seconds
  /// at the latest.
  engine::Routine RevealWorld();
  void ShowGathered(TopNotification::Information thing);
  void UpdateEditMode();

  Common::Claim playerRests_;  // blocks the player's movement while another screen is on top
  Hidden hiddenByDeveloper_;
  std::vector<TopNotification::Information> postponedToasts_;
};

}  // namespace States
