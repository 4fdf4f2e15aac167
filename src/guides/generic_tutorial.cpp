/*
 * Runs the steps of a tutorial one after another. SetTutorialStep waits for the step's delay and
 * spawns a mask with a hole, an invisible button, words and an arrow; a press on that button runs
 * the callbacks and leads through NextStep to the following step or to EndTutorial. Starting a
 * wait first stops the routines before it, so a newer transition replaces a pending one. Meanwhile
 * OnLateFrame watches for presses outside the hole and for a target that moves or vanishes.
 */
#include "guides/generic_tutorial.h"

#include <algorithm>

#include "common/scene/camera_handle.h"
#include "common/scene/renderers_bounds.h"
#include "engine/animation/animator.h"
#include "engine/canvas/canvas.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/graphics/window.h"
#include "engine/input/input.h"
#include "framework/ads/move_if_banner_enabled.h"
#include "framework/audio/mixers_manager.h"
#include "framework/managers/canvas_manager.h"
#include "framework/states/state.h"
#include "screens/play/visits.h"

REGISTER_COMPONENT(GenericTutorial)

using engine::Area, engine::Object, engine::Rect, engine::vec2, engine::vec3;

using Common::Managers::Manager;

namespace {
// The hole is this much larger than the target: a widget 100 pixels wide gets a hole of 130, which
// leaves 15 on each side.
constexpr float RECT_MULTIPLIER = 1.3f;

vec2 Screen() { return {engine::Window::Width(), engine::Window::Height()}; }

engine::Canvas& MainCanvas() { return Manager::Get<Common::Managers::CanvasManager>().canvas(); }
}  // namespace

void GenericTutorial::TutorialCallback::DoIt() const {
  for (const auto& button : buttonsToActivate)
    if (button) button->Click();
  for (const auto& [target, operation, argument] : eventsToActivate)
    if (target && !target->Send(operation, argument))
      engine::Log::Error("\"", target->Name(), "\" has no operation ", operation);
  if (action) action();
}

void GenericTutorial::OnStart() {
  if (startMethod == TutorialStartMethod::ON_START) StartTutorial();
  if (startMethod == TutorialStartMethod::ON_BUTTON && triggeringButton)
    triggeringButton->clicked.Add(*this, [this] { StartTutorial(); });
}

void GenericTutorial::StartTutorial() {
  // An empty tutorial returns before it claims anything, since no EndTutorial would follow to
  // release it.
  if (tutorialSteps.empty()) return;
  if (pauseGameOnTutorial)
    gamePaused_ = Common::Claim(Manager::Get<Common::Managers::StateMachineManager>().paused);
  running_ = true;
  noPopups_ = Common::Claim(States::Visits::unwelcome);
  awaitsPress_ = false;
  currentStep_ = 0;
  SetTutorialStep();
}

void GenericTutorial::SetTutorialStep() {
  // INIT callbacks run at once and SPAWN callbacks after the delay: with a `delayBefore` of 2 they
  // are two seconds apart.
  RunCallback(tutorialSteps[currentStep_], CallbackType::ON_STEP_INIT);
  StopRoutines();
  StartRoutine(DoAfter(tutorialSteps[currentStep_].delayBefore, [this] {
    // This is a copy, because its callbacks may replace all steps.
    const TutorialStep step = tutorialSteps.at(currentStep_);
    RunCallback(step, CallbackType::ON_STEP_SPAWN);
    SpawnTutorialStepElements(step);
  }));
}

void GenericTutorial::OnTutorialButtonClicked() {
  // A copy, because the callbacks may replace the steps while `delayAfter` is still needed.
  const TutorialStep step = tutorialSteps.at(currentStep_);
  if (blockInputBetweenSteps) EnableInput(false);
  RunCallback(step, CallbackType::ON_ELEMENT_CLICK);
  if (autoChangeSteps && running_) NextStep(step.delayAfter);
}

void GenericTutorial::NextStep(float delay) {
  if (!running_) return;
  // Stops OnLateFrame from watching the old target, which may vanish during the delay without
  // ending the tutorial.
  awaitsPress_ = false;
  // A second call during the delay replaces the first, so the tutorial advances by one step and
  // not two.
  StopRoutines();
  StartRoutine(DoAfter(delay, [this] {
    // The index is checked because `tutorialSteps` may have been replaced by a shorter list during
    // the delay.
    if (currentStep_ < std::ssize(tutorialSteps))
      RunCallback(tutorialSteps[currentStep_], CallbackType::ON_STEP_CHANGE);
    // The callback just run may have ended the tutorial.
    if (!running_) return;
    if (++currentStep_ < std::ssize(tutorialSteps))
      SetTutorialStep();
    else
      EndTutorial();
  }));
}

