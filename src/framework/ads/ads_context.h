#pragma once

#include <string>

#include "framework/states/state.h"

namespace Gameplay {

/// The occasions on which an advertisement may come.
struct AdsContext {
  enum class ContextType { UNDEFINED, GAMEPLAY, PAUSE, TITLE, COOKING };

  static ContextType StateToContextType(const States::State& state);
  /// As the settings spell it: "gameplay".
  static std::string ContextTypeToStringId(ContextType type);
  static std::string StateToStringId(const States::State& state) {
    return ContextTypeToStringId(StateToContextType(state));
  }
};
DESCRIBE_ENUM_IN(AdsContext, ContextType, UNDEFINED, GAMEPLAY, PAUSE, TITLE, COOKING)

}  // namespace Gameplay
