/*
 * Finds the ad context of a screen by the short name of its state's type, and turns a context into
 * its text key.
 */
#include "framework/ads/ads_context.h"

#include "common/scene/misc.h"

namespace Gameplay {

AdsContext::ContextType AdsContext::StateToContextType(const States::State& state) {
  // Compared as text, so a renamed state type becomes UNDEFINED until its name is changed here
  // too.
  const std::string& screen = state.GetType().shortName;
  if (screen == "GameplayState") return ContextType::GAMEPLAY;
  if (screen == "PauseState") return ContextType::PAUSE;
  if (screen == "TitleState") return ContextType::TITLE;
  if (screen == "CookingAfterStageState") return ContextType::COOKING;
  return ContextType::UNDEFINED;
}

std::string AdsContext::ContextTypeToStringId(ContextType type) {
  return Common::Utils::Misc::CustomNameToKey(engine::NameOf(type));
}

}  // namespace Gameplay
