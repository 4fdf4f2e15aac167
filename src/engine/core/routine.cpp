/*
 * Runs coroutines for components. StartRoutine wraps a routine in a RoutineTask and resumes it up
 * to its first wait, where await_suspend files the task in the shared `schedule`; the Lifecycle
 * functions later take it out and resume it. The component's routines_ and the schedule both hold
 * the task, so a stopped one may stay scheduled, and Resume then ignores it.
 */
#include "engine/core/routine.h"

#include <algorithm>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/lifecycle.h"
#include "engine/core/loop.h"

namespace engine {

struct RoutineTask : std::enable_shared_from_this<RoutineTask> {
  RoutineTask(Component* owner, Routine::Handle routine)
      : owner(owner), outermost(routine), next(routine) {}

  Component* owner;
  Routine::Handle outermost;
  // The innermost suspended coroutine. When it ends, its promise passes control back to its
  // caller, so only this one needs resuming.
  std::coroutine_handle<> next;
  bool ended = false, inside = false;
  std::int64_t parkedFrame = 0;  // the frame in which the routine began its current wait

  void Resume() {
    if (ended) return;
    inside = true;
    next.resume();
    inside = false;
    if (!ended && outermost.done()) {
      if (auto error = outermost.promise().error)
        Guarded([&] { std::rethrow_exception(error); }, owner->GetType().fullName.c_str());
      Forget();
      ended = true;
    }
    // Covers a normal end as well as a Stop from within the routine. Nested routines awaited as
    // temporaries live in the outer frame and are destroyed with it.
    if (ended) outermost.destroy();
  }

  // A running coroutine must not be destroyed, so if the call comes from inside, Resume does it
  // once control is back.
  void Stop() {
    if (ended) return;
    ended = true;
    Forget();
    if (!inside) outermost.destroy();
  }

  // This may drop the last stored pointer to the task, so callers of Resume and Stop hold one of
  // their own.
  void Forget() {
    std::erase_if(owner->routines_, [this](const auto& task) { return task.get() == this; });
  }
};

namespace {

using Task = std::shared_ptr<RoutineTask>;

struct Due {
  double time;
  std::uint64_t order;
  Task task;
  bool operator<(
      const Due& other) const {  // reversed, so that the earliest entry is on top of the heap
    return std::tie(time, order) > std::tie(other.time, other.order);
  }
};

struct Schedule {
  std::vector<Due> gameTime, realTime;
  std::vector<Task> frame, physicsStep, endOfFrame, running;
  std::uint64_t order = 0;
} schedule;

/// Resumes all tasks of a list. Tasks that wait again stay in it for the next call. With
/// `skipThisFrame`, so do tasks that began to wait in this frame.
void ResumeAll(std::vector<Task>& waiting, bool skipThisFrame) {
  // The swap empties `waiting`, so tasks that wait again during the loop are added there and not
  // resumed twice in one call.
  auto& running = schedule.running;
  running.swap(waiting);
  for (auto& task : running) {
    if (skipThisFrame && task->parkedFrame == Clock::FrameCount())
      waiting.push_back(std::move(task));
    else
      task->Resume();
  }
  running.clear();
}

// Tasks that parked in this frame are set aside until the loop is over. Otherwise a routine that
// repeats Seconds(0) would always be due again, and the loop would never end.
void ResumeDue(std::vector<Due>& heap, double now) {
  static std::vector<Due> later;
  while (!heap.empty() && heap.front().time <= now) {
    std::pop_heap(heap.begin(), heap.end());
    Due due = std::move(heap.back());
    heap.pop_back();
    if (due.task->parkedFrame == Clock::FrameCount())
      later.push_back(std::move(due));
    else
      due.task->Resume();
  }
  for (auto& due : later) {
    heap.push_back(std::move(due));
    std::push_heap(heap.begin(), heap.end());
  }
  later.clear();
}

}  // namespace

void Routine::promise_type::Parked::await_suspend(Handle self) const {
  RoutineTask* raw = self.promise().task;
  // The routine was stopped while it ran: it isn't scheduled, and Resume destroys it next.
  if (raw->ended) return;
  raw->next = self;
  raw->parkedFrame = Clock::FrameCount();
  Task task = raw->shared_from_this();
  auto scheduleAt = [&](std::vector<Due>& heap, double now) {
    // `order` settles equal times: of two waits that end at 5.0, the one that began first resumes
    // first.
    heap.push_back({now + wait.seconds, schedule.order++, std::move(task)});
    std::push_heap(heap.begin(), heap.end());
  };
  switch (wait.kind) {
    case Wait::GameTime:
      return scheduleAt(schedule.gameTime, Clock::Time());
    case Wait::RealTime:
      return scheduleAt(schedule.realTime, Clock::UnscaledTime());
    case Wait::Frame:
      return schedule.frame.push_back(std::move(task));
    case Wait::PhysicsStep:
      return schedule.physicsStep.push_back(std::move(task));
    case Wait::EndOfFrame:
      return schedule.endOfFrame.push_back(std::move(task));
  }
}

void Lifecycle::ResumeDueRoutines() {
  ResumeDue(schedule.gameTime, Clock::Time());
  ResumeDue(schedule.realTime, Clock::UnscaledTime());
  ResumeAll(schedule.frame, true);
}
// Nothing is skipped here, so a second physics step in the same frame resumes what parked in the
// first.
void Lifecycle::ResumeStepRoutines() { ResumeAll(schedule.physicsStep, false); }
void Lifecycle::ResumeEndOfFrameRoutines() { ResumeAll(schedule.endOfFrame, false); }
void Lifecycle::ForgetRoutines() { schedule = {}; }

bool RunningRoutine::Running() const { return task_ && !task_->ended; }
void RunningRoutine::Stop() {
  // The copy keeps the task alive, even if destroying the routine's frame also destroys this
  // handle.
  if (auto task = task_) task->Stop();
}

RunningRoutine Component::StartRoutine(Routine routine) {
  RunningRoutine started;
  if (!Alive() || !owner_->Active()) return started;
  // Takes the frame from `routine`, whose destructor would otherwise destroy it. After the early
  // return above, that destructor frees the unstarted routine.
  auto handle = std::exchange(routine.handle_, {});
  auto task = std::make_shared<RoutineTask>(this, handle);
  // The task must be set and registered before Resume, as the first wait reads it and a routine
  // that ends at once is removed from routines_.
  handle.promise().task = task.get();
  routines_.push_back(task);
  started.task_ = task;
  task->Resume();
  return started;
}

void Component::StopRoutines() {
  // Each Stop removes its own entry, so the list is looked at afresh each time, newest first.
  while (!routines_.empty()) {
    Task last = routines_.back();
    last->Stop();
  }
}

}  // namespace engine