void GenericTutorial::EndTutorial() {
  // Only the first call in a run gets past this line, so `ended` is raised once even if the
  // component is disabled afterwards.
  if (!std::exchange(running_, false)) return;
  noPopups_.Release();
  StopRoutines();
  gamePaused_.Release();
  target_ = nullptr;
  engine::Destroy(mask_);
  // Raised last, so that listeners find the claims released and may start a tutorial again.
  ended();
}

// The parameters are taken by value because the routine outlives the call. It waits in real time,
// so that a tutorial that pauses the game still goes on.
engine::Routine GenericTutorial::DoAfter(float seconds, std::function<void()> action) {
  if (seconds > 0) co_await engine::RealSeconds(seconds);
  action();
}

void GenericTutorial::RunCallback(const TutorialStep& step, CallbackType type) const {
  // A copy, because `step` may be an element of `tutorialSteps`, which a callback may replace
  // during the loop.
  const auto callbacks = step.tutorialCallbacks;
  for (const auto& callback : callbacks)
    if (callback.type == type) callback.DoIt();
}

void GenericTutorial::EnableInput(bool enable) const {
  if (!mask_) return;
  // The buttons needn't be enabled again: the next spawn destroys them and creates new ones.
  for (auto* button : mask_->GetAllInChildren<engine::Button>()) button->interactable = enable;
}

void GenericTutorial::OnLateFrame() {
  if (!running_ || !awaitsPress_) return;
  if (IsPressedOutside()) {
    if (endsOutside) return EndTutorial();
    Refuse();
  }
  // The tutorial ends when its target has been gone for this time. It doesn't end at once, because
  // a press may remove the target a moment before the next step begins.
  constexpr double Timeout = 1.5;  // seconds
  const double now = engine::Clock::SinceStart();
  if (target_ && target_->Active()) lastSeen_ = now;
  if (now > lastSeen_ + Timeout) return EndTutorial();
  // While the target is gone, `target_` may be null, so the hole is left as it is until the target
  // returns or the timeout passes.
  if (lastSeen_ < now) return;
  // The hole follows the target when it moves or the window is resized.
  constexpr float MinMove = 0.1f;  // as a fraction of the hole's size
  const Rect hole = CalculateTargetRect(*target_);
  // The larger shift of the two corners counts. A hole of 300 by 400 pixels has a diagonal of 500,
  // so it is redrawn once it has moved more than 50 pixels; smaller moves don't rebuild the mask.
  const vec2 moved = glm::max(glm::abs(hole.min - hole_.min), glm::abs(hole.max - hole_.max));
  if (screen_ != Screen() || glm::length(moved) > MinMove * glm::length(hole.Size()))
    SpawnTutorialStepElements(tutorialSteps.at(currentStep_));
}

// Also called for the step already on screen when its hole has moved, so everything here is
// rebuilt, and `configInfoPanelAfterSpawn` may run several times in one step.
void GenericTutorial::SpawnTutorialStepElements(const TutorialStep& step) {
  target_ = step.element;
  if (!target_) return EndTutorial();
  awaitsPress_ = true;
  lastSeen_ = engine::Clock::SinceStart();
  GetMaskObject();
  ClearMask();
  engine::Canvas::Update();
  screen_ = Screen();
  hole_ = CalculateTargetRect(*target_);
  // Comes before the test for an empty hole, so that the player can read the words while looking
  // for the target.
  SpawnInfoPanel(step, hole_);
  // While the target is out of sight, nothing is dark, so that the player can look for it.
  auto& darkness = *mask_->Get<engine::Image>();
  darkness.SetEnabled(!hole_.Empty());
  if (hole_.Empty()) return;
  darkness.sprite = GenericTutorialMaskGenerator::CreateMask(hole_, step.shape, darkColor,
                                                             customShapeSprite.get());
  InstantiateButtonOnMask(hole_);
  SpawnArrow(hole_);
}

Rect GenericTutorial::CalculateTargetRect(const Object& element) {
  if (const Area* area = element.Get<Area>()) {
    const Rect rect = area->OnScreen();
    const vec2 half = rect.Size() * 0.5f * RECT_MULTIPLIER;
    return {rect.Center() - half, rect.Center() + half};
  }
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera || camera->ToScreen(element.Position()).z <= 0) return {};
  const Rect rect =
      Common::Utils::RenderersBounds::Calculate3DElementRectOnUI(element, *camera, RECT_MULTIPLIER);
  // A rectangle partly on screen is returned whole, not clipped, so the hole keeps its size and
  // centre at the screen's edge.
  return rect.GetOverlappingRect({vec2(0), Screen()}).Empty() ? Rect() : rect;
}

