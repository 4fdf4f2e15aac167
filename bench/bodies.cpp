// Raycasts, a walking capsule and falling boxes on a voxel grid. Each is measured with a cell
// collider, and with a mesh collider of the same cells for comparison.
#include <benchmark/benchmark.h>

#include "engine/bodies/body.h"
#include "engine/bodies/capsule_mover.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"

namespace {
using namespace engine;

// The mesh covers the cells 0 to 15 on each axis. IsSolid itself has no such limit and also
// answers for cells outside.
constexpr int Size = 16;

/// Hills with some holes.
bool IsSolid(int x, int y, int z) {
  // The ground below 0 is solid without holes, so MeshOfCells makes no downward faces for the
  // cells at y = 0.
  if (y < 0) return true;
  // The height lies between 5 and 11, because the product of sine and cosine stays within -1 and
  // 1. At x = 0, z = 0 it is 8. A cell is a hole where the weighted sum is divisible by 23: (0, 0,
  // 0) gives 0 and is empty, (1, 0, 0) gives 7 and is solid.
  int height = 8 + static_cast<int>(std::lround(3 * std::sin(x * 0.5f) * std::cos(z * 0.4f)));
  return y < height && (x * 7 + y * 3 + z * 5) % 23 != 0;
}

// Makes one quad for each side of a solid cell that touches an empty one. Neighbours beyond the
// grid are asked of IsSolid too, so the mesh has no wall at an edge where the hills would go on.
std::shared_ptr<Mesh> MeshOfCells() {
  auto mesh = std::make_shared<Mesh>();
  for (int x = 0; x < Size; ++x)
    for (int y = 0; y < Size; ++y)
      for (int z = 0; z < Size; ++z) {
        if (!IsSolid(x, y, z)) continue;
        vec3 low(x, y, z);
        for (int axis = 0; axis < 3; ++axis)
          for (int side : {0, 1}) {
            glm::ivec3 next(x, y, z);
            next[axis] += side ? 1 : -1;
            if (IsSolid(next.x, next.y, next.z)) continue;
            vec3 u{0}, v{0}, corner = low;
            // u and v span the face along the two other axes, ordered so that their cross product
            // points to the positive side of `axis`. For the lower side they are swapped, which
            // reverses the winding so that this face points outwards too. The top of cell (2, 0,
            // 5) has axis 1 and side 1: corner (2, 1, 5), u along z and v along x.
            u[(axis + 1) % 3] = v[(axis + 2) % 3] = 1;
            corner[axis] += static_cast<float>(side);
            if (!side) std::swap(u, v);
            mesh->AddQuad(corner, corner + u, corner + u + v, corner + v, {0, 0}, {1, 1});
          }
      }
  mesh->Changed();
  return mesh;
}

void Cells(Object& chunk) { chunk.Add<CellCollider>().solid = IsSolid; }
void Triangles(Object& chunk) { chunk.Add<MeshCollider>().mesh = MeshOfCells(); }

/// A chunk with a cell collider or a mesh collider.
struct Chunk {
  // The world is emptied here and again in the destructor, so one benchmark's objects don't slow
  // down the next. Anything else that a benchmark needs must be created after its Chunk.
  explicit Chunk(bool cells) {
    Loop::Reset();
    Clock::UseSteppedTime();
    object = &CreateObject("chunk");
    (cells ? Cells : Triangles)(*object);
    // The result is dropped. The query runs here so that the first one against the new collider
    // falls outside the timed loops.
    Physics::Overlap(Physics::Sphere{{0, 0, 0}, 1}, {Layer::Everything, Triggers::Ignored});
  }
  ~Chunk() { Loop::Reset(); }
  Object* object;
};

void SetLabel(benchmark::State& state) { state.SetLabel(state.range(0) ? "cells" : "triangles"); }

void BM_Rebuild(benchmark::State& state) {
  // The argument 1 becomes true and selects the cell collider, 0 the mesh collider; SetLabel names
  // them accordingly.
  Chunk chunk(state.range(0));
  auto& collider = *chunk.object->Get<Collider>();
  for (auto _ : state) {
    collider.Changed();
    benchmark::DoNotOptimize(collider.WorldBounds());  // forces the shape to be rebuilt
  }
  SetLabel(state);
}
BENCHMARK(BM_Rebuild)->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

void BM_200Rays(benchmark::State& state) {
  Chunk chunk(state.range(0));
  std::vector<std::pair<vec3, vec3>> rays;
  // The rays start at y = 15, above the highest hill of 11, and are spread over the grid by the
  // remainders: i = 3 starts at x = 5.3, z = 1.4. Before normalization the horizontal part has
  // length 1, so all rays descend equally steeply and differ only in their compass direction.
  for (int i = 0; i < 200; ++i)
    rays.push_back({vec3(i * 7 % 16 + 0.3f, 15, i * 11 % 16 + 0.4f),
                    Normalized({std::sin(i * 1.3f), -0.7f, std::cos(i * 1.3f)})});
  int hits = 0;
  for (auto _ : state)
    for (auto& [from, direction] : rays)
      hits += Physics::Ray(from, direction, 50, {Layer::Everything, Triggers::Ignored}).has_value();
  // The rays are the same in each pass, so this average is the number of hits in one pass. It
  // shows whether both colliders give similar answers.
  state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(state.iterations());
  SetLabel(state);
}
BENCHMARK(BM_200Rays)->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

void BM_MoverStep(benchmark::State& state) {
  Chunk chunk(state.range(0));
  Object& player = CreateObject("player");
  player.SetPosition({8, 14, 8});
  auto& mover = player.Add<CapsuleMover>();
  mover.radius = 0.4f;
  mover.height = 1.8f;
  float angle = 0;
  for (auto _ : state) {
    angle += 0.01f;
    // The walk goes in circles, and this pull of 2 % of the distance keeps it from drifting off
    // the grid. At x = 13 it is -0.1, as much as the largest walking step. The constant -0.1 in y
    // presses the capsule onto the ground.
    vec3 toMiddle = (vec3(8, 0, 8) - player.Position()) * 0.02f;
    mover.Move({std::sin(angle) * 0.1f + toMiddle.x, -0.1f, std::cos(angle) * 0.1f + toMiddle.z});
  }
  SetLabel(state);
}
BENCHMARK(BM_MoverStep)->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

void BM_200BoxesSettling(benchmark::State& state) {
  Chunk chunk(state.range(0));
  std::vector<Object*> boxes;
  for (int i = 0; i < 200; ++i) {
    Object& box = CreateObject("box");
    box.Add<BoxCollider>().size = vec3(0.6f);
    box.Add<Body>();
    boxes.push_back(&box);
  }
  // Both are set to 0 again after each fall, so the counters describe the last iteration and not a
  // sum.
  int asleep = 0, lost = 0;
  for (auto _ : state) {
    state.PauseTiming();
    for (int i = 0; i < 200; ++i) {
      // Seven columns by seven rows make a layer of 49 boxes; the last four boxes start a fifth
      // layer. Box 60 has column 4, row 1 and layer 1, which gives (8.8, 14.5, 3.7). The gaps of
      // 1.5 and 1.7 exceed the diagonal of a box, about 1.04, so no boxes overlap at the start,
      // however they are turned.
      boxes[i]->SetPosition({2 + i % 7 * 1.7f, 13 + i / 49 * 1.5f, 2 + i / 7 % 7 * 1.7f});
      boxes[i]->SetAngles({i * 10, i * 20, 0});
      // Without this a box would keep the speed from the previous fall.
      boxes[i]->Get<Body>()->SetVelocity({0, 0, 0});
    }
    state.ResumeTiming();
    Loop::Run(5, 0.02);  // 250 steps
    state.PauseTiming();
    asleep = lost = 0;
    for (Object* box : boxes) {
      asleep += box->Get<Body>()->Sleeping();
      // All cells below 0 are solid, so a centre down there means that the box has fallen through
      // the landscape or past it.
      lost += box->Position().y < 0;
      if (getenv("SHOW") && !box->Get<Body>()->Sleeping()) {
        vec3 p = box->Position(), v = box->Get<Body>()->Velocity(),
             w = box->Get<Body>()->AngularVelocity();
        printf("%.2f %.2f %.2f  v %.3f %.3f %.3f w %.3f %.3f %.3f\n", p.x, p.y, p.z, v.x, v.y, v.z,
               w.x, w.y, w.z);
      }
    }
    state.ResumeTiming();
  }
  state.counters["asleep"] = asleep;
  state.counters["lost"] = lost;
  SetLabel(state);
}
BENCHMARK(BM_200BoxesSettling)->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

/// A frame without a physics step, which interpolates the positions of 200 moving bodies; with 0,
/// the same bodies at rest.
void BM_Frame200Bodies(benchmark::State& state) {
  Loop::Reset();
  Clock::UseSteppedTime();
  // Without gravity, the bodies that get no velocity have no reason to move, which the case "at
  // rest" depends on.
  Physics::SetGravity({0, 0, 0});
  std::vector<const Object*> parts;
  for (int i = 0; i < 200; ++i) {
    Object& box = CreateObject("box");
    // The boxes stand in a row along x, and the moving ones all have the same velocity along z, so
    // their distances don't change and they don't run into each other.
    box.SetPosition({i * 3, 0, 0});
    box.Add<BoxCollider>();
    auto& body = box.Add<Body>();
    parts.push_back(&CreateObject("part", &box));
    if (state.range(0)) body.SetVelocity({0, 0, 1});
  }
  Loop::Run(3, 0.02);
  for (auto _ : state) {
    // At this length it takes 2,000 frames to fill the 0.02 seconds of one frame above, so hardly
    // any of them contains a physics step.
    Loop::Frame(1e-5);
    // The matrix of a child depends on its parent, so reading it includes the work of passing the
    // body's position on.
    for (const Object* part : parts) benchmark::DoNotOptimize(part->Matrix());
  }
  state.SetLabel(state.range(0) ? "moving" : "at rest");
  Loop::Reset();
}
BENCHMARK(BM_Frame200Bodies)->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);
}  // namespace
