// Screens (game states), which lie on a stack.
//
//   Manager::Get<StateMachineManager>().PushState<PauseState>();
//
// Requests are queued and carried out in order at the next GUI pass, so that the stack never
// changes in the middle of a callback. Presses are ignored from the request until then, so a screen
// can't be answered twice.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "common/core/claims.h"
#include "framework/managers/manager.h"

namespace States {

/// Base of the parameters that screens are started with. Each screen casts it to the class that it
/// expects; some throw if it is another.
struct StartParameter {
  virtual ~StartParameter() = default;
};
using StartParameterPtr = std::shared_ptr<StartParameter>;

/// What the game world does while a screen is on top. By default it is paused, as below a menu.
struct World {
  bool goesOn = false;       // true if game time keeps running while the screen is on top
  bool mouseCaught = false;  // true if the mouse is captured to turn the view, with no pointer
  bool drawn = false;  // true: the world is rendered every frame; false: its last picture stays
};

/// Base of every screen. Each is one component below the StateMachineManager, used again and again.
class State : public engine::Component {
 public:
  DESCRIBE(State, engine::Component)

  virtual void StartState(const StartParameterPtr& parameter) = 0;
  /// Called at every GUI pass while the screen is on top.
  virtual void UpdateState() = 0;
  /// Called when another screen is pushed over this one.
  virtual void FreezeState() = 0;
  virtual void UnfreezeState() = 0;
  virtual void FinishState() = 0;

  /// Says whether time runs, the mouse is captured and the world is drawn while this screen is on
  /// top. Polled every frame.
  virtual World world() const { return {}; }
  /// Called when the player presses Escape on this screen; most screens close then.
  virtual void Leave() {}
};

}  // namespace States

namespace Common::Managers {

/// Owns the stack of screens. It also sets the time scale and captures the mouse, as the top
/// screen's `world()` says.
class StateMachineManager : public Manager {
 public:
  engine::Ref<States::State> startingState;
  engine::Ref<States::State> safeState;  // opens when a failure left no screen at all
  DESCRIBE(StateMachineManager, Manager, startingState, safeState)

  /// The screen on top, or null.
  States::State* currentState() const { return currentState_; }

  /// Opens a screen on top, at the next GUI pass. If it is on the stack already, it is closed there
  /// and started anew.
  template <class T>
  void PushState(States::StartParameterPtr parameter = {}) {
    PushState(engine::Type::Of<T>(), std::move(parameter));
  }
  void PushState(const engine::Type& type, States::StartParameterPtr parameter = {});
  /// Closes the screen that is on top now, at the next GUI pass. A second call in the same frame
  /// has no effect. The last screen stays open, unless a push follows at once.
  void PopState();
  /// Replaces the screen on top with a T, at the next GUI pass.
  template <class T>
  void SetState(States::StartParameterPtr parameter = {}) {
    SetState(engine::Type::Of<T>(), std::move(parameter));
  }
  void SetState(const engine::Type& type, States::StartParameterPtr parameter = {});
  /// Pops screens until a T is on top, at the next GUI pass. Pops nothing if no T is on the stack.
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
  /// True if the screen is anywhere on the stack.
  bool IsStacked(const engine::Type& type) const;
  /// True if the game has such a screen, whether it is on the stack or not.
  bool ContainsState(const engine::Type& type) const { return Lookup(type) != nullptr; }
  /// The screen of exactly this class, else the first of a derived one. Throws if there is none.
  States::State& GetStateInstance(const engine::Type& type) const;
  template <class T>
  T& GetStateInstance() const {
    return dynamic_cast<T&>(GetStateInstance(engine::Type::Of<T>()));
  }
  /// Closes all screens, the one on top first, and forgets all requests.
  void Reset();

  /// While this is claimed, for instance by a tutorial, the world is paused and the mouse is free.
  /// The same holds while the window lacks the focus.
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
  /// Finishes a screen and takes it out of the stack, without resuming another. Does nothing if it
  /// isn't on the stack.
  void Remove(States::State& state);
  void ApplyWorld() const;
  States::State* Lookup(const engine::Type& type) const;

  /// All screens, open or not, in the object tree's order.
  std::vector<engine::Ref<States::State>> states_;
  std::vector<engine::Ref<States::State>> stackedStates_;
  std::deque<Transition> transitions_;
  engine::Ref<States::State> currentState_;
};

}  // namespace Common::Managers

namespace States {

/// Destroys its object as soon as the top screen is not one of `requiredStates`.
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
