#pragma once

#include "engine/canvas/image.h"
#include "engine/core/template.h"
#include "framework/managers/game_callbacks.h"
#include "framework/settings/global_settings.h"

class Mountable;

namespace Dunmarl {

/// Turns what the player's hands want into motion: walking, flying, swimming and riding.
class PlayerMovement : public engine::Component, public Common::Managers::IGameCallbacksListener {
 public:
  /// Swimming is none of them: it is walking or flying while `Underwater`.
  enum class Mode { WALKING, MOUNTED, FLYING, MOUNTED_FLYING, MOUNTED_VEHICLE };

  static constexpr float HEIGHT_TO_TELEPORT_IF_FALLING = 61, MAX_DEPTH = -16,
                         WATER_OVERLAY_VISIBLE_ALFA = 0.31f, PLAYER_UNDERWATER_HEIGHT = 1.49f;

  float walkingMaxForwardSpeed = 3, walkingMaxBackwardsSpeed = 3,
        walkingMaxSidewaysSpeed = 3;       // units a second
  engine::vec3 cameraOffset{0, 0.25f, 0};  // of the eyes, from the top of the capsule
  DESCRIBE(PlayerMovement, engine::Component, walkingMaxForwardSpeed, walkingMaxBackwardsSpeed,
           walkingMaxSidewaysSpeed, cameraOffset)

  // What the hands want, written each frame
  float playerInputX = 0, playerInputY = 0;  // sideways and forward, -1..1
  bool jumpPressed = false, fallPressed = false;

  Mode mode() const { return mode_; }
  bool isFlying() const { return mode_ == Mode::FLYING || mode_ == Mode::MOUNTED_FLYING; }
  bool IsMounted() const { return mode_ != Mode::WALKING && mode_ != Mode::FLYING; }
  bool Underwater() const { return underwater_; }
  bool IsGrounded() const;
  bool PlayerIsMoving() const;

  /// Off while a screen or a game of its own has the hands.
  void EnableMovement(bool enable) { movementBlock_ = !enable; }
  bool movementBlock() const { return movementBlock_; }
  bool inCutscene() const { return inCutscene_; }

  /// The view's picture that tints everything under water.
  void AssignUnderwaterOverlay(engine::Image* overlay);

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnPhysicsStep() override;
  void OnGameplayStarted() override;
  void OnGameSavedFrequent() override;

 private:
  /// Dry ground near the middle of the world.
  static engine::vec3 FindStart();

  Mode mode_ = Mode::WALKING;
  bool underwater_ = false, movementBlock_ = false, inCutscene_ = false;
  engine::Ref<engine::Image> underwaterOverlay_;
};

}  // namespace Dunmarl
