// A rotation made of several effects, for cameras and things held in the hand.
//
//   RotationEffectsController turns(false);
//   auto aim = std::make_shared<SlerpRotationEffect>();
//   turns.AddModifier(0, aim);
//   aim->StartSlerpFromLastTargetTo(FromEuler({-10, 0, 0}));
//   ... every frame: camera.SetLocalRotation(turns.CalculateCurrentRotation());
#pragma once

#include <map>
#include <memory>

#include "engine/core/math.h"

namespace Common::Behaviours::RotationEffects {

class RotationEffect {
 public:
  /// An absolute effect blends the rotation towards its own; a relative one is added to it.
  enum class OverrideMode { ABSOLUTE, RELATIVE };

  bool timeScaleIndependent = false;  // the effect goes on while game time is paused
  float intensity = 1;                // the weight with which the effect is blended in, 0..1

  virtual ~RotationEffect() = default;
  virtual OverrideMode mode() const { return OverrideMode::ABSOLUTE; }
  virtual engine::quat GetCurrentRotation() = 0;
  double currentTime() const;

 protected:
  /// Returns an animation's progress: 0 at the time `start`, rising to 1 after `duration` seconds.
  float Progress(double start, float duration) const;
};

/// A tilt about the forward axis.
class ConstRotationModifier : public RotationEffect {
 public:
  float constAngle = 30;  // the tilt about the forward axis, in degrees

  ConstRotationModifier() { Disable(); }
  void Enable() { intensity = 1; }
  void Disable() { intensity = 0; }
  engine::quat GetCurrentRotation() override;
};

/// A shake that dies down.
class ShakeRotationModifier : public RotationEffect {
 public:
  float shakeDuration = 0.5f;  // seconds until the shake has died down

  void StartShake() { startTime_ = currentTime(); }
  float CalculateCurrentFactor() const { return Progress(startTime_, shakeDuration); }
  OverrideMode mode() const override { return OverrideMode::RELATIVE; }
  engine::quat GetCurrentRotation() override;

 private:
  double startTime_ = -1e9;
};

/// The common base of the effects that turn to a new rotation within a short time.
class BlendRotationEffect : public RotationEffect {
 public:
  float CalculateCurrentFactor() const { return Progress(startTime_, Duration()); }
  bool HasEnded() const { return CalculateCurrentFactor() >= 1; }
  engine::quat GetCurrentRotation() override;

 protected:
  /// Starts a turn from the effect's current rotation to `target`.
  void StartFromLastTargetTo(engine::quat target);

 private:
  virtual float Duration() const = 0;
  virtual engine::quat Blend(engine::quat from, engine::quat to, float fraction) const = 0;

  engine::quat from_ = engine::NoTurn, to_ = engine::NoTurn;
  double startTime_ = -1e9;
};

class LerpRotationEffect : public BlendRotationEffect {
 public:
  float lerpDuration = 0.2f;  // seconds that a turn takes
  void StartLerpFromLastTargetTo(engine::quat target) { StartFromLastTargetTo(target); }

 private:
  float Duration() const override { return lerpDuration; }
  engine::quat Blend(engine::quat from, engine::quat to, float fraction) const override;
};

/// Like LerpRotationEffect, but at a constant angular speed, which matters in wide turns.
class SlerpRotationEffect : public BlendRotationEffect {
 public:
  float slerpDuration = 0.2f;  // seconds that a turn takes
  void StartSlerpFromLastTargetTo(engine::quat target) { StartFromLastTargetTo(target); }

 private:
  float Duration() const override { return slerpDuration; }
  engine::quat Blend(engine::quat from, engine::quat to, float fraction) const override;
};

class RotationEffectsController {
 public:
  static constexpr std::size_t MODIFIERS_PER_PRIORITY = 10;

  /// `timeScaleIndependent` is set on every effect that is added.
  explicit RotationEffectsController(bool timeScaleIndependent)
      : timeScaleIndependent_(timeScaleIndependent) {}

  /// Effects of higher priority are applied later, and so override the others.
  void AddModifier(int priority, std::shared_ptr<RotationEffect> modifier);
  void RemoveModifier(int priority, const std::shared_ptr<RotationEffect>& modifier);
  engine::quat CalculateCurrentRotation() const;

 private:
  std::multimap<int, std::shared_ptr<RotationEffect>> sortedModifiers_;
  bool timeScaleIndependent_;
};

}  // namespace Common::Behaviours::RotationEffects
