// Rigid bodies: things that fall, roll and are pushed.
//
//   Object& crate = CreateObject("crate");
//   crate.Add<BoxCollider>();
//   crate.Add<Body>().AddForce({0, 5, 0}, ForceMode::Impulse);
//
// The object follows its body. Placing the object by hand places the body, which keeps its speed.
//
// Bodies move in physics steps, 50 a second, and pictures are shown more often: so in OnFrame and
// later an object is seen on its way between its last two steps, at most one step behind. What
// hangs on it, such as a driver and his camera, goes as smoothly.
//   - OnPhysicsStep sees true places, and rays and touches always tell of them. So steer, push and
//     aim there, above all when you add something to a place: MovePosition(Position() + way).
//   - Move things with forces, MovePosition or CapsuleMover::Move. SetPosition is a jump, which is
//     not smoothed. Turning by hand is fine in steps as in frames.
#pragma once

#include <memory>
#include <optional>

#include "engine/core/object.h"

namespace engine {

enum class ForceMode {
  Force,           // for the length of the coming physics step
  Acceleration,    // the same, whatever the mass
  Impulse,         // at once
  VelocityChange,  // at once, whatever the mass
};
DESCRIBE_ENUM(ForceMode, Force, Acceleration, Impulse, VelocityChange)

/// Some of the three axes; written "x z".
struct Axes {
  bool x = false, y = false, z = false;
  bool operator==(const Axes&) const = default;
};
inline constexpr Axes AllAxes{true, true, true};

struct BodyInWorld;

class Body : public Component {
 public:
  /// In kilograms, above 0.
  float mass = 1;
  /// How much speed is lost: each step v *= 1 - drag * dt.
  float drag = 0;
  float angularDrag = 0.05f;
  bool useGravity = true;
  /// Moved by the game alone; pushes others and is not pushed.
  bool kinematic = false;
  /// World axes along which it can't move, and about which it can't turn.
  Axes frozenPosition, frozenRotation;
  /// In the object's space; by itself the middle of the colliders.
  std::optional<vec3> centerOfMass;
  DESCRIBE(Body, Component, mass, drag, angularDrag, useGravity, kinematic, frozenPosition,
           frozenRotation, centerOfMass)

  Body();
  ~Body() override;

  /// Units a second.
  vec3 Velocity() const;
  void SetVelocity(vec3 velocity);
  /// About the world's axes, radians a second, as torques are measured.
  vec3 AngularVelocity() const;
  void SetAngularVelocity(vec3 velocity);

  void AddForce(vec3 force, ForceMode mode = ForceMode::Force);
  /// At a point of the world, which also turns the body.
  void AddForceAt(vec3 force, vec3 point, ForceMode mode = ForceMode::Force);
  /// Turns it about the world's axes.
  void AddTorque(vec3 torque, ForceMode mode = ForceMode::Force);
  /// Turns it about its own axes.
  void AddOwnTorque(vec3 torque, ForceMode mode = ForceMode::Force);

  /// Goes there in the coming physics step, and is seen to go; a kinematic body takes along and
  /// pushes others. For trains, lifts and whatever else follows a way of its own.
  void MovePosition(vec3 position);
  void MoveRotation(quat rotation);

  /// A body at rest sleeps until something touches or moves it.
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
