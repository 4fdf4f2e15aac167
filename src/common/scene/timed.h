// Components that destroy or activate an object after some time.
#pragma once

#include "engine/graphics/renderer.h"

namespace Common::Behaviours {

/// Destroys its object some time after it was added.
class DestroyAfter : public engine::Component {
 public:
  float delay = 1;  // seconds until the object is destroyed
  /// If true, `delay` is replaced at creation by the duration of the first particle system on or
  /// below the object.
  bool afterAttachedParticlesDuration = false;
  bool realtime = true;  // true: the delay also runs while the game is paused
  DESCRIBE(DestroyAfter, engine::Component, delay, afterAttachedParticlesDuration, realtime)
  OPERATIONS(DestroyAfter, CalculateDestroyTime)

  /// Restarts the countdown to the object's destruction.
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
  float delay = 1;  // seconds until `otherObject` is activated
  bool realtime = true;
  DelayMode delayMode = DelayMode::FROM_CREATION;
  DESCRIBE(ActivateOtherObjectAfter, engine::Component, otherObject, delay, realtime, delayMode)
  OPERATIONS(ActivateOtherObjectAfter, Activate)

  /// Restarts the countdown to the activation of `otherObject`, which is activated only once.
  void Activate();
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  /// When to activate `otherObject`, in real or game seconds as `realtime` says; INFINITY if not
  /// scheduled.
  double activationTime_ = INFINITY;
};
DESCRIBE_ENUM_IN(ActivateOtherObjectAfter, DelayMode, FROM_CREATION, FROM_FIRST_FRAME)

}  // namespace Common::Behaviours

/// Destroys its object once no camera sees it any more.
class DestroyIfNotRendered : public engine::Component {
 public:
  /// The renderer whose visibility is watched; defaults to the first one on the object or its
  /// children.
  engine::Ref<engine::Renderer> rend;
  DESCRIBE(DestroyIfNotRendered, engine::Component, rend)
  void OnStart() override;
  void OnLateFrame() override;

 private:
  bool drawn_ = false;  // true once a frame has been drawn, so that visibility is known
};
