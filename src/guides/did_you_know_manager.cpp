/*
 * Picks the hint to show and leads the player to the feature it describes. Two numbers are in
 * play: an index is a position in `hints` and is kept in the store, while a hint's `number`
 * selects its settings. OnStart can shorten the list, which shifts the positions. The functions
 * that look up a hint need at least one, since `at` throws on an empty list.
 */
#include "guides/did_you_know_manager.h"

#include "engine/core/clock.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/time_based_did_you_know_module.h"
#include "guides/tutorial_states.h"
#include "screens/pause/pause_state.h"
#include "screens/play/play.h"

REGISTER_COMPONENT(DidYouKnowManager)

using Common::Managers::StateMachineManager;

namespace {
auto& Rules() { return Gameplay::ModelManager::Of<Common::Managers::TimeBasedDidYouKnowModule>(); }
std::string PathIn(const std::string& setting) {
  return setting == Common::Managers::TimeBasedDidYouKnowModule::invalidName ? "" : setting;
}
}  // namespace

void DidYouKnowManager::OnStart() {
  const auto& screens = Get<StateMachineManager>();
  // A hint goes only if `needs` names a known type that the state machine lacks; an unknown name
  // keeps it.
  std::erase_if(hints, [&](const Hint& hint) {
    const auto* needed = engine::Type::Find(hint.needs);
    return needed && !screens.ContainsState(*needed);
  });
}

bool DidYouKnowManager::HasToShowDidYouKnow() const {
  return !hints.empty() && Rules().HasToShowDidYouKnow(static_cast<float>(engine::Clock::Time()));
}

int DidYouKnowManager::GetDidYouKnowIndexToDisplay() const {
  const int index = engine::Store::GetInt(currentDidYouKnowIndexID);
  // The list may be shorter than when the index was stored, so an index out of range starts again
  // at 0.
  return index >= 0 && index < std::ssize(hints) ? index : 0;
}

std::string DidYouKnowManager::GetVideoFilePath(int videoIndex) const {
  return PathIn(Rules().videoName(hints.at(videoIndex).number));
}

std::string DidYouKnowManager::GetPlayImageFilePath(int videoIndex) const {
  return PathIn(Rules().playImageName(hints.at(videoIndex).number));
}

bool DidYouKnowManager::GoToFeatureEnabled() const {
  return Rules().IsGoToFeatureEnabled(hints.at(GetDidYouKnowIndexToDisplay()).number);
}

void DidYouKnowManager::SetNextDidYouKnowIndex() const {
  const int next = GetDidYouKnowIndexToDisplay() + 1;
  // Wraps around: with 3 hints, 2 is followed by 0.
  engine::Store::Set(currentDidYouKnowIndexID, next < std::ssize(hints) ? next : 0);
}

void DidYouKnowManager::OnGoToState() {
  const Hint& hint = hints.at(GetDidYouKnowIndexToDisplay());
  if (const int state = Rules().GetGoToState(hint.number); state != 1 && state != 2) return;
  if (hint.showsKeys) return Get<StateMachineManager>().PushState<States::KeyboardTutorialState>();
  States::OpenMenu(hint.panel);
  if (!hint.press.empty()) StartRoutine(Press(hint.press));
}

/// Clicks the menu's buttons with these names in turn, each as soon as it exists and is active.
engine::Routine DidYouKnowManager::Press(std::vector<std::string> buttons) {
  constexpr double Timeout = 2;  // seconds after which it stops waiting for the buttons
  const double until = engine::Clock::SinceStart() + Timeout;
  auto& screens = Get<StateMachineManager>();
  // The time limit covers all the buttons together, not each one.
  for (std::size_t next = 0; next < buttons.size() && engine::Clock::SinceStart() < until;) {
    // Waiting first means that every pass gives up a frame; otherwise `continue` would spin
    // without letting the menu appear.
    co_await engine::NextFrame();
    if (!screens.IsCurrentStateA<States::PauseState>()) continue;
    auto* menu = screens.GetStateInstance<States::PauseState>().connector();
    const engine::Object* found = menu ? menu->Owner().Find(buttons[next]) : nullptr;
    if (!found || !found->Active()) continue;
    const engine::Ref<engine::Button> button = found->Get<engine::Button>();
    co_await engine::RealSeconds(0.15f);
    // The button may have been destroyed during the wait.
    if (button) button->Click();
    ++next;
  }
}
