// Screens: what is on top, and what waits below it.
//
//   Manager::Get<StateMachineManager>().PushState<PauseState>();
//
// Requests are queued and carried out at the next GUI pass, in order, so that a button or a screen
// that is just starting never changes the stack under its own feet. From the request on, nobody
// presses anything: what is still seen has been answered, however many presses a long frame brings.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "common/core/claims.h"
#include "framework/managers/manager.h"

namespace States {

/// Base of what a screen is started with. A screen treats a parameter of another class like none.
struct StartParameter {
  virtual ~StartParameter() = default;
};
using StartParameterPtr = std::shared_ptr<StartParameter>;

/// What the world does while a screen is on top. Below a menu it waits.
struct World {
  bool goesOn = false;       // the game's time passes
  bool mouseCaught = false;  // the mouse turns the view, instead of pointing at things
  bool drawn = false;        // in every frame; else its last picture stays where it is seen
};

/// Base of every screen. Each is one component below the StateMachineManager, used again and again.
class State : public engine::Component {
 public:
  DESCRIBE(State, engine::Component)

  virtual void StartState(const StartParameterPtr& parameter) = 0;
  /// At every GUI pass while the screen is on top.
  virtual void UpdateState() = 0;
  /// Another screen was put over it.
  virtual void FreezeState() = 0;
  virtual void UnfreezeState() = 0;
  virtual void FinishState() = 0;

  /// Asked in every frame while the screen is on top.
  virtual World world() const { return {}; }
  /// The player pressed Escape.
  virtual void Leave() {}
};

}  // namespace States

namespace Common::Managers {

/// The one who sets the game's clock and catches the mouse, as the screen on top has it.
class StateMachineManager : public Manager {
 public:
  engine::Ref<States::State> startingState;
  engine::Ref<States::State> safeState;  // opens when a failure left no screen at all
  DESCRIBE(StateMachineManager, Manager, startingState, safeState)

  /// The screen on top, or none.
  States::State* currentState() const { return currentState_; }

  /// One that is open already leaves its place and starts anew on top.
  template <class T>
  void PushState(States::StartParameterPtr parameter = {}) {
    PushState(engine::Type::Of<T>(), std::move(parameter));
  }
  void PushState(const engine::Type& type, States::StartParameterPtr parameter = {});
  /// Closes the screen that is on top now. Asked twice, it still closes only that one.
  void PopState();
  /// Replaces the screen on top.
  template <class T>
  void SetState(States::StartParameterPtr parameter = {}) {
    SetState(engine::Type::Of<T>(), std::move(parameter));
  }
  void SetState(const engine::Type& type, States::StartParameterPtr parameter = {});
  /// Pops screens until a T is on top. Leaves the stack alone if none is on it.
  template <class T>
  void PopStatesUntil() {
    PopStatesUntil(engine::Type::Of<T>());
  }
  void PopStatesUntil(const engine::Type& type);

  template <class T>
  bool IsCurrentStateA() const {
    return IsCurrentStateA(engine::Type::Of<T>());
  }
  bool IsCurrentStateA(const engine::Type& type) const;
  /// On top, or waiting below.
  bool IsStacked(const engine::Type& type) const;
  /// There is such a screen at all, on the stack or not.
  bool ContainsState(const engine::Type& type) const { return Lookup(type) != nullptr; }
  /// The screen of exactly this class, else the first of a derived one. Throws if there is none.
  States::State& GetStateInstance(const engine::Type& type) const;
  template <class T>
  T& GetStateInstance() const {
    return dynamic_cast<T&>(GetStateInstance(engine::Type::Of<T>()));
  }
  /// Closes all screens, the one on top first, and forgets all requests.
  void Reset();

  /// The world waits, and the mouse points at things, as long as somebody claims it: a lesson does.
  /// The same is so while another window is in front.
  Common::Claims paused{[this](bool) { ApplyWorld(); }};

  void Init() override;
  void OnGui() override;

 private:
  struct Transition {
    enum Mode { PUSH, POP, POP_UNTIL, CLOSE } mode;
    const engine::Type* targetType = nullptr;
    States::StartParameterPtr startParameter;
    engine::Ref<States::State> closed;
  };
  void Ask(Transition transition);
  void Evaluate(const Transition& transition);
  void PushTransition(const Transition& transition);
  void PopOne();
  void Close(States::State& state);
  /// From below the screen on top.
  void Remove(States::State& state);
  void ApplyWorld() const;
  States::State* Lookup(const engine::Type& type) const;

  std::vector<engine::Ref<States::State>> states_;  // in the order of the tree
  std::vector<engine::Ref<States::State>> stackedStates_;
  std::deque<Transition> transitions_;
  engine::Ref<States::State> currentState_;
};

}  // namespace Common::Managers

namespace States {

/// Destroys its object as soon as a screen that is not on its list is on top.
class StateDependentBehaviour : public engine::Component {
 public:
  std::vector<const engine::Type*> requiredStates;
  DESCRIBE(StateDependentBehaviour, engine::Component)

  static StateDependentBehaviour& Add(engine::Object& object,
                                      std::vector<const engine::Type*> states);
  static StateDependentBehaviour& Add(engine::Object& object, const State& state);
  void OnFrame() override;
};

}  // namespace States
