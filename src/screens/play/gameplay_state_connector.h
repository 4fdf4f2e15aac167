#pragma once

#include <array>

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/states/ui_connected_state.h"
#include "screens/play/hud_element.h"
#include "screens/play/picture_row.h"
#include "screens/popups/resource_gathered_animator.h"
#include "screens/widgets/analog_controller.h"
#include "screens/widgets/simple_repeat_area.h"
#include "screens/widgets/simple_repeat_button.h"

/// The action buttons that several features share. A button that only one feature uses needs no
/// entry here: it derives from ActionButton instead.
enum class GameplayActionButton {
  JUMP_BUTTON,
  FALL_BUTTON,
  ADD_BUTTON,
  DIG_BUTTON,
  ROTATE_BUTTON,
  MOUNT_BUTTON,
  USE_BUTTON,
  THRUST_BUTTON,
  ASCEND_BUTTON,
  DESCEND_BUTTON,
  CHANGE_MOVE_MODE,
  FIX_BUTTON,
  FILL_BLUEPRINT_BUTTON,
  RETURN_BUTTON,
  ATTACK_BUTTON,
  FISHING_BUTTON,
  CURE_BUTTON,
  OFFERPACK_BUTTON
};
DESCRIBE_ENUM(GameplayActionButton, JUMP_BUTTON, FALL_BUTTON, ADD_BUTTON, DIG_BUTTON, ROTATE_BUTTON,
              MOUNT_BUTTON, USE_BUTTON, THRUST_BUTTON, ASCEND_BUTTON, DESCEND_BUTTON,
              CHANGE_MOVE_MODE, FIX_BUTTON, FILL_BLUEPRINT_BUTTON, RETURN_BUTTON, ATTACK_BUTTON,
              FISHING_BUTTON, CURE_BUTTON, OFFERPACK_BUTTON)

namespace States {

/// The view of the play screen (HUD), merged from all files in content/UI/Gameplay/. It holds the
/// buttons and read-outs that several features share; a feature adds its own as a HudElement. An
/// action button is shown while it is available (set anew each frame) or offered (claimed for
/// longer), unless something hides it.
///
///   view.SetButtonAvaibility(USE_BUTTON, true);
///   view.SetButtonCallback(USE_BUTTON, [this] { OpenDoor(); });
///   hidden_ = view.SetButtonVisibility({DIG_BUTTON, ADD_BUTTON}, false);  // while driving
///   offer_ = Common::Claim(view.Get(RETURN_BUTTON).offered);
class GameplayStateConnector : public UIConnector {
 public:
  // The action buttons
  engine::Ref<GameUI::SimpleRepeatArea> jumpButton, fallButton;
  engine::Ref<engine::Object> addButton, digButton, rotateBlockButton, mountButton, useButton;
  engine::Ref<GameUI::SimpleRepeatButton> thrustButton, ascendButton, descendButton;
  engine::Ref<engine::Object> changeMoveModeButton, fixButton, fillBlueprintButton, returnButton;
  engine::Ref<GameUI::SimpleRepeatButton> attackButton;
  engine::Ref<engine::Object> fishingButton, cureButton, offerpackButton;

  /// The touch stick for movement, in two styles. GameplayState chooses one.
  engine::Ref<GameUI::AnalogController> analog, moveArrowsAnalog;
  engine::Ref<GameUI::SimpleRepeatButton> analogButton, moveArrowsAnalogButton;
  /// The area on which a dragging finger turns the camera.
  engine::Ref<GameUI::SimpleRepeatButton> rotateButton;
  engine::Ref<GameUI::AnalogController> survivalAnalog;  // the aiming stick on the attack button
  engine::Ref<engine::Image> underwaterOverlay;

  // Read-outs; they are null in editions without them.
  engine::Ref<PictureRow> hp, armor;
  engine::Ref<engine::Text> arrows, time;
  engine::Ref<engine::CanvasGroup> loadingInjector;  // covers the world until the ground is loaded
  engine::Ref<ResourceGatheredAnimator> resourceGatherSpot;

  DESCRIBE(GameplayStateConnector, UIConnector, jumpButton, fallButton, addButton, digButton,
           rotateBlockButton, mountButton, useButton, thrustButton, ascendButton, descendButton,
           changeMoveModeButton, fixButton, fillBlueprintButton, returnButton, attackButton,
           fishingButton, cureButton, offerpackButton, analog, moveArrowsAnalog, analogButton,
           moveArrowsAnalogButton, survivalAnalog, rotateButton, underwaterOverlay, hp, armor,
           arrows, time, loadingInjector, resourceGatherSpot)
  REQUIRED(analog, analogButton, moveArrowsAnalog, moveArrowsAnalogButton, rotateButton,
           underwaterOverlay, loadingInjector)

  /// The HUD of the open world; null outside a world.
  static GameplayStateConnector* Current();

  ActionButton& Get(GameplayActionButton button) const;
  void SetButtonAvaibility(GameplayActionButton button, bool value) {
    Get(button).available = value;
  }
  void SetAllButtonsAvaibility(bool value);
  void SetButtonCallback(GameplayActionButton button, std::function<void()> callback) {
    Get(button).clicked = std::move(callback);
  }
  bool IsButtonShown(GameplayActionButton button) const { return Get(button).Shown(); }

  /// With `visible` false, hides the buttons for as long as the result is kept. With true, it
  /// returns an empty result: assign that over the earlier one to show them again, unless another
  /// caller still hides them.
  [[nodiscard]] Hidden SetButtonVisibility(std::initializer_list<GameplayActionButton> buttons,
                                           bool visible) const;
  /// Hides the whole HUD for as long as the result lives. With `useAction` the use and return
  /// buttons stay.
  [[nodiscard]] Hidden HideUI(bool useAction) const;

  /// Shows the time of day on the HUD's clock, if it has one.
  void UpdateTime(float dayTime);  // `dayTime` runs 0..1 from midnight to midnight
  /// Sets the HUD's health row, if it has one. A `max` of 0 hides the row.
  void UpdateHealth(float current, float max);
  /// Sets the HUD's armour row, if it has one. A `max` of 0 hides the row.
  void UpdateArmor(float current, float max);
  void UpdateArrows(int current, int max);

  void OnCreated() override;
  void OnGui() override;

 private:
  void UpdateElements();
  void LogButtons() const;

  std::array<engine::Ref<ActionButton>, EnumeratorsOfGameplayActionButton.size()> buttons_;
  std::vector<engine::Ref<HudElement>> elements_;  // all HUD elements, including the buttons
  /// The time shown on the HUD's clock, in minutes since midnight; -1 before the first update.
  int previousTime_ = -1;
  int previousArrows_ = -1;
};

}  // namespace States
