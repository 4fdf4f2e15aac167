// Objects, components, routines and templates.
#include <benchmark/benchmark.h>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/template.h"

namespace {
using namespace engine;

// Has a number, a text and a reference, so that copying a template has to deal with different
// kinds of fields.
class Small : public Component {
 public:
  int number = 0;
  std::string word;
  Ref<Object> friendly;
  DESCRIBE(Small, Component, number, word, friendly)
};
REGISTER_COMPONENT(Small)

class Counting : public Component {
 public:
  int frames = 0;
  DESCRIBE(Counting, Component)
  void OnFrame() override { ++frames; }
  // Never ends by itself. Its wait of 0.001 seconds is shorter than the frames of 0.002 in
  // Resume1000Routines, so the wait is over in each of them.
  Routine Blink() {
    while (true) co_await Seconds(0.001);
  }
};
REGISTER_COMPONENT(Counting)

struct World : benchmark::Fixture {
  // Each benchmark starts and ends with an empty world. A fixture that overrides SetUp must call
  // this one before it creates objects.
  void SetUp(benchmark::State&) override { Loop::Reset(); }
  void TearDown(benchmark::State&) override { Loop::Reset(); }
};

BENCHMARK_F(World, CreateAndDestroy10000Objects)(benchmark::State& run) {
  for (auto _ : run) {
    for (int i = 0; i < 10'000; ++i) {
      Object& object = CreateObject("small");
      object.Add<Small>();
      Destroy(&object);
    }
    // No time passes in this frame. It is timed so that work which Destroy leaves for the end of a
    // frame counts too.
    Loop::Frame(0);
  }
}
BENCHMARK_F(World, Destroy10000ChildrenOfOneParent)(benchmark::State& run) {
  for (auto _ : run) {
    Object& parent = CreateObject("parent");
    for (int i = 0; i < 10'000; ++i) CreateObject("small", &parent).Add<Small>();
    for (Object* child : parent.Children()) Destroy(child);
    // The parent is still there in this frame, so the children are removed one by one and not
    // together with it.
    Loop::Frame(0);
    Destroy(&parent);
    Loop::Frame(0);
  }
}
BENCHMARK_F(World, Call10000Components)(benchmark::State& run) {
  // The objects are made before the loop; only the calls of OnFrame and the rest of the frame are
  // measured.
  for (int i = 0; i < 10'000; ++i) CreateObject("counting").Add<Counting>();
  for (auto _ : run) Loop::Frame(0.001);
}
BENCHMARK_F(World, Resume1000Routines)(benchmark::State& run) {
  for (int i = 0; i < 1'000; ++i) {
    auto& host = CreateObject("host").Add<Counting>();
    host.StartRoutine(host.Blink());
  }
  for (auto _ : run) Loop::Frame(0.002);
}

BENCHMARK_F(World, Copy500Templates)(benchmark::State& run) {
  // The root and 19 parts make 20 objects, so 500 copies are 10,000 objects per iteration, as many
  // as in CreateAndDestroy10000Objects. The root refers to one of its parts by name, so there is a
  // reference within the tree to handle as well.
  std::string text = "<object name='top'><Small friendly='part3'/>";
  for (int i = 1; i < 20; ++i)
    text +=
        "<object name='part" + std::to_string(i) + "' position='0 1 0'><Small word='x'/></object>";
  auto original = Template::FromText(text + "</object>", "bench");
  for (auto _ : run) {
    for (int i = 0; i < 500; ++i) Destroy(&Instantiate(*original));
    Loop::Frame(0);
  }
}

/// Searches for one object among 1,000 others that have other components.
struct Searches : World {
  void SetUp(benchmark::State& run) override {
    World::SetUp(run);
    for (int i = 0; i < 1'000; ++i) CreateObject("other").Add<Counting>();
    // The target is created after the 1,000 others and is the only object with a Small, so each
    // search has exactly one match.
    object = &CreateObject("target");
    object->Add<Counting>();
    object->Add<Small>();
  }
  // Valid until TearDown resets the world.
  Object* object = nullptr;
};
BENCHMARK_F(Searches, FindFirst)(benchmark::State& run) {
  for (auto _ : run) benchmark::DoNotOptimize(engine::FindFirst<Small>());
}
BENCHMARK_F(Searches, FindByName)(benchmark::State& run) {
  for (auto _ : run) benchmark::DoNotOptimize(FindObject("target"));
}
BENCHMARK_F(Searches, Get)(benchmark::State& run) {
  for (auto _ : run) benchmark::DoNotOptimize(object->Get<Small>());
}

}  // namespace
