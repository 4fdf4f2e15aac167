#include "player/flying_builder.h"

#include "engine/core/clock.h"
#include "engine/input/input.h"
#include "framework/settings/global_settings.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(FlyingBuilder)

namespace Input = engine::Input;
using engine::Key, engine::vec3;

namespace {
constexpr float DegreesAPixel = 0.12f;
constexpr double SecondsBetweenEdits = 0.22;

float Between(Key low, Key high) { return float(Input::Held(high)) - float(Input::Held(low)); }
}  // namespace

void FlyingBuilder::OnStart() {
  vec3 angles = Owner().Angles();
  yaw_ = angles.y;
  pitch_ = angles.x > 180 ? angles.x - 360 : angles.x;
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
  pitch_ = std::clamp(pitch_ - turn.y, -89.0f, 89.0f);
  Owner().SetAngles({pitch_, yaw_, 0});
}

void FlyingBuilder::Move() {
  vec3 way = engine::FromEuler({0, yaw_, 0}) * vec3(Input::Horizontal(), 0, Input::Vertical());
  way.y = Between(Key::LeftControl, Key::Space);
  float pace = speed * (Input::Held(Key::LeftShift) ? 3.0f : 1.0f) * engine::Clock::Delta();
  Owner().SetPosition(Owner().Position() + engine::Normalized(way) * pace);
}

void FlyingBuilder::Build() {
  using namespace Dunmarl;
  bool dig = Input::Held(engine::MouseButton::Left), add = Input::Held(engine::MouseButton::Right);
  if (!dig && !add) nextEdit_ = 0;
  if ((!dig && !add) || engine::Clock::Time() < nextEdit_) return;
  nextEdit_ = engine::Clock::Time() + SecondsBetweenEdits;
  VoxelInfo aimed = Engine::VoxelRaycast(Owner().Position(), Owner().Forward(), reach, false);
  if (!aimed) return;
  if (auto* block = VoxelEventsInstancesCache::GetInstanceForVoxelId(aimed.GetVoxel()))
    block->OnMouseDown(dig ? DigButton : AddButton, aimed);
}
