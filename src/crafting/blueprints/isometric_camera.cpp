#include "crafting/blueprints/isometric_camera.h"

#include "common/core/easing.h"
#include "engine/core/clock.h"
#include "engine/graphics/window.h"
#include "engine/input/input.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(IsometricCamera)

using engine::vec3;

void IsometricCamera::Init(GameUI::SimpleRepeatButton& dragButton, engine::Object& pivot,
                           float objectSize) {
  constexpr float Largest = 16;
  dragButton_ = dragButton;
  pivot_ = pivot;
  modifiedHeight_ = engine::Lerp(MIN_HEIGHT, height, objectSize / Largest);
  groundDistance_ = modifiedHeight_ * std::tan(glm::radians(90 - angle));
  timer_ = 0;
  Owner().SetPosition(pivot.Position());  // glides out from there
}

void IsometricCamera::OnFrame() {
  if (!pivot_) return;
  Turn();
  const float around = glm::radians(currentYAngle_);
  destPosition_ = pivot_->Position() + vec3(groundDistance_ * std::sin(around), modifiedHeight_,
                                            -groundDistance_ * std::cos(around));
  RiseOverHills();
  for (timer_ += engine::Clock::UnscaledDelta(); timer_ >= TIME_STEP; timer_ -= TIME_STEP) Step();
}

/// High enough to see the thing over whatever lies between them.
void IsometricCamera::RiseOverHills() {
  constexpr float Highest = 45, Above = 3;
  const vec3 thing = pivot_->Position();
  const float usual = destPosition_.y;
  for (float part : {0.3f, 0.5f, 0.75f, 1.0f}) {
    vec3 between = glm::mix(thing, destPosition_, part);
    between.y = thing.y + Highest;
    if (auto ground = Dunmarl::Standing::GroundBelow(between, 2 * int(Highest)))
      destPosition_.y = std::max(destPosition_.y, thing.y + (ground->y + Above - thing.y) / part);
  }
  destPosition_.y = std::min(destPosition_.y, usual + Highest);
}

void IsometricCamera::Turn() {
  currentYAngle_ += engine::Input::Wheel().y * wheelSpeed;
  if (!dragButton_ || !dragButton_->pressed()) return;
  const engine::Touch* finger = engine::Input::FindTouch(dragButton_->fingerIds().front());
  if (finger && !finger->Over())
    currentYAngle_ -= finger->movement.x / engine::Window::Dpi() * cameraAngleSpeed;
}

void IsometricCamera::Step() {
  using namespace Common::Utils;
  const vec3 position = Owner().Position();
  const engine::quat now = Owner().Rotation();
  const engine::quat wanted =
      engine::LookRotation(engine::Normalized(pivot_->Position() - position));
  // Quick as long as it looks elsewhere, and hardly seen to move in the end
  const float most = Easing::Ease(EaseType::InQuint, 8, 0.2f, std::abs(glm::dot(now, wanted)));
  Owner().SetRotation(engine::RotateTowards(now, wanted, most));
  Owner().SetPosition(glm::mix(position, destPosition_, engine::Clamp01(0.05f * cameraSpeed)));
}
