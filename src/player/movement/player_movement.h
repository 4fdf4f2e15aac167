#pragma once

#include "common/core/claims.h"
#include "engine/animation/animator.h"
#include "engine/bodies/physics.h"
#include "engine/sound/sound_source.h"
#include "framework/devtools/movement_switch.h"
#include "options/global_settings.h"
#include "player/movement/capsule_motor.h"
#include "player/movement/carried.h"
#include "player/movement/player_riding.h"
#include "player/movement/simple_velocity.h"
#include "player/movement/underwater_view.h"

class Camera3rdPerson;
class PlayerController;

namespace Dunmarl {

class CutsceneVoxelEvents;

/// Turns the player's input into walking, flying, swimming and riding. In each physics step it sets
/// the limits and the input of the CapsuleMotor on the same object.
class PlayerMovement : public engine::Component, public CharacterMotor {
 public:
  /// Swimming is not a mode of its own: it is WALKING or FLYING while `Underwater` is true.
  enum class Mode { WALKING, MOUNTED, FLYING, MOUNTED_FLYING, MOUNTED_VEHICLE };

  static constexpr float HEIGHT_TO_TELEPORT_IF_FALLING = 61, MAX_DEPTH = -16,
                         WATER_OVERLAY_VISIBLE_ALFA = 0.31f, PLAYER_UNDERWATER_HEIGHT = 1.49f;

  float walkingMaxForwardSpeed = 3, walkingMaxBackwardsSpeed = 3,
        walkingMaxSidewaysSpeed = 3;       // in world units a second
  engine::vec3 cameraOffset{0, 0.25f, 0};  // from the top of the capsule to the eyes
  /// How much of a mount's height raises the eyes, 0 to 1.
  float mountCameraTranslationLerpValue = 1;
  DESCRIBE(PlayerMovement, engine::Component, walkingMaxForwardSpeed, walkingMaxBackwardsSpeed,
           walkingMaxSidewaysSpeed, cameraOffset, mountCameraTranslationLerpValue)

  // The player's input, written every frame by CameraEventsSender
  float playerInputX = 0, playerInputY = 0;  // sideways and forward, -1..1
  bool jumpPressed = false, fallPressed = false;

  /// The current way of moving. It is MOUNTED_VEHICLE for as long as the player sits in any
  /// vehicle.
  Mode mode() const;
  bool isFlying() const { return mode() == Mode::FLYING || mode() == Mode::MOUNTED_FLYING; }
  /// True while the player rides a creature or sits in a vehicle.
  bool IsMounted() const { return mode() != Mode::WALKING && mode() != Mode::FLYING; }
  bool Underwater() const { return underwater_; }
  bool IsGrounded() const { return motor_->IsGrounded(); }
  /// True while any movement input is held.
  bool PlayerIsMoving() const;

  /// While claimed, movement input is ignored. Screens, cut-scenes and mini-games claim it.
  Common::Claims movementBlock{[this](bool blocked) {
    if (blocked) StopWalkEffects();
  }};
  bool inCutscene() const { return carried_->Now().inCutscene; }

  /// Sets the HUD image that tints the screen while the camera is under water.
  void AssignUnderwaterOverlay(engine::Image* overlay) { underwaterView_.SetOverlay(overlay); }
  void SetVisibleWaterOverlay(bool visible) { underwaterView_.ShowOverlay(visible); }

  // Riding
  void Mount(Mountable& mountable);
  /// Gets off the ridden creature. It does nothing on foot or in a vehicle.
  void Unmount();
  /// Returns the ridden creature, or null.
  Mountable* currentlyMounted() const { return riding_.mount(); }

  // Cut-scenes, which carry the player (see carried.h)
  /// Lets a block's animation move the player, for the cut-scene's duration.
  void StartCutscene(engine::Object& container, const CutsceneVoxelEvents& cutscene);
  /// Puts the player's eyes at `container` until `EndCustomCutscene` is called.
  void StartCustomCutscene(engine::Object& container);
  /// Puts the player's eyes at `container` until `EndCustomCutscene` is called, but still lets the
  /// player use things, as mini-games need.
  void StartInteractiveCutscene(engine::Object& container);
  void EndCustomCutscene() { cutscene_ = {}; }

  /// True while a seat, a machine, a cut-scene or a vehicle carries the player.
  bool IsParked() const { return carried_->Carrier(); }
  bool IsSitting() const { return carried_->Now().sits; }
  /// Returns where the player stands, or would stand after getting off any mount or carrier.
  Standpoint PlaceOnFoot() const;

  /// Sets the walking speed in all directions, in units a second. The developer panel calls it.
  void SetMaxSpeed(float speed) override;
  void SetBaseJumpHeight(float height) override { motor_->baseHeight = height; }

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override { underwaterView_.Update(); }
  void OnPhysicsStep() override;
  void OnDisabled() override;

 private:
  bool RidesCreature() const { return mode_ == Mode::MOUNTED || mode_ == Mode::MOUNTED_FLYING; }
  void UpdateMode();
  void UpdateUnderwater();
  float eyesDepth() const;
  void UpdateMotor();
  void PerformMovement(float horizontal, float vertical);
  bool AtShore() const;
  void Swim();
  /// The raycast filter for everything that blocks the player.
  engine::Physics::Filter Solid() const;
  std::optional<engine::Physics::Hit> Ray(engine::vec3 from, engine::vec3 direction,
                                          float length) const;
  bool CheckForAutoJump() const;
  bool IsNextStepAhead() const;
  void ReportJump() const;
  void AnimateWalking(bool walks) const;
  void RefreshCameraPos();
  void SmoothSteps();
  void StopWalkEffects() const;
  /// Whether the player is under water and neither on a flying mount nor in a vehicle.
  bool Swims() const {
    return underwater_ && mode() != Mode::MOUNTED_FLYING && mode() != Mode::MOUNTED_VEHICLE;
  }
  void ShowAt(engine::Object& container, bool inCutscene);

  engine::Ref<engine::CapsuleMover> controller_;
  engine::Ref<CapsuleMotor> motor_;
  engine::Ref<engine::SoundSource> footstepsSource_;
  engine::Ref<engine::Object> cameraTransform_;
  engine::Ref<Camera3rdPerson> view_;

  Mode mode_ = Mode::WALKING;
  bool underwater_ = false;
  // The speeds of swimming; each is advanced once in a physics step
  SimpleVelocity hVelocityX_{2, 50, 0.02f}, hVelocityZ_{2, 50, 0.02f}, hVelocityY_{1, 10, 0.1f};
  bool wasInWater_ = false, jumps_ = false;
  float waterSurface_ = 0;  // the world height of the water surface above the body

  /// The world y at which the player's current auto-jump will land; none without an auto-jump.
  std::optional<float> landing_;
  bool steep_ = false;  // the player climbs a slope of consecutive steps
  /// The height by which the camera lags behind the player after a step up or down.
  float easedStep_ = 0;

  PlayerRiding riding_;
  UnderwaterView underwaterView_;

  engine::Ref<PlayerController> playerController_;
  engine::Ref<Carried> carried_;
  Carried::Hold cutscene_;
};

}  // namespace Dunmarl
