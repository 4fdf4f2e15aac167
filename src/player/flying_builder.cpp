/*
 * Lets the player fly and edit blocks. OnStart looks for a starting point above the ground; after
 * that each frame turns the view first, so that the movement and the edit both use the new
 * direction.
 */
#include "player/flying_builder.h"

#include "engine/core/clock.h"
#include "engine/input/input.h"
#include "framework/settings/global_settings.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"
#include "voxel/terrain/common_terrain_generator.h"

REGISTER_COMPONENT(FlyingBuilder)

namespace Input = engine::Input;
using engine::Key, engine::vec3;

namespace {
constexpr float DegreesAPixel = 0.12f;
constexpr double SecondsBetweenEdits = 0.22;

float Between(Key low, Key high) { return float(Input::Held(high)) - float(Input::Held(low)); }
}  // namespace

void FlyingBuilder::OnStart() {
  Owner().SetPosition(FindStart());
  yaw_ = Dunmarl::Engine::EngineInstance->startPlayerYRotation;
  eye->SetAngles({pitch_, yaw_, 0});
}

vec3 FlyingBuilder::FindStart() {
  using namespace Dunmarl;
  auto* land = dynamic_cast<CommonTerrainGenerator*>(Engine::TerrainGenerator.Get());
  if (!land) return {0, 50, 0};
  int seed = Engine::WorldSeed();
  // Searches outwards in steps of 8, along two opposite edges of a growing square: distance 8
  // tries x of -8, 0 and 8 at z of -8 and 8. The first surface from 15 to 23 wins, and the start
  // is 3 above it.
  for (int distance = 0; distance < 400; distance += 8)
    for (int x = -distance; x <= distance; x += 8)
      for (int z : {-distance, distance}) {
        int height = land->GroundAt(seed, x, z).surface;
        if (height > 14 && height < 24) return {x, height + 3, z};
      }
  // Above the highest possible terrain, so the start can't be inside the ground.
  return {0, CommonTerrainGenerator::MAX_TERRAIN_HEIGHT + 3, 0};
}

void FlyingBuilder::OnFrame() {
  if (!Input::MouseCaught()) return;
  Look();
  Move();
  Build();
}

void FlyingBuilder::Look() {
  engine::vec2 turn = Input::MouseMovement() * (DegreesAPixel * GlobalSettings::sensitivity());
  yaw_ += turn.x;
  // Stops short of straight up and down, where the view would tip over.
  pitch_ = std::clamp(pitch_ - turn.y, -89.0f, 89.0f);
  eye->SetAngles({pitch_, yaw_, 0});
}

void FlyingBuilder::Move() {
  vec3 way = engine::FromEuler({0, yaw_, 0}) * vec3(Input::Horizontal(), 0, Input::Vertical());
  // Set after the rotation, so the keys move straight up and down wherever the player looks.
  way.y = Between(Key::LeftControl, Key::Space);
  float pace = speed * (Input::Held(Key::LeftShift) ? 3.0f : 1.0f) * engine::Clock::Delta();
  Owner().Get<engine::CapsuleMover>()->Move(engine::Normalized(way) * pace);
}

void FlyingBuilder::Build() {
  using namespace Dunmarl;
  bool dig = Input::Held(engine::MouseButton::Left), add = Input::Held(engine::MouseButton::Right);
  // Letting go ends the wait, so quick separate clicks all count, while a held button repeats
  // every 0.22 seconds.
  if (!dig && !add) nextEdit_ = 0;
  if ((!dig && !add) || engine::Clock::Time() < nextEdit_) return;
  nextEdit_ = engine::Clock::Time() + SecondsBetweenEdits;
  VoxelInfo aimed = Engine::VoxelRaycast(eye->Position(), eye->Forward(), reach, false);
  if (!aimed) return;
  // With both buttons held, digging wins.
  if (auto* block = VoxelEventsInstancesCache::GetInstanceForVoxelId(aimed.GetVoxel()))
    block->OnMouseDown(dig ? DigButton : AddButton, aimed);
}
