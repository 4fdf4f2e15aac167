/*
 * Runs the stack of screens from a queue of requests. The public calls only append to the queue;
 * OnGui empties it, letting Evaluate change the stack, then updates the top screen and applies its
 * world. Between changes, `currentState_` is the last entry of `stackedStates_`; while a screen
 * starts, it is current but not yet stacked. The screens are collected once, in Init, and reused.
 */
#include "framework/states/state.h"

#include <algorithm>

#include "engine/canvas/pointer.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"

namespace Common::Managers {

using engine::Type;
using States::State;

REGISTER_COMPONENT(StateMachineManager)

void StateMachineManager::Init() {
  for (State* state : Owner().GetAllInChildren<State>()) {
    // Lookup returns the first exact match, so a second screen of the same class could never be
    // opened.
    for (const auto& other : states_)
      if (&other->GetType() == &state->GetType())
        throw std::runtime_error("Duplicated state of type " + state->GetType().fullName +
                                 " was found inside the state manager hierarchy!");
    states_.push_back(state);
  }
  if (startingState) PushState(startingState->GetType());
}

void StateMachineManager::Ask(Transition transition) {
  transitions_.push_back(std::move(transition));
  engine::Pointers::Ignore(true);
}

void StateMachineManager::PushState(const Type& type, States::StartParameterPtr parameter) {
  engine::Log::Info("Push ", type.fullName);
  Ask({Transition::PUSH, &type, std::move(parameter), {}});
}

// The request names the screen that is on top now. If C lies on B and A and this is called twice,
// the first request closes C, and the second no longer finds it and leaves B open.
void StateMachineManager::PopState() { Ask({Transition::CLOSE, nullptr, {}, currentState_}); }

void StateMachineManager::SetState(const Type& type, States::StartParameterPtr parameter) {
  // POP, unlike CLOSE, takes away even the only screen, and whichever is on top when its turn
  // comes.
  Ask({Transition::POP, nullptr, {}, {}});
  PushState(type, std::move(parameter));
}

void StateMachineManager::PopStatesUntil(const Type& type) {
  Ask({Transition::POP_UNTIL, &type, {}, {}});
}

bool StateMachineManager::IsCurrentStateA(const Type& type) const {
  return currentState_ && currentState_->GetType().Is(type);
}

bool StateMachineManager::IsStacked(const Type& type) const {
  return std::any_of(stackedStates_.begin(), stackedStates_.end(),
                     [&](const auto& state) { return state && state->GetType().Is(type); });
}

State* StateMachineManager::Lookup(const Type& type) const {
  State* derived = nullptr;
  for (const auto& state : states_) {
    if (!state) continue;
    if (&state->GetType() == &type) return state;
    if (!derived && state->GetType().Is(type)) derived = state;
  }
  return derived;
}

State& StateMachineManager::GetStateInstance(const Type& type) const {
  if (State* state = Lookup(type)) return *state;
  throw std::runtime_error("Requested use of nonexisting state: " + type.fullName);
}

void StateMachineManager::Reset() {
  transitions_.clear();
  engine::Pointers::Ignore(false);
  currentState_ = nullptr;
  // The stack is emptied before the screens finish, so a FinishState that asks sees no screen
  // open.
  for (auto open = std::exchange(stackedStates_, {}); !open.empty(); open.pop_back())
    if (State* state = open.back())
      engine::Guarded([&] { state->FinishState(); }, state->GetType().fullName.c_str());
  ApplyWorld();
}

void StateMachineManager::OnGui() {
  if (engine::Loop::Quitting()) return;  // the managers that screens use may be destroyed already
  // Escape is ignored while a request waits, since the screen may be about to change.
  if (currentState_ && transitions_.empty() && engine::Input::Pressed(engine::Key::Escape))
    currentState_->Leave();
  // Requests that a screen makes while it starts or finishes are carried out in this same pass.
  while (!transitions_.empty()) {
    Transition next = std::move(transitions_.front());
    transitions_.pop_front();
    if (engine::Guarded([&] { Evaluate(next); }, "A change of screens failed")) continue;
    // Reached only after a failure. The last condition keeps a safe screen that can't start from
    // being pushed again without end.
    if (!currentState_ && transitions_.empty() && safeState &&
        next.targetType != &safeState->GetType())
      PushState(safeState->GetType());
  }
  // This comes before UpdateState, because a request made there turns presses off again until the
  // next pass.
  engine::Pointers::Ignore(false);
  if (currentState_) currentState_->UpdateState();
  ApplyWorld();
}

void StateMachineManager::ApplyWorld() const {
  // With no screen open, the defaults apply: time stands still, the mouse is free and the last
  // picture stays.
  const States::World world = currentState_ ? currentState_->world() : States::World();
  const bool waits = paused || engine::Loop::Paused();
  engine::Clock::SetScale(world.goesOn && !waits ? 1 : 0);
  engine::Input::CaptureMouse(world.mouseCaught && !waits);
  engine::Camera::KeepPicture(!world.drawn);
}

void StateMachineManager::Evaluate(const Transition& transition) {
  switch (transition.mode) {
    case Transition::PUSH:
      return PushTransition(transition);
    case Transition::POP:
      if (currentState_) PopOne();
      return;
    case Transition::CLOSE:
      if (transition.closed) Close(*transition.closed);
      return;
    case Transition::POP_UNTIL:
      // Without this check, the loop below would empty the stack and never end.
      if (!IsStacked(*transition.targetType))
        return engine::Log::Warning("Popped, but couldn't get to ", transition.targetType->fullName,
                                    "!");
      while (!IsCurrentStateA(*transition.targetType)) PopOne();
  }
}

void StateMachineManager::Close(State& state) {
  // The only open screen isn't closed, unless another one opens next.
  const bool opensNext = !transitions_.empty() && transitions_.front().mode == Transition::PUSH;
  if (stackedStates_.size() < 2 && !opensNext) return;
  // Closing the top screen must resume the one below it; taking out a lower screen must not
  // disturb the top.
  currentState_ == &state ? PopOne() : Remove(state);
}

void StateMachineManager::Remove(State& state) {
  auto open = std::ranges::find(stackedStates_, &state, &engine::Ref<State>::Get);
  if (open == stackedStates_.end()) return;
  // The call is guarded so that a screen that fails to finish still leaves the stack.
  engine::Guarded([&] { state.FinishState(); }, state.GetType().fullName.c_str());
  stackedStates_.erase(open);
}

void StateMachineManager::PushTransition(const Transition& transition) {
  State& next = GetStateInstance(*transition.targetType);
  engine::Input::ViewChanged();
  if (currentState_) currentState_->FreezeState();
  // Each screen exists only once. If it is open already, it moves to the top of the stack.
  Remove(next);
  // Read after Remove, so that a screen pushed over itself falls back to the one beneath it if it
  // can't start.
  auto below = stackedStates_.empty() ? engine::Ref<State>() : stackedStates_.back();
  currentState_ = next;
  try {
    next.StartState(transition.startParameter);
  } catch (...) {
    // The screen couldn't start, so it is closed, and the screen below it is shown again.
    engine::Guarded([&] { next.FinishState(); }, next.GetType().fullName.c_str());
    currentState_ = below;
    if (below) below->UnfreezeState();
    throw;
  }
  // Stacked only once it has started, so a failed start leaves no entry to take back.
  stackedStates_.push_back(next);
}

void StateMachineManager::PopOne() {
  engine::Input::ViewChanged();
  if (State* finished = currentState_)
    engine::Guarded([&] { finished->FinishState(); }, finished->GetType().fullName.c_str());
  if (!stackedStates_.empty()) stackedStates_.pop_back();
  currentState_ = stackedStates_.empty() ? engine::Ref<State>() : stackedStates_.back();
  // The stack is already in order here, so an exception from UnfreezeState can't leave it half
  // changed.
  if (currentState_) currentState_->UnfreezeState();
}

}  // namespace Common::Managers

namespace States {

REGISTER_COMPONENT(StateDependentBehaviour)

StateDependentBehaviour& StateDependentBehaviour::Add(engine::Object& object,
                                                      std::vector<const engine::Type*> states) {
  auto& added = object.Add<StateDependentBehaviour>();
  added.requiredStates = std::move(states);
  return added;
}

StateDependentBehaviour& StateDependentBehaviour::Add(engine::Object& object, const State& state) {
  return Add(object, {&state.GetType()});
}

void StateDependentBehaviour::OnFrame() {
  using Common::Managers::Manager;
  State* current = Manager::Get<Common::Managers::StateMachineManager>().currentState();
  // The class must match exactly, unlike in IsCurrentStateA: a screen derived from a required one
  // doesn't keep the object alive. With an empty list, the object goes at the first frame.
  if (!current || std::find(requiredStates.begin(), requiredStates.end(), &current->GetType()) ==
                      requiredStates.end())
    engine::Destroy(&Owner());
}

}  // namespace States
