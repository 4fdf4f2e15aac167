#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "interactive/interactive_object.h"
#include "interactive/seat.h"
#include "player/progress/progress_counter.h"

/// A ride that carries the player, such as a swing or a carousel. It runs `runtimeAnimator` with
/// the parameter "play" set while the player is on it.
class UsableAnimation : public InteractiveObject {
 public:
  std::shared_ptr<engine::Controller> runtimeAnimator;
  engine::Ref<engine::Object> animationParent;  // carries the player, whose hips are at its origin
  float duration = 0;                           // seconds; 0 lasts until the player gets up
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
    constexpr double MinTime = 5;  // seconds; a shorter ride doesn't count as a game played
    if (engine::Clock::Time() >= std::min(end, start + MinTime))
      ProgressCounter::get()->Increment(Countables::MINIGAMES_PLAYED);
  }
};
REGISTER_COMPONENT(UsableAnimation)
