// Timed routines (coroutines): functions that wait.
//
//   Routine Door::Open() {
//     co_await Seconds(0.3);
//     lid->SetActive(false);
//   }
//   ...
//   StartRoutine(Open());      // runs up to the first wait before it returns
//
// A routine belongs to the component that started it. It ends when that component is
// destroyed, when its object is switched off, and when it is stopped; an exception ends
// that routine alone and is logged.
#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>

namespace engine {

class Component;
struct RoutineTask;

/// What a routine waits for: `co_await Seconds(2);`
struct Wait {
  enum Kind { GameTime, RealTime, Frame, PhysicsStep, EndOfFrame } kind;
  double seconds = 0;
};
inline Wait Seconds(double game) { return {Wait::GameTime, game}; }
inline Wait RealSeconds(double real) { return {Wait::RealTime, real}; }
inline Wait NextFrame() { return {Wait::Frame}; }
inline Wait NextPhysicsStep() { return {Wait::PhysicsStep}; }
/// Waits until the frame has been drawn, but not yet presented.
inline Wait EndOfFrame() { return {Wait::EndOfFrame}; }

/// A routine that has not been started yet. `Component::StartRoutine` starts it; another
/// routine can wait for it with `co_await` (one that ends at once costs no frame).
class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  explicit Routine(Handle handle) : handle_(handle) {}
  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Routine& operator=(Routine&&) = delete;
  ~Routine() {
    if (handle_) handle_.destroy();
  }

  struct Nested;
  Nested operator co_await() const noexcept;

 private:
  friend class Component;
  Handle handle_;
};

struct Routine::promise_type {
  RoutineTask* task = nullptr;
  std::coroutine_handle<> caller;
  std::exception_ptr error;

  struct Parked {
    Wait wait;
    bool await_ready() const noexcept { return false; }
    void await_suspend(Handle self) const;
    void await_resume() const noexcept {}
  };
  struct BackToCaller {
    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle self) const noexcept {
      auto caller = self.promise().caller;
      return caller ? caller : std::noop_coroutine();
    }
    void await_resume() const noexcept {}
  };

  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  BackToCaller final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }
  Parked await_transform(Wait wait) { return {wait}; }
  template <class Other>
  Other&& await_transform(Other&& other) {
    return std::forward<Other>(other);
  }
};

struct Routine::Nested {
  Handle inner;
  bool await_ready() const noexcept { return false; }
  Handle await_suspend(Handle outer) const noexcept {
    inner.promise().caller = outer;
    inner.promise().task = outer.promise().task;
    return inner;
  }
  void await_resume() const {
    if (inner.promise().error) std::rethrow_exception(inner.promise().error);
  }
};
inline Routine::Nested Routine::operator co_await() const noexcept { return {handle_}; }

/// A handle to a started routine. Copies refer to the same routine.
class RunningRoutine {
 public:
  bool Running() const;
  void Stop();

 private:
  friend class Component;
  std::shared_ptr<RoutineTask> task_;
};

}  // namespace engine
