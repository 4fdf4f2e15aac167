// Small motions that any object can have, written into its template.
#pragma once

#include "engine/core/object.h"

/// Turns about the object's own vertical axis.
class Rotate : public engine::Component {
 public:
  float speed = 180;  // degrees a second
  DESCRIBE(Rotate, engine::Component, speed)
  void OnFrame() override;
};

/// Moves to and fro through its place.
class PositonPingPong : public engine::Component {
 public:
  engine::vec3 offsetFromOriginal{0};  // where it turns back, on either side
  float pingSpeed = 1;                 // ways from one side to the other in a second
  DESCRIBE(PositonPingPong, engine::Component, offsetFromOriginal, pingSpeed)

  /// Takes the present place as the middle.
  void Init() { original_ = Owner().LocalPosition(); }
  void OnStart() override { Init(); }
  void OnFrame() override;

 private:
  engine::vec3 original_{0};
};

/// Keeps its size while its parents change theirs.
class KeepScale : public engine::Component {
 public:
  engine::vec3 scale{1};
  DESCRIBE(KeepScale, engine::Component, scale)
  void OnStart() override { Owner().SetLocalScale(scale); }
  void OnFrame() override { Owner().SetLocalScale(scale); }
};

/// Stays in front of the others on a canvas.
class KeepAsLastSibling : public engine::Component {
 public:
  DESCRIBE(KeepAsLastSibling, engine::Component)
  void OnFrame() override { Owner().SetAsLastSibling(); }
};

/// Moves the picture over a model, or over a widget.
class TextureOffset : public engine::Component {
 public:
  engine::vec2 textureOffsetPerSecond{0, 0.5f};  // 1 is the whole picture
  bool realtime = false;                         // goes on while the game's time stands still
  DESCRIBE(TextureOffset, engine::Component, textureOffsetPerSecond, realtime)
  void OnFrame() override;
};

/// The sway of a walking view.
class Anim : public engine::Component {
 public:
  float speed = 10;
  float posAmplitude = 0.1f;
  float rotAmplitude = 0.5f;  // degrees
  engine::vec3 defaultPos{0}, defaultRot{0};
  DESCRIBE(Anim, engine::Component, speed, posAmplitude, rotAmplitude, defaultPos, defaultRot)

  /// Whether it sways.
  bool idle = true;
  /// The first there is, or none.
  static Anim* instance();
  void OnCreated() override;
  void OnLateFrame() override;

 private:
  float strength_ = 0;  // comes and goes softly
};

namespace Common::Behaviours {

/// Turns in steps, like the hand of a clock.
class ConstantStepRotation : public engine::Component {
 public:
  bool realtime = false;
  float stepDuration = 0.1f;   // seconds
  float stepAngleOffset = 45;  // degrees
  engine::vec3 rotationDirection{0, 0, 1};
  DESCRIBE(ConstantStepRotation, engine::Component, realtime, stepDuration, stepAngleOffset,
           rotationDirection)
  void OnFrame() override;

 private:
  float passed_ = 0;
};

/// Shows its front to the main camera.
class RotateTowardsCamera : public engine::Component {
 public:
  bool fixRotationX = false, fixRotationY = false, fixRotationZ = false;  // angles that stay
  DESCRIBE(RotateTowardsCamera, engine::Component, fixRotationX, fixRotationY, fixRotationZ)
  void OnLateFrame() override;
};

}  // namespace Common::Behaviours