bool GenericTutorial::IsPressedOutside() const {
  namespace Input = engine::Input;
  // While the mouse is captured its position is ignored. Touches are checked separately below, and
  // one new touch outside is enough even if another is inside.
  if (!Input::MouseCaptured() && Input::Pressed(engine::MouseButton::Left) &&
      !hole_.Contains(Input::MousePosition()))
    return true;
  return std::ranges::any_of(Input::Touches(), [&](const engine::Touch& touch) {
    return touch.phase == engine::Touch::Phase::Began && !hole_.Contains(touch.position);
  });
}

void GenericTutorial::Refuse() const {
  using namespace Gameplay::Audio;
  MixersManager::Play(GameSound::DANCE_WRONG);
  for (auto* animator : mask_->GetAllInChildren<engine::Animator>()) animator->SetTrigger("Refuse");
}

Object& GenericTutorial::GetMaskObject() {
  if (!mask_) {
    mask_ = engine::CreateObject("Mask", &MainCanvas().Owner());
    mask_->Add<engine::Image>();
  }
  // With `endsOutside` the mask lets presses through, so the press that ends the tutorial also
  // reaches what lies beneath.
  mask_->Get<engine::Image>()->touchable = !endsOutside;
  // Repeated at each spawn, because other objects may have joined the canvas since the last one.
  mask_->SetAsLastSibling();
  return *mask_;
}

void GenericTutorial::ClearMask() {
  for (Object* child : mask_->Children()) engine::Destroy(child);
}

void GenericTutorial::InstantiateButtonOnMask(Rect hole) {
  Object& object = engine::CreateObject("Button", mask_);
  auto& area = object.Add<Area>();
  area.anchor = vec2(0);
  // The hole is in pixels and the area in canvas units: at a scale of 2, a hole 260 pixels wide
  // becomes 130 units. The button fills the hole's rectangle whatever the step's shape, which
  // agrees with IsPressedOutside.
  area.size = hole.Size() / MainCanvas().Scale();
  area.position = hole.Center() / MainCanvas().Scale();
  object.Add<engine::Image>().color = {0, 0, 0, 0};
  auto& button = object.Add<engine::Button>();
  button.transition = engine::Control::Transition::None;
  button.clicked.Add(*this, [this] { OnTutorialButtonClicked(); });
}

void GenericTutorial::SpawnInfoPanel(const TutorialStep& step, Rect hole) {
  if (!infoPanelTemplate) return;
  Object& panel = engine::Instantiate(*infoPanelTemplate, mask_);
  auto& area = panel.GetOrAdd<Area>();
  // The panel goes on the half of the screen without the hole: the lower (0) or the upper (1).
  const float side = hole.Center().y > Screen().y / 2 ? 0 : 1;
  // Anchor and pivot share the same edge, so a position of 0 puts the panel flush with it.
  area.anchor.min.y = area.anchor.max.y = area.pivot.y = side;
  area.position.y = 0;
  // An ad banner may cover the top of the screen.
  if (side == 1)
    panel.GetOrAdd<Gameplay::MoveIfBannerEnabled>();
  else
    engine::Destroy(panel.Get<Gameplay::MoveIfBannerEnabled>());
  if (auto* text = panel.GetInChildren<TranslateText>()) {
    text->defaultText = step.infoDefaultText;
    text->translationKey = step.infoKey;
    if (step.translationVisitor) text->AddVisitor(step.translationVisitor);
    text->ForceRefresh();
  }
  // Runs last, so that the step can override what was set above.
  if (step.configInfoPanelAfterSpawn) step.configInfoPanelAfterSpawn(panel);
}

void GenericTutorial::SpawnArrow(Rect hole) {
  if (!arrowTemplate) return;
  Object& arrow = engine::Instantiate(*arrowTemplate, mask_);
  // The arrow points at the hole from the screen's centre, or from below if the hole is there.
  const vec2 offset = hole.Center() - Screen() / 2.0f;
  const vec2 direction = glm::length(offset) > 1e-5f ? glm::normalize(offset) : vec2(0, 1);
  const float radius = std::max(hole.Size().x, hole.Size().y) / 2;
  auto& area = arrow.GetOrAdd<Area>();
  area.anchor = vec2(0);
  // Puts the arrow on a circle around the hole, on the side towards the screen's centre. On a
  // screen of 1920 by 1080, a hole 200 wide centred at (1560, 540) gives direction (1, 0) and
  // radius 100, so the arrow stands at (1460, 540) with angle 0.
  area.position = (hole.Center() - direction * radius) / MainCanvas().Scale();
  arrow.SetLocalAngles({0, 0, glm::degrees(std::atan2(direction.y, direction.x))});
}
