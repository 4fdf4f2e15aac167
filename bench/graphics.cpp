// Drawing at 1280 x 720. Frame times hold everything from culling to the finished picture.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "engine/core/object.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"

namespace {
using namespace engine;

constexpr int Chunk = 16, Chunks = 7, Height = 40;

/// Hills with holes in them, so that a chunk has about 10,000 triangles.
bool Solid(int x, int y, int z) {
  float hills = 14 + 5 * std::sin(x * 0.13f) + 5 * std::cos(z * 0.11f + x * 0.05f);
  float holes = std::sin(x * 0.9f) + std::sin(y * 1.1f) + std::sin(z * 0.8f);
  return y >= 0 && y < hills && (holes < 0.9f || y == 0);
}

std::shared_ptr<Mesh> ChunkMesh(int left, int back) {
  auto mesh = std::make_shared<Mesh>();
  for (int x = left; x < left + Chunk; ++x)
    for (int z = back; z < back + Chunk; ++z)
      for (int y = 0; y < Height; ++y) {
        if (!Solid(x, y, z)) continue;
        vec3 low(x, y, z);
        vec2 uv = vec2((x * 7 + z * 3 + y) % 4, y % 4) * 0.25f;
        for (int axis = 0; axis < 3; ++axis)
          for (int side = 0; side < 2; ++side) {
            glm::ivec3 next(x, y, z);
            next[axis] += side * 2 - 1;
            if (next.y < 0 || Solid(next.x, next.y, next.z)) continue;
            vec3 u(0), v(0), at = low;
            u[(axis + 1) % 3] = 1;
            v[(axis + 2) % 3] = 1;
            at[axis] += side;
            if (!side) std::swap(u, v);
            mesh->AddQuad(at, at + u, at + u + v, at + v, uv, uv + 0.25f);
          }
      }
  mesh->Changed();
  return mesh;
}

std::shared_ptr<Texture> Tiles() {
  auto sheet = std::make_shared<Texture>(128, 128);
  for (int y = 0; y < 128; ++y)
    for (int x = 0; x < 128; ++x) {
      int tile = x / 32 + y / 32 * 4, grain = (x * 31 + y * 17 + x * y) % 24;
      sheet->Set(x, y,
                 {std::uint8_t(90 + tile * 7 + grain), std::uint8_t(190 - tile * 5 + grain),
                  std::uint8_t(90 + grain), 255});
    }
  return sheet;
}

struct Landscape {
  int triangles = 0;
  Camera* camera;

  Landscape() {
    Loop::Reset();
    Resources::MountContent();
    if (!Window::IsOpen()) Window::Open("bench", 1280, 720, true);
    auto material = std::make_shared<Material>();
    material->texture = Tiles();
    for (int x = 0; x < Chunks; ++x)
      for (int z = 0; z < Chunks; ++z) {
        auto& model = CreateObject("chunk").Add<Model>();
        model.mesh = ChunkMesh(x * Chunk, z * Chunk);
        model.materials = {material};
        triangles += static_cast<int>(model.mesh->triangles[0].size() / 3);
      }
    Object& sun = CreateObject("sun");
    sun.SetAngles({50, 30, 0});
    auto& light = sun.Add<Light>();
    light.kind = Light::Kind::Sun;
    light.intensity = 0.6f;
    Object& eye = CreateObject("camera");
    eye.SetPosition({20, 30, 4});
    eye.SetAngles({12, 30, 0});
    camera = &eye.Add<Camera>();
    camera->farClip = 150;
    TheSurroundings().fog = true;
    TheSurroundings().fogStart = 60;
    TheSurroundings().fogEnd = 110;
  }
  ~Landscape() { Loop::Reset(); }

  void Measure(benchmark::State& state) {
    Loop::Frame(1.0 / 60);
    for (auto _ : state) {
      Loop::Frame(1.0 / 60);
      glFinish();
    }
    state.counters["frames/s"] =
        benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
    state.counters["triangles"] = triangles;
  }
};

void DrawLandscape(benchmark::State& state) { Landscape().Measure(state); }
BENCHMARK(DrawLandscape)
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(10)
    ->Repetitions(20)
    ->ReportAggregatesOnly()
    ->ComputeStatistics("best", [](const std::vector<double>& all) {
      return *std::min_element(all.begin(), all.end());
    });
}  // namespace
