// Text layout and drawing of a user interface with 500 labelled buttons.
#include <benchmark/benchmark.h>

#include "engine/canvas/painter.h"

namespace {
using namespace engine;

constexpr int Count = 500;
std::string LabelOf(int i) { return "Button 按钮 " + std::to_string(i); }
Rect AreaOf(int i) {
  vec2 corner(i % 10 * 120, i / 10 * 14);
  return {corner, corner + vec2(115, 13)};
}
const TextStyle style{.size = 11};

/// A text that changes every frame, such as a counter.
void LayOutNewText(benchmark::State& state) {
  TextLayout layout;
  int i = 0;
  for (auto _ : state) layout.Set(LabelOf(++i % 100), style, {115, 13});
}
BENCHMARK(LayOutNewText);

void LayOutTheSameText(benchmark::State& state) {
  TextLayout layout;
  std::string label = LabelOf(1);
  for (auto _ : state) layout.Set(label, style, {115, 13});
}
BENCHMARK(LayOutTheSameText);

/// What changes in each frame.
enum Change { Nothing, Positions, Looks };
/// Builds the triangles of a frame, without drawing them.
void Paint500Widgets(benchmark::State& state) {
  std::vector<TextLayout> labels(Count);
  std::vector<Drawing> looks(Count);
  auto draw = [&](int i) {
    looks[i].Clear();
    looks[i].Rounded(AreaOf(i), 5, Color{0.3f, 0.7f, 0.3f, 1});
    looks[i].Text(labels[i], AreaOf(i).min, Color{});
  };
  for (int i = 0; i < Count; ++i) {
    labels[i].Set(LabelOf(i), style, AreaOf(i).Size());
    draw(i);
  }
  Painter painter;
  mat4 matrix(1);
  for (auto _ : state) {
    if (state.range(0) == Positions) matrix[3].x = matrix[3].x ? 0.0f : 1.0f;
    if (state.range(0) == Looks)
      for (int i = 0; i < Count; ++i) draw(i);
    painter.Begin();
    for (const auto& look : looks) painter.Add(look, matrix);
    painter.End();
  }
}
BENCHMARK(Paint500Widgets)
    ->ArgName("change")
    ->Arg(Nothing)
    ->Arg(Positions)
    ->Arg(Looks)
    ->Unit(benchmark::kMicrosecond);
}  // namespace
