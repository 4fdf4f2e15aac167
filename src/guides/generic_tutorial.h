// A step-by-step tutorial: it darkens the screen except for a hole around one target, explains the
// target, and advances when the player presses it.
//
//   auto& guide = Owner().Add<GenericTutorial>();
//   guide.startMethod = GenericTutorial::TutorialStartMethod::CALLBACK;
//   guide.infoPanelTemplate = engine::Load<engine::Template>("guides/words");
//   guide.tutorialSteps = {{.element = oven,
//                           .shape = GenericTutorial::Shape::CIRCLE,
//                           .infoKey = "cooking.guide.oven",
//                           .infoDefaultText = "Put the dough in here",
//                           .tutorialCallbacks = {{.buttonsToActivate = {ovenButton}}}}};
//   guide.StartTutorial();
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/core/claims.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/core/event.h"
#include "engine/core/template.h"
#include "framework/config/translate_text.h"
#include "guides/generic_tutorial_mask_generator.h"

/// A step-by-step tutorial that darkens the screen except for a hole around a target. A press in
/// the hole reaches the target only through the step's callbacks. The tutorial ends if the target
/// disappears or this component is disabled, so the screen never stays dark.
class GenericTutorial : public engine::Component {
 public:
  /// When the tutorial starts: with this component, on a click of `triggeringButton`, or when its
  /// owner calls StartTutorial.
  enum class TutorialStartMethod { ON_START, ON_BUTTON, CALLBACK };
  using Shape = GenericTutorialMaskGenerator::Shape;
  /// When a tutorial step's callback runs. Within a step the order is INIT, SPAWN (after
  /// `delayBefore`), ELEMENT_CLICK, CHANGE (after `delayAfter`).
  enum class CallbackType { ON_ELEMENT_CLICK, ON_STEP_INIT, ON_STEP_SPAWN, ON_STEP_CHANGE };

  /// A tutorial callback's call of a named member function (see OPERATIONS) on an object's
  /// components.
  struct Event {
    engine::Ref<engine::Object> target{};
    std::string operation{}, argument{};
    DESCRIBE(Event, void, target, operation, argument)
  };
  struct TutorialCallback {
    CallbackType type = CallbackType::ON_ELEMENT_CLICK;
    std::vector<engine::Ref<engine::Button>> buttonsToActivate{};  // clicked when the callback runs
    std::vector<Event> eventsToActivate{};
    std::function<void()> action{};
    DESCRIBE(TutorialCallback, void, type, buttonsToActivate, eventsToActivate)

    void DoIt() const;
  };
  struct TutorialStep {
    engine::Ref<engine::Object> element{};  // the target: a widget or a 3D object
    Shape shape = Shape::CUSTOM;
    std::string infoKey{}, infoDefaultText{};
    /// Real seconds to wait before the step is shown, and after the player presses its target.
    float delayBefore = 0, delayAfter = 0;
    std::vector<TutorialCallback> tutorialCallbacks{};
    TranslateText::OnVisitText translationVisitor{};
    std::function<void(engine::Object&)> configInfoPanelAfterSpawn{};
    DESCRIBE(TutorialStep, void, element, shape, infoKey, infoDefaultText, delayBefore, delayAfter,
             tutorialCallbacks)
  };

  engine::Color darkColor{0, 0, 0, 0.7f};
  engine::Ref<engine::Button> triggeringButton;
  TutorialStartMethod startMethod = TutorialStartMethod::ON_START;
  bool pauseGameOnTutorial = false;
  /// True: pressing a step's target advances the tutorial; false: the owner calls NextStep.
  bool autoChangeSteps = true;
  /// Ignores the player's taps and clicks until the next step is shown.
  bool blockInputBetweenSteps = false;
  /// If true, a press outside the highlighted area ends the tutorial, and does what it does without
  /// one.
  bool endsOutside = false;
  std::shared_ptr<engine::Template> infoPanelTemplate;  // must contain a TranslateText
  /// The arrow that points at a step's highlighted area; its picture must point right.
  std::shared_ptr<engine::Template> arrowTemplate;
  /// The picture that shapes the highlighted area of a Shape::CUSTOM step.
  std::shared_ptr<engine::Sprite> customShapeSprite;
  std::vector<TutorialStep> tutorialSteps;
  DESCRIBE(GenericTutorial, engine::Component, darkColor, triggeringButton, startMethod,
           pauseGameOnTutorial, autoChangeSteps, blockInputBetweenSteps, endsOutside,
           infoPanelTemplate, arrowTemplate, customShapeSprite, tutorialSteps)

  /// Starts at the first step; a running tutorial restarts.
  void StartTutorial();
  /// Goes to the next step after `delay` real seconds. After the last step the tutorial ends.
  void NextStep(float delay = 0);
  void EndTutorial();
  bool IsRunning() const { return running_; }
  /// Raised when the tutorial ends, whether finished or cut short.
  engine::Event<> ended;
  int currentStep() const { return currentStep_; }

  void OnStart() override;
  void OnLateFrame() override;
  void OnDisabled() override { EndTutorial(); }

 private:
  void SetTutorialStep();
  void SpawnTutorialStepElements(const TutorialStep& step);
  void RunCallback(const TutorialStep& step, CallbackType type) const;
  void OnTutorialButtonClicked();
  void EnableInput(bool enable) const;
  engine::Routine DoAfter(float seconds, std::function<void()> action);

  /// Returns the area to highlight, in pixels. It is empty while a 3D object is out of sight.
  static engine::Rect CalculateTargetRect(const engine::Object& element);
  bool IsPressedOutside() const;
  /// Answers a press on the darkened screen: the words shake.
  void Refuse() const;
  engine::Object& GetMaskObject();
  void ClearMask();
  void InstantiateButtonOnMask(engine::Rect hole);
  void SpawnInfoPanel(const TutorialStep& step, engine::Rect hole);
  void SpawnArrow(engine::Rect hole);

  engine::Ref<engine::Object> mask_;
  engine::Ref<engine::Object> target_;  // the target of the step on screen
  engine::Rect hole_;
  engine::vec2 screen_{0};
  int currentStep_ = 0;
  bool running_ = false;
  Common::Claim noPopups_;  // keeps popups from opening during the tutorial
  Common::Claim gamePaused_;
  bool awaitsPress_ = false;  // true while a step is on screen and waits for a tap or click
  double lastSeen_ = 0;       // real time at which the current step's target object was last active
};
DESCRIBE_ENUM_IN(GenericTutorial, TutorialStartMethod, ON_START, ON_BUTTON, CALLBACK)
DESCRIBE_ENUM_IN(GenericTutorial, CallbackType, ON_ELEMENT_CLICK, ON_STEP_INIT, ON_STEP_SPAWN,
                 ON_STEP_CHANGE)
