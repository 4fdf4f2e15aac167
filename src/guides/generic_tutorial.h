// A guide that goes step by step: it darkens the screen but for the one thing that matters, says
// what to do with it, and goes on when the player presses there.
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

/// A press in the hole reaches the thing itself only through the step's callbacks. When the thing
/// goes, or this component does, the guide ends: the screen never stays dark.
class GenericTutorial : public engine::Component {
 public:
  /// With this component, with the triggering button, or when its owner says so.
  enum class TutorialStartMethod { ON_START, ON_BUTTON, CALLBACK };
  using Shape = GenericTutorialMaskGenerator::Shape;
  /// In the order of a step, but for the press that comes before its end.
  enum class CallbackType { ON_ELEMENT_CLICK, ON_STEP_INIT, ON_STEP_SPAWN, ON_STEP_CHANGE };

  /// Calls an operation (see OPERATIONS) of an object's components by its name.
  struct Event {
    engine::Ref<engine::Object> target{};
    std::string operation{}, argument{};
    DESCRIBE(Event, void, target, operation, argument)
  };
  struct TutorialCallback {
    CallbackType type = CallbackType::ON_ELEMENT_CLICK;
    std::vector<engine::Ref<engine::Button>> buttonsToActivate{};  // are pressed
    std::vector<Event> eventsToActivate{};
    std::function<void()> action{};
    DESCRIBE(TutorialCallback, void, type, buttonsToActivate, eventsToActivate)

    void DoIt() const;
  };
  struct TutorialStep {
    engine::Ref<engine::Object> element{};  // a widget, or a thing in the world
    Shape shape = Shape::CUSTOM;
    std::string infoKey{}, infoDefaultText{};
    float delayBefore = 0, delayAfter = 0;  // real seconds, before it is shown and after its press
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
  bool autoChangeSteps = true;          // with a press; else its owner calls NextStep
  bool blockInputBetweenSteps = false;  // after a press, until the next step is shown
  bool endsOutside = false;             // a press beside the hole ends it; else it does nothing
  std::shared_ptr<engine::Template> infoPanelTemplate;  // has a TranslateText
  std::shared_ptr<engine::Template> arrowTemplate;      // points to the right
  std::shared_ptr<engine::Sprite> customShapeSprite;    // the hole of the shape CUSTOM
  std::vector<TutorialStep> tutorialSteps;
  DESCRIBE(GenericTutorial, engine::Component, darkColor, triggeringButton, startMethod,
           pauseGameOnTutorial, autoChangeSteps, blockInputBetweenSteps, endsOutside,
           infoPanelTemplate, arrowTemplate, customShapeSprite, tutorialSteps)

  /// From the first step on, also while it runs.
  void StartTutorial();
  /// After so many real seconds. After the last step it ends.
  void NextStep(float delay = 0);
  void EndTutorial();
  bool IsRunning() const { return running_; }
  /// It is over, however that came: after its last step, or before.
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

  static engine::Rect CalculateTargetRect(const engine::Object& element);
  engine::Object& GetMaskObject();
  void ClearMask();
  void InstantiateButtonOnMask(engine::Rect hole);
  void SpawnInfoPanel(const TutorialStep& step, engine::Rect hole);
  void SpawnArrow(engine::Rect hole);

  engine::Ref<engine::Object> mask_;
  engine::Ref<engine::Object> shown_;  // element of the step that is seen now
  engine::Rect hole_;
  engine::vec2 screen_{0};
  int currentStep_ = 0;
  bool running_ = false;
  Common::Claim nobodyElse_;  // opens a screen meanwhile
  Common::Claim worldWaits_;
  bool waiting_ = false;  // for a press
  double lastSeen_ = 0;   // real time of when the element was still there
};
DESCRIBE_ENUM_IN(GenericTutorial, TutorialStartMethod, ON_START, ON_BUTTON, CALLBACK)
DESCRIBE_ENUM_IN(GenericTutorial, CallbackType, ON_ELEMENT_CLICK, ON_STEP_INIT, ON_STEP_SPAWN,
                 ON_STEP_CHANGE)
