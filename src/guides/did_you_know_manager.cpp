#include "guides/did_you_know_manager.h"

#include "engine/core/clock.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/time_based_did_you_know_module.h"
#include "guides/tutorial_states.h"
#include "screens/play/play.h"

REGISTER_COMPONENT(DidYouKnowManager)

using Common::Managers::StateMachineManager;

namespace {
auto& Rules() { return Gameplay::ModelManager::Of<Common::Managers::TimeBasedDidYouKnowModule>(); }
}  // namespace

bool DidYouKnowManager::HasToShowDidYouKnow() const {
  return !hints.empty() && Rules().HasToShowDidYouKnow(static_cast<float>(engine::Clock::Time()));
}

int DidYouKnowManager::GetDidYouKnowIndexToDisplay() const {
  const int index = engine::Store::GetInt(currentDidYouKnowIndexID);
  return index >= 0 && index < std::ssize(hints) ? index : 0;
}

bool DidYouKnowManager::GoToFeatureEnabled() const {
  return Rules().IsGoToFeatureEnabled(GetDidYouKnowIndexToDisplay());
}

void DidYouKnowManager::SetNextDidYouKnowIndex() const {
  const int next = GetDidYouKnowIndexToDisplay() + 1;
  engine::Store::Set(currentDidYouKnowIndexID, next < std::ssize(hints) ? next : 0);
}

void DidYouKnowManager::OnGoToState() const {
  const std::string& panel = hints.at(GetDidYouKnowIndexToDisplay()).panel;
  if (panel.empty())
    Get<StateMachineManager>().PushState<States::KeyboardTutorialState>();
  else
    States::OpenMenu(panel);
}
