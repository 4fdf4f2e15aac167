// A frame that draws a landscape of 112 x 112 columns at 1280 x 720. Compare the values of "best",
// the fastest of many runs.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/core/loop.h"
#include "engine/core/object.h"
#include "engine/graphics/air.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"

namespace {
using namespace engine;

// Seven chunks of 16 columns make the 112 on each side.
constexpr int ChunkWidth = 16, Chunks = 7;

/// True for the solid cells of a hilly landscape, which can be full of holes.
bool Solid(int x, int y, int z, bool holes) {
  // The two waves add at most 10 to 14 or take 10 away, so the hills stay between 4 and 24 and
  // below the limit of 30 in ChunkMesh.
  float hills = 14 + 5 * std::sin(x * 0.13f) + 5 * std::cos(z * 0.11f + x * 0.05f);
  // The sum of the sines lies between -3 and 3, and cells above 0.9 are hollow. (1, 1, 1) gives
  // about 2.39 and is a hole, (0, 1, 0) gives 0.89 and is solid. Cells at y <= 0 stay solid, so
  // the caves have a closed floor.
  bool hole = holes && std::sin(x * 0.9f) + std::sin(y * 1.1f) + std::sin(z * 0.8f) > 0.9f;
  return y < hills && (!hole || y <= 0);
}

// The corners are in world coordinates, which is why DrawLandscape leaves the chunk objects
// unmoved. Solid also answers for cells of the neighbouring chunks, so no faces arise at the
// seams.
std::shared_ptr<Mesh> ChunkMesh(int left, int back, bool holes) {
  auto mesh = std::make_shared<Mesh>();
  for (int x = left; x < left + ChunkWidth; ++x)
    for (int z = back; z < back + ChunkWidth; ++z)
      for (int y = 0; y < 30; ++y) {
        if (!Solid(x, y, z, holes)) continue;
        // Selects one of the 4 x 4 tiles of the texture, each a quarter wide. The cell (3, 6, 1)
        // gets column 24 % 4 = 0 and row 6 % 4 = 2, so its uv is (0, 0.5).
        vec2 uv = vec2((x * 7 + z * 3) % 4, y % 4) * 0.25f;
        for (int axis = 0; axis < 3; ++axis)
          for (int side = 0; side < 2; ++side) {
            glm::ivec3 next(x, y, z);
            next[axis] += side * 2 - 1;
            if (Solid(next.x, next.y, next.z, holes)) continue;
            vec3 corner(x, y, z), u(0), v(0);
            corner[axis] += static_cast<float>(side);
            u[(axis + 1) % 3] = 1;
            v[(axis + 2) % 3] = 1;
            // For the lower side the swap reverses the winding, so that this face points away from
            // the cell like the upper one.
            if (!side) std::swap(u, v);
            mesh->AddQuad(corner, corner + u, corner + u + v, corner + v, uv, uv + 0.25f);
          }
      }
  mesh->Changed();
  return mesh;
}

std::shared_ptr<Material> Tiles() {
  auto tiles = std::make_shared<Material>();
  tiles->texture = std::make_shared<Texture>(128, 128);
  for (int y = 0; y < 128; ++y)
    for (int x = 0; x < 128; ++x) {
      // Each tile of 32 x 32 pixels has its own base shade, 0 to 105 in steps of 7, plus a pattern
      // of 0 to 23. The sum is at most 128, so 90 + shade and 210 - shade both fit into a byte.
      int shade = x / 32 * 7 + y / 32 * 28 + (x * 31 + y * 17 + x * y) % 24;
      tiles->texture->Set(x, y, {std::uint8_t(90 + shade), std::uint8_t(210 - shade), 90, 255});
    }
  return tiles;
}

void DrawLandscape(benchmark::State& state, bool holes, int lamps, int quality) {
  Loop::Reset();
  Resources::MountContent();
  // The window stays open after the benchmark, so later repetitions use it again.
  if (!Window::IsOpen()) Window::Open("bench", 1280, 720, true);
  SetQuality(quality);
  CreateObject("air").Add<Air>().fog = true;

  std::size_t corners = 0;
  auto tiles = Tiles();
  for (int x = 0; x < Chunks; ++x)
    for (int z = 0; z < Chunks; ++z) {
      auto& model = CreateObject("chunk").Add<Model>();
      model.mesh = ChunkMesh(x * ChunkWidth, z * ChunkWidth, holes);
      model.materials = {tiles};
      // Adds up the triangle corners of the whole landscape, three per triangle, whether the
      // camera sees them or not.
      corners += model.mesh->triangles[0].size();
    }
  Object& sun = CreateObject("sun");
  sun.SetAngles({50, 30, 0});
  sun.Add<Light>().kind = Light::Kind::Sun;
  for (int i = 0; i < lamps; ++i) {
    Object& lamp = CreateObject("lamp");
    // Rows of seven lamps, 8 apart. The last of 40 lamps, i = 39, has column 4 and row 5 and hangs
    // at (52, 20, 48).
    lamp.SetPosition({20 + i % 7 * 8, 20, 8 + i / 7 * 8});
    lamp.Add<Light>();
  }
  Object& eye = CreateObject("eye");
  // Two units above the highest possible hill, so the camera is never inside the ground.
  eye.SetPosition({40, 26, 40});
  eye.SetAngles({12, 30, 0});
  eye.Add<Camera>().farClip = 45;

  // Work that only the first frame has to do is finished here, and the GPU has nothing left to do
  // when the clock starts.
  Loop::Frame(0.01);
  glFinish();
  for (auto _ : state) {
    constexpr int frames = 20;
    auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < frames; ++i) Loop::Frame(0.01);
    // The clock is read only after the GPU has finished as well. One such wait for 20 frames
    // disturbs the result less than one for each.
    glFinish();
    std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
    state.SetIterationTime(passed.count() / frames);
  }
  state.counters["triangles"] = static_cast<double>(corners / 3);
  Loop::Reset();
}

// Manual time makes the library use the values from SetIterationTime. Each of the 15 repetitions
// has one iteration, an average of 20 frames, and "best" is the smallest of these averages. Other
// work on the machine can hardly make a frame faster, so the minimum varies less than the mean.
void MeasureOften(benchmark::internal::Benchmark* benchmark) {
  benchmark->UseManualTime()
      ->Unit(benchmark::kMillisecond)
      ->Iterations(1)
      ->Repetitions(15)
      ->ReportAggregatesOnly()
      ->ComputeStatistics("best", [](const std::vector<double>& all) {
        return *std::min_element(all.begin(), all.end());
      });
}
// The values are holes, lamps and quality. Each of the other three differs from Hills in just one
// of them, so the difference in time is the price of that feature.
BENCHMARK_CAPTURE(DrawLandscape, Hills, false, 0, 1)->Apply(MeasureOften);
BENCHMARK_CAPTURE(DrawLandscape, HillsWithLamps, false, 40, 1)->Apply(MeasureOften);
BENCHMARK_CAPTURE(DrawLandscape, HillsWithOcclusion, false, 0, 2)->Apply(MeasureOften);
BENCHMARK_CAPTURE(DrawLandscape, Caves, true, 0, 1)->Apply(MeasureOften);
}  // namespace
