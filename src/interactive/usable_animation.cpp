#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "interactive/interactive_object.h"
#include "interactive/seat.h"
#include "player/progress/progress_counter.h"

/// A machine that takes the player along while it moves: a swing, a carousel. Its animator, made
/// for the ride, is told "play".
class UsableAnimation : public InteractiveObject {
 public:
  std::shared_ptr<engine::Controller> runtimeAnimator;
  engine::Ref<engine::Object> animationParent;  // where the hips of the player go
  float duration = 0;                           // seconds; 0: until he gets up
  DESCRIBE(UsableAnimation, InteractiveObject, runtimeAnimator, animationParent, duration)
  REQUIRED(runtimeAnimator, animationParent)

  void OnUse() override {
    Seat* seat = Seat::Take(animationParent->Position(), animationParent->Rotation());
    if (!seat) return;
    seat->Follow(*animationParent);
    StopRoutines();
    StartRoutine(Ride(seat));
  }

 private:
  engine::Routine Ride(engine::Ref<Seat> seat) {
    auto& animator = Owner().GetOrAdd<engine::Animator>();
    animator.controller = runtimeAnimator;
    animator.SetBool("play", true);
    const double start = engine::Clock::Time(), end = duration > 0 ? start + duration : INFINITY;
    while (seat && engine::Clock::Time() < end) co_await engine::NextFrame();
    animator.SetBool("play", false);
    if (seat) seat->GetUp();
    constexpr double Counts = 5;  // seconds; who only sits down and gets up has played nothing
    if (engine::Clock::Time() >= std::min(end, start + Counts))
      ProgressCounter::get()->Increment(Countables::MINIGAMES_PLAYED);
  }
};
REGISTER_COMPONENT(UsableAnimation)
