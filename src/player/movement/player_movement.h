#pragma once

#include "common/core/claims.h"
#include "engine/animation/animator.h"
#include "engine/bodies/physics.h"
#include "engine/canvas/image.h"
#include "engine/sound/sound_source.h"
#include "framework/devtools/movement_switch.h"
#include "options/global_settings.h"
#include "player/movement/capsule_motor.h"
#include "player/movement/carried.h"
#include "player/movement/simple_velocity.h"

class Camera3rdPerson;
class Mountable;
class PlayerController;

namespace Dunmarl {

class CutsceneVoxelEvents;

/// Turns what the player's hands want into motion: walking, flying, swimming and riding. Decides in
/// each physics step what the CapsuleMotor beside it is able to do and where to.
class PlayerMovement : public engine::Component, public CharacterMotor {
 public:
  /// Swimming is none of them: it is walking or flying while `Underwater`.
  enum class Mode { WALKING, MOUNTED, FLYING, MOUNTED_FLYING, MOUNTED_VEHICLE };

  static constexpr float HEIGHT_TO_TELEPORT_IF_FALLING = 61, MAX_DEPTH = -16,
                         WATER_OVERLAY_VISIBLE_ALFA = 0.31f, PLAYER_UNDERWATER_HEIGHT = 1.49f;

  float walkingMaxForwardSpeed = 3, walkingMaxBackwardsSpeed = 3,
        walkingMaxSidewaysSpeed = 3;          // units a second
  engine::vec3 cameraOffset{0, 0.25f, 0};     // of the eyes, from the top of the capsule
  float mountCameraTranslationLerpValue = 1;  // how far they follow the height of a mount: 0..1
  DESCRIBE(PlayerMovement, engine::Component, walkingMaxForwardSpeed, walkingMaxBackwardsSpeed,
           walkingMaxSidewaysSpeed, cameraOffset, mountCameraTranslationLerpValue)

  // What the hands want, written each frame
  float playerInputX = 0, playerInputY = 0;  // sideways and forward, -1..1
  bool jumpPressed = false, fallPressed = false;

  /// The mode is MOUNTED_VEHICLE for as long as the player sits in any vehicle.
  Mode mode() const;
  bool isFlying() const { return mode() == Mode::FLYING || mode() == Mode::MOUNTED_FLYING; }
  /// True while the player rides a creature or sits in a vehicle.
  bool IsMounted() const { return mode() != Mode::WALKING && mode() != Mode::FLYING; }
  bool Underwater() const { return underwater_; }
  bool IsGrounded() const { return motor_->IsGrounded(); }
  bool PlayerIsMoving() const;

  /// The hands don't move the body, as long as a screen, a cut-scene or a game of its own wishes
  /// so: `Claim(movement.movementBlock)`.
  Common::Claims movementBlock{[this](bool blocked) {
    if (blocked) StopSteps();
  }};
  bool inCutscene() const { return carried_->Now().inCutscene; }

  /// The view's picture that tints everything under water.
  void AssignUnderwaterOverlay(engine::Image* overlay);
  void SetVisibleWaterOverlay(bool visible);

  // Riding
  void Mount(Mountable& mountable);
  void Unmount();
  Mountable* currentlyMounted() const { return currentlyMountedMountable_; }

  // The player's body, in the hands of something else (see carried.h).
  /// Moved by a block's animation, for as long as that says.
  void StartCutscene(engine::Object& container, const CutsceneVoxelEvents& cutscene);
  /// His eyes are at a place, until the end is called.
  void StartCustomCutscene(engine::Object& container);
  /// The same for a game of its own: the player can still use things.
  void StartInteractiveCutscene(engine::Object& container);
  void EndCustomCutscene() { cutscene_ = {}; }

  bool IsParked() const { return carried_->Carrier(); }
  bool IsSitting() const { return carried_->Now().sits; }
  /// Where it stands or would stand on its own feet, without whatever carries it.
  Standpoint PlaceOnFoot() const;

  // For developers
  void SetMaxSpeed(float speed) override;
  void SetBaseJumpHeight(float height) override { motor_->baseHeight = height; }

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnPhysicsStep() override;
  void OnDisabled() override;

 private:
  bool RidesCreature() const { return mode_ == Mode::MOUNTED || mode_ == Mode::MOUNTED_FLYING; }
  void UpdateMode();
  void UpdateUnderwater();
  float eyesDepth() const;
  void ShowDepth(float depth);
  void UpdateMotor();
  void PerformMovement(float horizontal, float vertical);
  bool AtShore() const;
  void Swim();
  /// What the body would run into.
  engine::Physics::Among Solid() const;
  std::optional<engine::Physics::Hit> Ray(engine::vec3 from, engine::vec3 way, float length) const;
  bool CheckForAutoJump() const;
  bool StepFollowsStep() const;
  void Jumped() const;
  void Walks(bool walks) const;
  void RefreshCameraPos();
  void SetHeight(float height);
  void EaseSteps();
  /// In effect as long as it is held.
  Common::Claim SeeThroughEyes() const;
  void StopSteps() const;
  /// What flies or drives takes its rider through the water as if it were air.
  bool Swims() const {
    return underwater_ && mode() != Mode::MOUNTED_FLYING && mode() != Mode::MOUNTED_VEHICLE;
  }
  void ShowAt(engine::Object& container, bool inCutscene);

  engine::Ref<engine::CapsuleMover> controller_;
  engine::Ref<CapsuleMotor> motor_;
  engine::Ref<engine::SoundSource> footstepsSource_;
  engine::Ref<engine::Object> cameraTransform_;
  engine::Ref<engine::Camera> eyes_;
  engine::Ref<Camera3rdPerson> view_;
  engine::Ref<engine::Image> underwaterOverlay_;

  Mode mode_ = Mode::WALKING;
  bool underwater_ = false;
  SimpleVelocity hVelocityX_{2, 50, 0.01f}, hVelocityZ_{2, 50, 0.01f}, hVelocityY_{1, 10, 0.1f};
  bool wasInWater_ = false, jumps_ = false;
  float waterSurface_ = 0;  // height of the one above the body
  float depthSeen_ = 0;     // of the camera

  std::optional<float> landing_;  // height of the step that it jumps onto
  bool steep_ = false;            // one step follows the other
  float easedStep_ = 0;           // how far the eyes are behind the feet

  engine::Ref<Mountable> currentlyMountedMountable_;
  float baseControllerHeight_ = 1.5f, currentlyMountedHeight_ = 0;
  Common::Claim ridersView_;

  engine::Ref<PlayerController> playerController_;
  engine::Ref<Carried> carried_;
  Carried::Hold cutscene_;
};

}  // namespace Dunmarl
