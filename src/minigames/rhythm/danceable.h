#pragma once

#include "engine/animation/animator.h"
#include "mobs/human_mob.h"

/// Makes a person dance while standing on a dance floor. The floor adds this component.
class Danceable : public engine::Component {
 public:
  /// The dance ends this many seconds after the last OnFloor.
  static constexpr float RESET_TIMER = 0.5f;
  DESCRIBE(Danceable, engine::Component)

  bool isDancing() const { return isDancing_; }
  /// Starts the person's dance, or keeps it going for RESET_TIMER more seconds. The dance floor
  /// calls this repeatedly.
  void OnFloor();

  void OnFrame() override;

 private:
  void Dance(bool on);
  void BeginDance();

  bool isDancing_ = false;
  double danceEndTime_ = 0;
  engine::Ref<engine::Animator> humanAnimator_;
  std::shared_ptr<engine::Controller> oldAnimator_;
};
