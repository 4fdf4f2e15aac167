/*
 * Keeps the orbit as two angles, which input changes at once, and eases only the camera's position
 * towards the point that they give. Update turns before it moves, so a frame's input already
 * counts in its own movement.
 */
#include "player/cameras/free_rotation_follow_camera.h"

#include "engine/core/clock.h"
#include "player/input/input_touch_pad.h"

using engine::vec2, engine::vec3, engine::quat;

FreeRotationFollowCamera::FreeRotationFollowCamera(const CameraConfig& config,
                                                   engine::Object& pivot,
                                                   engine::Object& cameraController)
    : pivot_(pivot), cameraController_(cameraController) {
  // The angles have no value until this sets them, and Move reads them.
  ChangeConfig(config, true);
  Move(1);
}

void FreeRotationFollowCamera::ChangeConfig(const CameraConfig& config, bool resetAngle) {
  config_ = config;
  if (!resetAngle) return;
  currentXAngle_ = config.xAngle;
  currentYAngle_ = config.startYAngle;
}

void FreeRotationFollowCamera::Update() {
  constexpr float unitsAnInch = 30;  // InputTouchPad::Value() for 300 pixels, about an inch
  Turn(InputTouchPad::Value() / unitsAnInch * config_.cameraManualAngleSpeed);
  Move(1 - std::exp(-config_.cameraManualSmoothSpeed * engine::Clock::Delta()));
}

void FreeRotationFollowCamera::Turn(vec2 degrees) {
  // Wraps the yaw into -180 to 180: 170 and a turn of 20 give -170.
  currentYAngle_ = std::remainder(currentYAngle_ + degrees.x, 360.0f);
  currentXAngle_ =
      std::clamp(currentXAngle_ - degrees.y, config_.cameraXAngleMin, config_.cameraXAngleMax);
}

void FreeRotationFollowCamera::Move(float fraction) {
  if (!pivot_ || !cameraController_) return;
  quat turn = glm::angleAxis(glm::radians(currentYAngle_), engine::Up) *
              glm::angleAxis(glm::radians(currentXAngle_), pivot_->Right());
  // The pivot's own forward carries the orbit along when the pivot turns.
  vec3 position = pivot_->Position() - turn * pivot_->Forward() * config_.distance;
  cameraController_->SetPosition(glm::mix(cameraController_->Position(), position, fraction));
  cameraController_->LookAt(pivot_->Position() + config_.lookAtOffset);
  vec3 look = cameraController_->Angles();
  // A pitch of 350 has to become -10 first; otherwise it would be clamped to the upper limit
  // instead of the lower one.
  look.x =
      std::clamp(std::remainder(look.x, 360.0f), config_.cameraXAngleMin, config_.cameraXAngleMax);
  cameraController_->SetAngles(look);
}
