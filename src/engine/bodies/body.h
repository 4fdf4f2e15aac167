// Rigid bodies: things that fall, roll and are pushed.
//
//   Object& crate = CreateObject("crate");
//   crate.Add<BoxCollider>();
//   crate.Add<Body>().AddForce({0, 5, 0}, ForceMode::Impulse);
//
// The object follows its body. Setting the object's position teleports the body, which keeps its
// velocity.
//
// Bodies move in physics steps, 50 a second, and frames are drawn more often. So in OnFrame and
// later an object has an interpolated position, at most one step behind. Its children, such as a
// driver and the camera, move just as smoothly.
//   - OnPhysicsStep sees the simulated positions, and so do raycasts and contacts. Steer, push and
//     aim there, above all when you add an offset to a position: MovePosition(Position() + offset).
//   - Move things with forces, MovePosition or CapsuleMover::Move. SetPosition teleports, without
//     interpolation. Setting the rotation directly is fine both in steps and in frames.
#pragma once

#include <memory>
#include <optional>

#include "engine/core/object.h"

namespace engine {

enum class ForceMode {
  Force,           // a force that acts for one physics step: apply it again in each step
  Acceleration,    // a change of velocity per second, for one physics step; ignores the mass
  Impulse,         // an instant push: the velocity changes by the vector divided by the mass
  VelocityChange,  // an instant change of velocity; ignores the mass
};
DESCRIBE_ENUM(ForceMode, Force, Acceleration, Impulse, VelocityChange)

/// A set of axes, written as "x z" in content files.
struct Axes {
  bool x = false, y = false, z = false;
  bool operator==(const Axes&) const = default;
};
inline constexpr Axes AllAxes{true, true, true};

struct BodyInWorld;

class Body : public Component {
 public:
  /// The mass in kilograms; it must be above 0.
  float mass = 1;
  /// The linear damping: each physics step multiplies the velocity by 1 - drag * dt.
  float drag = 0;
  float angularDrag = 0.05f;
  bool useGravity = true;
  /// A kinematic body is moved only by game code. It pushes other bodies and is never pushed.
  bool kinematic = false;
  /// The world axes along which the body can't move, and about which it can't rotate.
  Axes frozenPosition, frozenRotation;
  /// The centre of mass in local space. If it is not set, the middle of the colliders is used.
  std::optional<vec3> centerOfMass;
  DESCRIBE(Body, Component, mass, drag, angularDrag, useGravity, kinematic, frozenPosition,
           frozenRotation, centerOfMass)

  Body();
  ~Body() override;

  /// The velocity in world space, in units a second.
  vec3 Velocity() const;
  void SetVelocity(vec3 velocity);
  /// The angular velocity about the world's axes, in radians a second.
  vec3 AngularVelocity() const;
  void SetAngularVelocity(vec3 velocity);

  void AddForce(vec3 force, ForceMode mode = ForceMode::Force);
  /// Applies the force at a point in world space, which also rotates the body.
  void AddForceAt(vec3 force, vec3 point, ForceMode mode = ForceMode::Force);
  /// Applies a torque about the world's axes.
  void AddTorque(vec3 torque, ForceMode mode = ForceMode::Force);
  /// Applies a torque about the body's local axes.
  void AddOwnTorque(vec3 torque, ForceMode mode = ForceMode::Force);

  /// Moves the body to `position` in the next physics step, with interpolation. A kinematic body
  /// pushes and carries others on its way. Use it for trains, lifts and anything else that follows
  /// its own path.
  void MovePosition(vec3 position);
  void MoveRotation(quat rotation);

  /// True while the body isn't simulated: it is disabled, or at rest until something touches or
  /// moves it.
  bool Sleeping() const;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnMoved() override;

 private:
  friend struct World;
  BodyInWorld* Ready() const;
  std::unique_ptr<BodyInWorld> inWorld_;
};

template <>
struct Value<Axes> {
  static bool Read(std::string_view text, Axes& out, ReadContext&) {
    auto has = [&](char axis) { return text.find(axis) != text.npos; };
    out = {has('x'), has('y'), has('z')};
    return text.find_first_not_of("xyz ") == text.npos;
  }
  static std::string Print(const Axes& axes) {
    return std::string(axes.x ? "x" : "") + (axes.y ? "y" : "") + (axes.z ? "z" : "");
  }
};

}  // namespace engine
