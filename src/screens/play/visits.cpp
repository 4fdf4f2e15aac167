/*
 * Decides frame by frame whether a screen may open by itself. OnGui goes through arrival, the
 * start of play and rest in that order, and a screen that opens ends the work for that frame. Rest
 * is judged by comparing real time with the last sign of activity and with the earliest time for
 * another visit.
 */
#include "screens/play/visits.h"

#include "common/scene/any_press.h"
#include "engine/core/clock.h"
#include "framework/states/state.h"
#include "screens/play/gameplay_state_connector.h"

namespace States {

REGISTER_COMPONENT(Visits)

using engine::Clock::SinceStart;

namespace {
bool WorldIsCovered() {
  auto* view = GameplayStateConnector::Current();
  return !view || view->loadingInjector->Owner().ActiveSelf();
}
}  // namespace

Common::Claims Visits::unwelcome, Visits::busy;

void Visits::OnEnabled() { lastInputTime_ = SinceStart(); }

void Visits::OnGui() {
  const double now = SinceStart();
  // Must come before the rest check: it also rules out a null view, which IsInTheMiddleOfSomething
  // dereferences.
  if (WorldIsCovered()) return;
  // While `unwelcome` is claimed the exchange isn't reached, so the moment is put off and not used
  // up. Otherwise it is used up even if no visitor wants it.
  if (!unwelcome && !std::exchange(arrivalDone_, true) &&
      OpenFirstVisitor(Visitor::Moment::Arrival))
    return;
  if (!unwelcome && !std::exchange(playMomentDone_, true) &&
      OpenFirstVisitor(Visitor::Moment::Play))
    return;
  if (unwelcome || busy || AnyPress::Busy()) lastInputTime_ = now;
  if (now < lastInputTime_ + rest || now < nextVisitTime_ || IsInTheMiddleOfSomething()) return;
  // If nobody wants to open, ask again in a second and not in every frame.
  if (!OpenFirstVisitor(Visitor::Moment::Rest)) nextVisitTime_ = now + 1;
}

bool Visits::IsInTheMiddleOfSomething() const {
  using enum GameplayActionButton;
  const auto* view = GameplayStateConnector::Current();
  // A player in front of a patient or chest is busy, even without pressing a button for a while.
  return SinceStart() < ActionButton::LastPressTime() + task || view->IsButtonShown(USE_BUTTON) ||
         view->IsButtonShown(CURE_BUTTON);
}

bool Visits::OpenFirstVisitor(Visitor::Moment moment) {
  using namespace Common::Managers;
  auto& screens = Manager::Get<StateMachineManager>();
  for (State* screen : screens.Owner().GetAllInChildren<State>()) {
    auto* visitor = engine::As<Visitor>(screen);
    if (!visitor || !visitor->WantsToOpen(moment)) continue;
    screens.PushState(screen->GetType());
    // Set for every moment, so a screen shown on arrival also delays the first visit at rest.
    nextVisitTime_ = SinceStart() + between;
    return true;
  }
  return false;
}

}  // namespace States
