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
  constexpr float LargestObject = 16;  // cells; an object of this size is seen from the full height
  dragButton_ = dragButton;
  pivot_ = pivot;
  modifiedHeight_ = engine::Lerp(MIN_HEIGHT, height, objectSize / LargestObject);
  groundDistance_ = modifiedHeight_ * std::tan(glm::radians(90 - angle));
  timer_ = 0;
  Owner().SetPosition(pivot.Position());  // the camera starts at the object and glides to its orbit
}

void IsometricCamera::OnFrame() {
  if (!pivot_) return;
  Turn();
  const float orbit = glm::radians(currentYAngle_);
  destPosition_ = pivot_->Position() + vec3(groundDistance_ * std::sin(orbit), modifiedHeight_,
                                            -groundDistance_ * std::cos(orbit));
  RiseOverHills();
  for (timer_ += engine::Clock::UnscaledDelta(); timer_ >= TIME_STEP; timer_ -= TIME_STEP) Step();
}

/// Raises the camera's target position until no hill hides the object.
void IsometricCamera::RiseOverHills() {
  // The camera rises by at most MaxRise units. Its view passes Clearance units above the hills.
  constexpr float MaxRise = 45, Clearance = 3;
  const vec3 object = pivot_->Position();
  const float originalHeight = destPosition_.y;
  for (int tenths = 3; tenths <= 10; ++tenths) {
    const float fraction = float(tenths) / 10;  // of the way from the object to the camera
    vec3 between = glm::mix(object, destPosition_, fraction);
    between.y = object.y + MaxRise;
    if (auto ground = Dunmarl::Standing::GroundBelow(between, 2 * int(MaxRise)))
      destPosition_.y =
          std::max(destPosition_.y, object.y + (ground->y + Clearance - object.y) / fraction);
  }
  destPosition_.y = std::min(destPosition_.y, originalHeight + MaxRise);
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
  const engine::quat rotation = Owner().Rotation();
  const engine::quat target =
      engine::LookRotation(engine::Normalized(pivot_->Position() - position));
  // The camera turns quickly at first, and slows down when it has nearly turned to the object.
  const float maxDegrees =
      Easing::Ease(EaseType::InQuint, 8, 0.2f, std::abs(glm::dot(rotation, target)));
  Owner().SetRotation(engine::RotateTowards(rotation, target, maxDegrees));
  Owner().SetPosition(glm::mix(position, destPosition_, engine::Clamp01(0.05f * cameraSpeed)));
}
