/*
 * Times an unbroken stretch of idleness: a busy call clears the start, and the next idle call sets
 * it to the current time.
 */
#include "guides/quiet_moment.h"

#include "common/scene/any_press.h"
#include "engine/core/clock.h"
#include "screens/play/play.h"
#include "screens/play/visits.h"

bool QuietMoment::Lasted(double seconds) {
  const double now = engine::Clock::SinceStart();
  using States::Visits;
  if (!States::IsPlaying() || Visits::unwelcome || Visits::busy || AnyPress::Busy())
    since_ = -1;
  else if (since_ < 0)
    since_ = now;
  return since_ >= 0 && now - since_ >= seconds;
}
