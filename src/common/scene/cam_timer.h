#pragma once

#include <functional>

#include "common/scene/singletons.h"

/// Calls functions after some game time. It serves callers that are no components, or that may be
/// destroyed before the time is up; components use their own routines.
class CamTimer : public OlmCommon::SceneSingleton<CamTimer> {
 public:
  DESCRIBE(CamTimer, engine::Component)

  static void SetTimeout(std::function<void()> action, float interval);
  /// Calls `action` at once, and then every `interval` seconds.
  static void SetInterval(std::function<void()> action, float interval);
};
