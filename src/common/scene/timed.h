// Things that happen to an object after a while.
#pragma once

#include "engine/graphics/renderer.h"

namespace Common::Behaviours {

/// Destroys its object some time after it was added.
class DestroyAfter : public engine::Component {
 public:
  float delay = 1;  // seconds
  /// If true, `delay` is replaced at creation by the duration of the first particle system on or
  /// below the object.
  bool afterAttachedParticlesDuration = false;
  bool realtime = true;  // counts while the game's time stands still, too
  DESCRIBE(DestroyAfter, engine::Component, delay, afterAttachedParticlesDuration, realtime)
  OPERATIONS(DestroyAfter, CalculateDestroyTime)

  /// Starts the delay again, from now.
  void CalculateDestroyTime() { passed_ = 0; }
  void OnCreated() override;
  void OnFrame() override;

 private:
  float passed_ = 0;
};

/// Deactivates `otherObject` when this component is created, and activates it after a delay.
class ActivateOtherObjectAfter : public engine::Component {
 public:
  enum class DelayMode { FROM_CREATION, FROM_FIRST_FRAME };
  engine::Ref<engine::Object> otherObject;
  float delay = 1;  // seconds
  bool realtime = true;
  DelayMode delayMode = DelayMode::FROM_CREATION;
  DESCRIBE(ActivateOtherObjectAfter, engine::Component, otherObject, delay, realtime, delayMode)
  OPERATIONS(ActivateOtherObjectAfter, Activate)

  /// Starts the delay again, from now. The other object is activated only once.
  void Activate();
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  double activationTime_ = INFINITY;  // on the clock that `realtime` chooses
};
DESCRIBE_ENUM_IN(ActivateOtherObjectAfter, DelayMode, FROM_CREATION, FROM_FIRST_FRAME)

}  // namespace Common::Behaviours

/// Destroys its object once no camera sees it any more.
class DestroyIfNotRendered : public engine::Component {
 public:
  engine::Ref<engine::Renderer> rend;  // if not set, the first on the object or below it
  DESCRIBE(DestroyIfNotRendered, engine::Component, rend)
  void OnStart() override;
  void OnLateFrame() override;

 private:
  bool drawn_ = false;  // true once a frame has been drawn, so that visibility is known
};
