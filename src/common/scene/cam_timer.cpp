/*
 * Runs each action as a routine on the scene's CamTimer, so a pending call doesn't depend on its
 * caller's lifetime. Without a timer the request is dropped silently.
 */
#include "common/scene/cam_timer.h"

REGISTER_COMPONENT(CamTimer)

namespace {
// Taken by value, so that the routine itself owns the action during the wait.
engine::Routine Once(std::function<void()> action, float interval) {
  co_await engine::Seconds(interval);
  action();
}
engine::Routine Again(std::function<void()> action, float interval) {
  while (true) {
    action();
    co_await engine::Seconds(interval);
  }
}
}  // namespace

void CamTimer::SetTimeout(std::function<void()> action, float interval) {
  if (CamTimer* timer = get()) timer->StartRoutine(Once(std::move(action), interval));
}
void CamTimer::SetInterval(std::function<void()> action, float interval) {
  if (CamTimer* timer = get()) timer->StartRoutine(Again(std::move(action), interval));
}
