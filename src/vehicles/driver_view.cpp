#include "vehicles/driver_view.h"

#include "engine/core/clock.h"
#include "player/input/input_touch_pad.h"
#include "player/input/mouse_look_controller.h"
#include "player/player.h"

using engine::vec3;

void DriverView::Update(const engine::Body& vehicle, float lookDown) {
  constexpr float Slowest = 1, Rate = 4, AheadInBends = 0.3f;  // units and parts a second; seconds
  const Player* player = Player::get();
  auto* look = player ? player->Owner().GetInChildren<GameUI::MouseLookController>() : nullptr;
  if (!look) return;
  const bool turned = InputTouchPad::Value() != engine::vec2(0);
  rested_ = turned ? 0 : rested_ + engine::Clock::Delta();
  if (rested_ < LookAround || glm::length(vehicle.Velocity()) < Slowest) return;
  auto slopeOf = [](vec3 way) {
    return glm::degrees(std::asin(std::clamp(engine::Normalized(way).y, -1.0f, 1.0f)));
  };
  const vec3 ahead = player->Eyes().Forward(), level = vehicle.Owner().Forward();
  const float bend = glm::degrees(vehicle.AngularVelocity().y) * AheadInBends;
  const float yaw =
      glm::degrees(std::atan2(level.x, level.z) - std::atan2(ahead.x, ahead.z)) + bend;
  const float up = slopeOf(level) / 2 - lookDown - slopeOf(ahead);
  const float part = 1 - std::exp(-Rate * engine::Clock::Delta());
  look->Turn(engine::vec2(std::remainder(yaw, 360.0f), up) * part);
}
