#pragma once

#include <array>
#include <functional>

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/states/ui_connected_state.h"
#include "screens/popups/resource_gathered_animator.h"
#include "screens/widgets/analog_controller.h"
#include "screens/widgets/simple_repeat_area.h"
#include "screens/widgets/simple_repeat_button.h"

/// The buttons of the play screen that come and go with what the player can do.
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

/// The view of the play screen (HUD). An action button is seen while it is both available (the
/// player could do it now, decided anew each frame) and visible (the present mode has it at all,
/// changed with the mode). Nobody else switches the buttons' objects.
///
///   view.SetButtonAvaibility(GameplayActionButton::USE_BUTTON, true);
///   view.SetButtonCallback(GameplayActionButton::USE_BUTTON, [this] { OpenDoor(); });
class GameplayStateConnector : public UIConnector {
 public:
  using OnButtonClicked = std::function<void()>;

  // The action buttons
  engine::Ref<GameUI::SimpleRepeatArea> jumpButton, fallButton;
  engine::Ref<engine::Object> addButton, digButton, rotateBlockButton, mountButton, useButton;
  engine::Ref<GameUI::SimpleRepeatButton> thrustButton, ascendButton, descendButton;
  engine::Ref<engine::Object> changeMoveModeButton, fixButton, fillBlueprintButton, returnButton;
  engine::Ref<GameUI::SimpleRepeatButton> attackButton;
  engine::Ref<engine::Object> fishingButton, cureButton, offerpackButton;

  engine::Ref<engine::Button> pauseButton;
  engine::Ref<engine::Button> blocksButton;  // shows the held block and opens the picker of blocks
  engine::Ref<engine::Image> heldBlockImage, addButtonBlockImage;
  engine::Ref<engine::Image> walkModeSprite, flyModeSprite;  // on the button of the move mode
  /// The movement stick; two looks of which the screen chooses one.
  engine::Ref<GameUI::AnalogController> analog, moveArrowsAnalog;
  engine::Ref<GameUI::SimpleRepeatButton> analogButton, moveArrowsAnalogButton;
  /// Dragging on it turns the view.
  engine::Ref<GameUI::SimpleRepeatButton> rotateButton;
  engine::Ref<engine::Image> underwaterOverlay;

  // Read-outs; a screen without one leaves it out
  engine::Ref<engine::Text> hp, armor, arrows, time;
  engine::Ref<engine::Object> fpsCounter;
  engine::Ref<engine::CanvasGroup> loadingInjector;  // covers the world until the ground is there
  engine::Ref<ResourceGatheredAnimator> resourceGatherSpot;

  DESCRIBE(GameplayStateConnector, UIConnector, jumpButton, fallButton, addButton, digButton,
           rotateBlockButton, mountButton, useButton, thrustButton, ascendButton, descendButton,
           changeMoveModeButton, fixButton, fillBlueprintButton, returnButton, attackButton,
           fishingButton, cureButton, offerpackButton, pauseButton, blocksButton, heldBlockImage,
           addButtonBlockImage, walkModeSprite, flyModeSprite, analog, moveArrowsAnalog,
           analogButton, moveArrowsAnalogButton, rotateButton, underwaterOverlay, hp, armor, arrows,
           time, fpsCounter, loadingInjector, resourceGatherSpot)
  REQUIRED(pauseButton, blocksButton, heldBlockImage, addButtonBlockImage, walkModeSprite,
           flyModeSprite, analog, analogButton, moveArrowsAnalog, moveArrowsAnalogButton,
           rotateButton, underwaterOverlay, loadingInjector)

  /// Filled by the screen.
  OnButtonClicked onPauseButtonClicked, onBlocksButtonClicked, onMoveModeChangeButtonClicked,
      onReturnButtonClicked, onOfferpackButtonClicked;

  void SetButtonAvaibility(GameplayActionButton button, bool value);
  void SetAllButtonsAvaibility(bool value);
  void SetButtonVisibility(GameplayActionButton button, bool value);
  /// What a click does. The last one set counts.
  void SetButtonCallback(GameplayActionButton button, OnButtonClicked callback);
  bool IsButtonShown(GameplayActionButton button) const;

  /// Read-outs, told each frame. Only what changed is written.
  void UpdateTime(float dayTime);  // 0..1 from midnight to midnight
  void UpdateHealth(float current, float max);
  void UpdateArmor(float current, float max);
  void UpdateArrows(int current, int max);

  /// Shows what the player holds now; none hides it.
  void ShowHeldBlock(const std::shared_ptr<engine::Sprite>& icon);
  /// Draws the eye to the held block.
  void AnimateAddButton();

  void OnCreated() override;
  void OnGui() override;

 private:
  static constexpr std::size_t Count = EnumeratorsOfGameplayActionButton.size();
  struct ActionButton {
    engine::Ref<engine::Object> object;
    OnButtonClicked callback;
    bool available = false, visible = true;
  };
  ActionButton& Get(GameplayActionButton button) { return buttons_[static_cast<int>(button)]; }
  void Click(GameplayActionButton button);
  void UpdateButtons();
  void LogButtons() const;

  std::array<ActionButton, Count> buttons_;
  bool buttonsDirty_ = true;
  int previousTime_ = -1;  // minutes of the day
  float previousHp_ = -1, previousArmor_ = -1;
  int previousArrows_ = -1;
};

}  // namespace States
