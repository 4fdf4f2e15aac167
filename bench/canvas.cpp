// Frames of a user interface with 500 widgets.
#include "engine/canvas/canvas.h"

#include <benchmark/benchmark.h>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/pointer.h"
#include "engine/canvas/text.h"
#include "engine/core/loop.h"
#include "engine/core/template.h"
#include "engine/graphics/window.h"

namespace {
using namespace engine;

/// What changes in each frame.
enum Change { Nothing, Texts, Sizes };

/// A frame with 100 rows, each of which has a background, an icon, two texts and a button.
void Frame500Widgets(benchmark::State& state) {
  Loop::Reset();
  // A window is opened only for the "drawn" runs. The difference between the two kinds of run is
  // the cost of drawing.
  if (state.range(1)) Window::Open("bench", 1280, 720, true);
  Object& canvas = CreateObject("Canvas");
  canvas.Add<Canvas>();
  // The text is parsed once, outside the timed loop. Five widgets in each of the 100 copies make
  // the 500.
  auto row = Template::FromText(R"(<object name="row">
      <Image color="#FFD24A" rounding="8"/> <HorizontalLayout padding="4" spacing="8"/>
      <object name="icon"> <Area size="16 16"/> <Image/> </object>
      <object name="name"> <Text text="Stone 石头" fontSize="12"/> </object>
      <object name="count"> <Text text="12" fontSize="12"/> </object>
      <object name="buy"> <Area size="40 16"/> <Image/> <Button/> </object> </object>)",
                                "row");
  Object& grid =
      Instantiate(*Template::FromText(
                      R"(<object name="grid"> <GridLayout cellSize="250 40"/> </object>)", "grid"),
                  &canvas);
  std::vector<Text*> texts;
  // One text of each row is kept, so a change touches 100 of the 500 widgets.
  for (int i = 0; i < 100; ++i) texts.push_back(Instantiate(*row, &grid).GetInChildren<Text>());
  // This frame does the first layout of the new widgets, which would otherwise be part of the
  // first iteration.
  Loop::Frame(0.01);
  int frame = 0;
  for (auto _ : state) {
    // The parity makes each value differ from that of the previous iteration: frame 2 writes the
    // wood text and frame 3 the stone text again. Writing an equal value might not count as a
    // change.
    ++frame;
    if (state.range(0) == Texts)
      for (Text* text : texts) text->text = frame % 2 ? "Stone 石头" : "Wood 木头";
    if (state.range(0) == Sizes)
      for (Text* text : texts) text->GetArea().size.x = frame % 2 ? 50 : 60;
    Loop::Frame(0.01);
  }
  Loop::Reset();
  if (state.range(1)) Window::Close();
}
// The product gives six runs. The first list arrives as range(0), the second as range(1).
BENCHMARK(Frame500Widgets)
    ->ArgNames({"change", "drawn"})
    ->ArgsProduct({{Nothing, Texts, Sizes}, {false, true}})
    ->Unit(benchmark::kMicrosecond);

/// A hit test at a pixel without any widget, which has to check all of them.
void HitTestMissing500Widgets(benchmark::State& state) {
  Loop::Reset();
  Object& canvas = CreateObject("Canvas");
  canvas.Add<Canvas>();
  for (int i = 0; i < 500; ++i) {
    auto& image = CreateObject("image", &canvas).Add<Image>();
    // All images share one anchor and a size of 10 x 10, so they lie on top of each other, far
    // from the pixel that is tested.
    image.GetArea().anchor = vec2(0);
    image.GetArea().size = {10, 10};
  }
  // No frame runs in this benchmark, so the canvas is updated by hand before the test relies on
  // the places of the images.
  Canvas::Update();
  for (auto _ : state) benchmark::DoNotOptimize(Pointers::At({600, 600}));
  Loop::Reset();
}
BENCHMARK(HitTestMissing500Widgets)->Unit(benchmark::kMicrosecond);

}  // namespace
