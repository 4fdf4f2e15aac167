#pragma once

#include <string>

#include "framework/states/state.h"

namespace Gameplay {

/// Maps a screen to its ad context: the name under which the settings hold that screen's ad rules.
struct AdsContext {
  enum class ContextType { UNDEFINED, GAMEPLAY, PAUSE, TITLE, COOKING };

  static ContextType StateToContextType(const States::State& state);
  /// Returns the context's name in lower case, such as "gameplay".
  static std::string ContextTypeToStringId(ContextType type);
  static std::string StateToStringId(const States::State& state) {
    return ContextTypeToStringId(StateToContextType(state));
  }
};
DESCRIBE_ENUM_IN(AdsContext, ContextType, UNDEFINED, GAMEPLAY, PAUSE, TITLE, COOKING)

}  // namespace Gameplay
