/*
 * Watches for a new player's idle time and then runs a three-step guide on the GenericTutorial of
 * the same object. OnFrame either decides whether to start or, while the guide runs, hands over to
 * Follow, which moves it on by what happens in the game. The stored count of showings limits how
 * often OnFrame starts it.
 */
#include "common/scene/any_press.h"
#include "engine/core/clock.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "guides/generic_tutorial.h"
#include "guides/quiet_moment.h"
#include "player/inventory/blocks_fragment.h"
#include "screens/play/controls_for.h"
#include "screens/play/gameplay_state_connector.h"
#include "screens/play/play.h"

/// A tutorial for a new player who does nothing for a while. It shows how to choose another block
/// and how to place it. It starts at most twice, and never after the player has opened the blocks
/// panel. Any other action ends it.
class FirstSteps : public engine::Component {
 public:
  DESCRIBE(FirstSteps, engine::Component)
  OPERATIONS(FirstSteps, Start)

  void OnFrame() override;

 private:
  // The order must match `tutorialSteps` in Start, because Follow compares these values with the
  // guide's step index.
  enum Step { OpenBlocks, TakeBricks, PlaceThem };

  void Start();
  void Follow();

  QuietMoment quiet_;
  double stepBegan_ = 0;
  // The block in hand when the guide started; Follow compares it with the current one to see
  // whether the player chose another.
  std::uint16_t heldBefore_ = 0;
};
REGISTER_COMPONENT(FirstSteps)

namespace {
using Dunmarl::ExampleInventory;
using engine::Object;
namespace Store = engine::Store;

constexpr auto TimesShown = "guides.firstSteps";
constexpr int MaxTimesShown = 2;

Object* BlocksButton() {
  auto* view = States::GameplayStateConnector::Current();
  return view ? view->Owner().Find("blocksButton") : nullptr;
}
Object* Bricks() {
  auto* panel = engine::FindFirst<BlocksFragment>();
  return panel ? panel->contentHolder->Owner().Find("Bricks") : nullptr;
}
}  // namespace

void FirstSteps::OnFrame() {
  constexpr double IdleSeconds = 12;
  if (Owner().Get<GenericTutorial>()->IsRunning()) return Follow();
  if (Store::GetInt(TimesShown) >= MaxTimesShown) return;
  // Raising the count to the maximum rules out later starts from here. While the guide runs this
  // line isn't reached, so opening the panel as told doesn't cut it short.
  if (engine::FindFirst<BlocksFragment>()) return Store::Set(TimesShown, MaxTimesShown);
  if (quiet_.Lasted(IdleSeconds) && BlocksButton()) Start();
}

void FirstSteps::Start() {
  // The showing is counted at the start, so a guide that is cut short counts as well.
  Store::Set(TimesShown, Store::GetInt(TimesShown) + 1);
  quiet_ = {};
  using Shape = GenericTutorial::Shape;
  const bool touch = ControlsFor::InUse() == ControlsFor::Hands::Touch;
  Object* blocks = BlocksButton();
  auto& guide = *Owner().Get<GenericTutorial>();
  // The second step has no element yet, because the bricks can be found only once the blocks panel
  // exists. Follow fills it in before moving on, since GenericTutorial ends at a step without a
  // target. The last step darkens nothing but still needs a target for the same reason.
  guide.tutorialSteps = {
      {.element = blocks,
       .shape = Shape::CIRCLE,
       .infoKey = touch ? "guide.steps.open.touch" : "guide.steps.open",
       .infoDefaultText = touch ? "This is the block in your hand. Touch it to choose another one."
                                : "This is the block in your hand. Press B to choose another one.",
       .tutorialCallbacks = {{.buttonsToActivate = {blocks->Get<engine::Button>()}}}},
      {.shape = Shape::RECT,
       .infoKey = "guide.steps.take",
       .infoDefaultText = "Take the bricks: they make a fine wall."},
      {.element = blocks,
       .shape = Shape::WHOLE_SCREEN_BRIGHT,
       .infoKey = touch ? "guide.steps.place.touch" : "guide.steps.place",
       .infoDefaultText = touch ? "Now look at the ground, and touch the picture of the bricks."
                                : "Now look at the ground. The right mouse button places them."}};
  guide.StartTutorial();
  heldBefore_ = ExampleInventory::HeldBlock;
  stepBegan_ = engine::Clock::SinceStart();
}

void FirstSteps::Follow() {
  constexpr double SecondsToRead = 1, MaxStepSeconds = 12;
  auto& guide = *Owner().Get<GenericTutorial>();
  const double seconds = engine::Clock::SinceStart() - stepBegan_;
  auto goOn = [&](Object* element) {
    // The element must be in place before NextStep, which leads to the step being shown.
    guide.tutorialSteps[guide.currentStep() + 1].element = element;
    guide.NextStep();
    stepBegan_ = engine::Clock::SinceStart();
  };
  switch (guide.currentStep()) {
    case OpenBlocks:
      if (Object* bricks = Bricks(); bricks && bricks->Active()) {
        guide.tutorialSteps[TakeBricks].tutorialCallbacks = {
            {.buttonsToActivate = {bricks->Get<engine::Button>()}}};
        return goOn(bricks);
      }
      // Presses in the first second are ignored, so a click at 0.5 seconds changes nothing but one
      // at 1.5 ends the guide. B is exempt because it is the key this step asks for. After 12
      // seconds the guide ends by itself.
      if (!States::IsPlaying() || seconds > MaxStepSeconds ||
          (seconds > SecondsToRead && AnyPress::Now() && !engine::Input::Pressed(engine::Key::B)))
        guide.EndTutorial();
      return;
    case TakeBricks:
      // Nothing is decided until play resumes. Then a different block in hand, bricks or not,
      // leads to the last step, and the same block ends the guide.
      if (!States::IsPlaying()) return;
      if (ExampleInventory::HeldBlock != heldBefore_) return goOn(BlocksButton());
      return guide.EndTutorial();
    case PlaceThem:
      if (!States::IsPlaying() || seconds > MaxStepSeconds ||
          (seconds > SecondsToRead && AnyPress::Now()))
        guide.EndTutorial();
  }
}
