/*
 * Builds one rotation from a stack of effects. The controller starts from no turn and folds in the
 * effects by ascending priority, each weighted by its intensity. Shakes and blends store a start
 * time and work out their progress from the clock whenever they are asked, so they need no update
 * per frame.
 */
#include "common/scene/rotation_effects.h"

#include "common/scene/misc.h"
#include "engine/core/log.h"

namespace Common::Behaviours::RotationEffects {

using engine::NoTurn;
using engine::quat;

namespace {
/// Interpolates linearly between two rotations along the shorter arc.
quat Mix(quat from, quat to, float fraction) {
  // A quaternion and its negative are the same rotation, so flipping the sign keeps the blend on
  // the shorter arc. The weighted sum is shorter than 1 and has to be normalized.
  if (glm::dot(from, to) < 0) to = -to;
  return glm::normalize(from * (1 - fraction) + to * fraction);
}
}  // namespace

double RotationEffect::currentTime() const { return Utils::Now(timeScaleIndependent); }

float RotationEffect::Progress(double start, float duration) const {
  // A duration of 0 counts as finished and must not reach the division.
  if (duration <= 0) return 1;
  // With start 10 and duration 0.5, the time 10.2 gives 0.4. The initial start of -1e9 gives 1, so
  // an effect that was never started counts as finished.
  return engine::Clamp01(static_cast<float>((currentTime() - start) / duration));
}

quat ConstRotationModifier::GetCurrentRotation() { return engine::FromEuler({0, 0, constAngle}); }

quat ShakeRotationModifier::GetCurrentRotation() {
  float progress = CalculateCurrentFactor();
  if (progress >= 1) return NoTurn;
  // Each call draws a new random rotation, and its share shrinks: 0.1 s into a shake of 0.5 s, the
  // result goes 80% of the way to it.
  return glm::slerp(NoTurn, engine::Random::Rotation(), 1 - progress);
}

void BlendRotationEffect::StartFromLastTargetTo(quat target) {
  // This must come first, as it is computed from the three fields that are set here. A turn that
  // is interrupted halfway thus continues from where it stands.
  from_ = GetCurrentRotation();
  to_ = target;
  startTime_ = currentTime();
}

quat BlendRotationEffect::GetCurrentRotation() {
  float progress = CalculateCurrentFactor();
  return progress >= 1 ? to_ : Blend(from_, to_, progress);
}

quat LerpRotationEffect::Blend(quat from, quat to, float fraction) const {
  return Mix(from, to, fraction);
}
quat SlerpRotationEffect::Blend(quat from, quat to, float fraction) const {
  return glm::slerp(from, to, fraction);
}

void RotationEffectsController::AddModifier(int priority,
                                            std::shared_ptr<RotationEffect> modifier) {
  if (sortedModifiers_.count(priority) >= MODIFIERS_PER_PRIORITY)
    return engine::Log::Warning("Cannot have more than ", MODIFIERS_PER_PRIORITY,
                                " modifiers per priority!");
  modifier->timeScaleIndependent = timeScaleIndependent_;
  sortedModifiers_.emplace(priority, std::move(modifier));
}

void RotationEffectsController::RemoveModifier(int priority,
                                               const std::shared_ptr<RotationEffect>& modifier) {
  auto [begin, end] = sortedModifiers_.equal_range(priority);
  for (auto entry = begin; entry != end; ++entry)
    if (entry->second == modifier) {
      // Erasing invalidates `entry`, so the loop must not go on. An effect that was added twice
      // keeps its other entry.
      sortedModifiers_.erase(entry);
      return;
    }
  engine::Log::Warning("Couldn't find given modifier with given priority!");
}

quat RotationEffectsController::CalculateCurrentRotation() const {
  quat rotation = NoTurn;
  // Effects of equal priority come in the order in which they were added. An absolute effect of
  // intensity 1 discards all that was accumulated before it.
  for (const auto& [priority, effect] : sortedModifiers_) {
    quat own = effect->GetCurrentRotation();
    if (effect->mode() == RotationEffect::OverrideMode::RELATIVE)
      rotation = rotation * Mix(NoTurn, own, effect->intensity);
    else
      rotation = Mix(rotation, own, effect->intensity);
  }
  return rotation;
}

}  // namespace Common::Behaviours::RotationEffects
