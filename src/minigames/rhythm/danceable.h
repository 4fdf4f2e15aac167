#pragma once

#include "engine/animation/animator.h"
#include "mobs/human_mob.h"

/// On a person: dances as long as there is a dance floor below him.
class Danceable : public engine::Component {
 public:
  static constexpr float RESET_TIMER = 0.5f;  // seconds without one
  DESCRIBE(Danceable, engine::Component)

  bool isDancing() const { return isDancing_; }
  /// Told again and again by the floor.
  void OnFloor();

  void OnFrame() override;

 private:
  void Dance(bool on);
  void BeginDance();

  bool isDancing_ = false;
  double until_ = 0;
  engine::Ref<engine::Animator> humanAnimator_;
  std::shared_ptr<engine::Controller> oldAnimator_;
};
