/*
 * Checks that frames allocate no memory once a scene has settled. Replacing the global operators
 * new and delete makes every ordinary allocation of the whole test program go through a counter.
 * The test fills a scene with animated figures, Busy components and widgets, and compares the
 * counter before and after two seconds of frames.
 */
#include <cstdlib>
#include <new>

#include "engine/animation/animator.h"
#include "engine/canvas/canvas.h"
#include "tests/engine/drawing.h"

namespace {
std::size_t allocations = 0;

void* Allocate(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
}  // namespace

void* operator new(std::size_t size) { return Allocate(size); }
void* operator new[](std::size_t size) { return Allocate(size); }
// This form returns null on failure instead of throwing.
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  ++allocations;
  return std::malloc(size);
}
// Memory comes from malloc above, so every form of delete has to give it back with free.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete[](void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete[](void* memory, std::size_t) noexcept { std::free(memory); }

namespace {
using namespace engine;

/// Uses every kind of callback and wait.
class Busy : public Component {
 public:
  float turned = 0;
  DESCRIBE(Busy, Component, turned)
  void OnStart() override {
    StartRoutine(Wait(NextFrame()));
    StartRoutine(Wait(Seconds(0.1)));
    StartRoutine(Wait(RealSeconds(0.1)));
    StartRoutine(Wait(NextPhysicsStep()));
    StartRoutine(Wait(EndOfFrame()));
  }
  void OnPhysicsStep() override { Owner().Rotate({0, 1, 0}); }
  void OnFrame() override { turned = Owner().Angles().y; }
  // Searching by type here, and by name in OnGui, puts these lookups under the same check.
  void OnLateFrame() override { FindFirst<Busy>()->turned += 1; }
  void OnGui() override { Owner().Parent()->Find("busy")->Get<Busy>()->turned += 1; }

 private:
  // Never ends, so each routine is created once and afterwards only resumed.
  Routine Wait(engine::Wait wait) {
    while (true) co_await wait;
  }
};

struct Frames : DrawingTest {};

TEST_F(Frames, AllocateNoMemoryWhileNothingChanges) {
  auto walk = Controller::FromText(
      "<controller><state name='Walk'><clip length='1' loop='true'>"
      "<object name='busy' rotation.x='20, -20'/><event at='0.5' call='Step'/>"
      "</clip></state></controller>",
      "test");
  for (int i = 0; i < 20; ++i) {
    Object& figure = CreateObject("figure");
    CreateObject("busy", &figure).Add<Busy>();
    figure.Add<Animator>().controller = walk;
  }
  Object& canvas = CreateObject("Canvas");
  canvas.Add<Canvas>();
  for (const char* widget :
       {"widgets/button", "widgets/toggle", "widgets/slider", "widgets/input", "widgets/list"})
    Instantiate(widget, &canvas);
  // Lets routines start and buffers grow to their final size before counting begins.
  Pass(2);
  std::size_t before = allocations;
  Pass(2);
  EXPECT_EQ(allocations, before);
}

}  // namespace
