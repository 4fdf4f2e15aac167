// Components that move their object in a simple way. Templates add them to any object.
#pragma once

#include "engine/core/object.h"

/// Spins the object about its own vertical axis.
class Rotate : public engine::Component {
 public:
  float speed = 180;  // the rotation speed in degrees a second
  DESCRIBE(Rotate, engine::Component, speed)
  void OnFrame() override;
};

/// Moves the object back and forth through its original position.
class PositonPingPong : public engine::Component {
 public:
  engine::vec3 offsetFromOrignal{0};  // from the start position to either turning point
  float pingSpeed = 1;                // trips from one turning point to the other per second
  DESCRIBE(PositonPingPong, engine::Component, offsetFromOrignal, pingSpeed)

  /// Takes the object's current local position as the middle of the motion.
  void Init() { original_ = Owner().LocalPosition(); }
  void OnStart() override { Init(); }
  void OnFrame() override;

 private:
  engine::vec3 original_{0};
};

/// Sets the object's local scale to `scale` in every frame, undoing any other change to it.
class KeepScale : public engine::Component {
 public:
  engine::vec3 scale{1};
  DESCRIBE(KeepScale, engine::Component, scale)
  void OnStart() override { Owner().SetLocalScale(scale); }
  void OnFrame() override { Owner().SetLocalScale(scale); }
};

/// Keeps the object the last of its siblings, so that a canvas draws it in front of them.
class KeepAsLastSibling : public engine::Component {
 public:
  DESCRIBE(KeepAsLastSibling, engine::Component)
  void OnFrame() override { Owner().SetAsLastSibling(); }
};

/// Scrolls the texture of the object's model or widget.
class TextureOffset : public engine::Component {
 public:
  float scrollSpeedX = 0, scrollSpeedY = 0.5f;  // 1 is the whole texture a second
  bool realtime = false;                        // true: scrolling goes on while the game is paused
  DESCRIBE(TextureOffset, engine::Component, scrollSpeedX, scrollSpeedY, realtime)
  void OnFrame() override;
};

/// Sways the camera with the player's steps (head bob).
class Anim : public engine::Component {
 public:
  float speed = 10;
  float posAmplitude = 0.1f;
  float rotAmplitude = 0.5f;  // how far the camera rolls to each side, in degrees
  engine::vec3 defaultPos{0}, defaultRot{0};
  DESCRIBE(Anim, engine::Component, speed, posAmplitude, rotAmplitude, defaultPos, defaultRot)

  /// True while the camera shall sway; with false the sway fades out.
  bool idle = true;
  /// The first Anim that was created while there was none; null once it is destroyed.
  static Anim* instance();
  void OnCreated() override;
  void OnLateFrame() override;

 private:
  float strength_ = 0;  // the strength of the head bob, 0..1; fades it in and out
};

namespace Common::Behaviours {

/// Turns the object in steps, like the hand of a clock.
class ConstantStepRotation : public engine::Component {
 public:
  bool realtime = false;
  float stepDuration = 0.1f;   // seconds between steps
  float stepAngleOffset = 45;  // degrees turned in each step
  engine::vec3 rotationDirection{0, 0, 1};
  DESCRIBE(ConstantStepRotation, engine::Component, realtime, stepDuration, stepAngleOffset,
           rotationDirection)
  void OnFrame() override;

 private:
  float passed_ = 0;
};

/// Turns the object to face the main camera, like a billboard.
class RotateTowardsCamera : public engine::Component {
 public:
  /// True stops the object from turning about that axis when it faces the camera.
  bool fixRotationX = false, fixRotationY = false, fixRotationZ = false;
  DESCRIBE(RotateTowardsCamera, engine::Component, fixRotationX, fixRotationY, fixRotationZ)
  void OnLateFrame() override;
};

}  // namespace Common::Behaviours
