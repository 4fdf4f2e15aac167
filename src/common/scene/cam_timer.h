#pragma once

#include <functional>

#include "common/scene/singletons.h"

/// A timer: calls functions after some game time, for those that are no component or go before.
/// Components wait in routines of their own.
class CamTimer : public OlmCommon::SceneSingleton<CamTimer> {
 public:
  DESCRIBE(CamTimer, engine::Component)

  static void SetTimeout(std::function<void()> action, float interval);
  /// Calls at once, and then again and again.
  static void SetInterval(std::function<void()> action, float interval);
};
