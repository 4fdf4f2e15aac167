/*
 * Countdowns and a visibility check that end in destroying or activating an object. DestroyAfter
 * adds up frame times, whereas ActivateOtherObjectAfter compares the clock with a fixed moment.
 */
#include "common/scene/timed.h"

#include "common/scene/misc.h"
#include "common/scene/version_dependend.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/graphics/particles.h"

namespace Common::Behaviours {

REGISTER_COMPONENT(DestroyAfter)
REGISTER_COMPONENT(ActivateOtherObjectAfter)

void DestroyAfter::OnCreated() {
  if (!afterAttachedParticlesDuration) return;
  // Without a particle system, `delay` keeps its configured value.
  if (auto* particles = Owner().GetInChildren<engine::ParticleSystem>())
    delay = VersionDependend::GetParticleSystemDuration(*particles);
}

void DestroyAfter::OnFrame() {
  passed_ += realtime ? engine::Clock::UnscaledDelta() : engine::Clock::Delta();
  if (passed_ > delay) engine::Destroy(&Owner());
}

void ActivateOtherObjectAfter::OnCreated() {
  if (otherObject) otherObject->SetActive(false);
  if (delayMode == DelayMode::FROM_CREATION) Activate();
}

void ActivateOtherObjectAfter::OnStart() {
  if (delayMode == DelayMode::FROM_FIRST_FRAME) Activate();
}

void ActivateOtherObjectAfter::Activate() { activationTime_ = Utils::Now(realtime) + delay; }

void ActivateOtherObjectAfter::OnFrame() {
  // While nothing is scheduled, the activation time is INFINITY and this returns on every frame.
  if (Utils::Now(realtime) <= activationTime_) return;
  if (otherObject) otherObject->SetActive(true);
  // Activate doesn't enable the component again, so a later call alone has no effect.
  SetEnabled(false);
}

}  // namespace Common::Behaviours

REGISTER_COMPONENT(DestroyIfNotRendered)

void DestroyIfNotRendered::OnStart() {
  if (!rend) rend = Owner().GetInChildren<engine::Renderer>();
  if (rend) return;
  engine::Log::Warning("DestroyIfNotRendered couldn't find renderer!");
  // This removes the component, not the object.
  engine::Destroy(this);
}

void DestroyIfNotRendered::OnLateFrame() {
  // The exchange returns the old flag, so the first call merely sets it and visibility is tested
  // from the second call on.
  if (std::exchange(drawn_, true) && rend && !rend->InView()) engine::Destroy(&Owner());
}
