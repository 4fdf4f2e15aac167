// Shapes that bodies, rays and the player bump into.
//
//   <object name="Chest"> <BoxCollider size="1 0.8 1"/> </object>
//
// A collider belongs to the nearest Body on its object or an ancestor, and moves with it. Without a
// Body it is static: nothing pushes it, but it follows when its object is moved.
#pragma once

#include <functional>
#include <memory>
#include <span>

#include "engine/core/object.h"
#include "engine/graphics/mesh.h"

class btCollisionShape;

namespace engine {

class Body;
struct ColliderInWorld;

class Collider : public Component {
 public:
  /// A trigger blocks nothing. It reports overlaps to both objects (OnTriggerBegin, Stay, End).
  bool trigger = false;
  /// The friction, from 0 (ice) to 1 (hardly slides). Colliders in contact use the geometric mean.
  float friction = 0.6f;
  /// The share of the speed that is kept after an impact, 0..1. Two colliders in contact use the
  /// greater value.
  float bounce = 0;
  DESCRIBE(Collider, Component, trigger, friction, bounce)

  Collider();
  ~Collider() override;

  /// Has the collision shape rebuilt. Call it after changing the fields of an enabled collider.
  void Changed();
  /// The body that the collider belongs to; null for a static collider.
  Body* GetBody() const;

  /// The bounding box in world space; its size is zero while the collider is disabled.
  Bounds WorldBounds() const;
  bool Contains(vec3 point) const;
  /// True if the two colliders overlap; touching does not count. Always false if both are meshes or
  /// cell grids.
  bool Intersects(const Collider& other) const;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnMoved() override;

 protected:
  /// Builds the Bullet shape for this scale. Returns null if there is nothing to collide with.
  virtual std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const = 0;
  /// The shape's centre in local space.
  virtual vec3 Center() const { return vec3(0); }

 private:
  friend struct World;
  std::unique_ptr<ColliderInWorld> inWorld_;
};

class BoxCollider : public Collider {
 public:
  vec3 center{0}, size{1};
  DESCRIBE(BoxCollider, Collider, center, size)

 private:
  std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const override;
  vec3 Center() const override { return center; }
};

class SphereCollider : public Collider {
 public:
  vec3 center{0};
  float radius = 0.5f;
  DESCRIBE(SphereCollider, Collider, center, radius)

 private:
  std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const override;
  vec3 Center() const override { return center; }
};

/// A capsule along the object's y axis. The height includes the round ends.
class CapsuleCollider : public Collider {
 public:
  vec3 center{0};
  float radius = 0.5f, height = 2;
  DESCRIBE(CapsuleCollider, Collider, center, radius, height)

 private:
  std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const override;
  vec3 Center() const override { return center; }
};

/// Collides with the front faces of a mesh. Use it for static or kinematic objects, because two
/// mesh colliders never collide with each other. Call Changed() after changing the mesh.
class MeshCollider : public Collider {
 public:
  std::shared_ptr<Mesh> mesh;
  DESCRIBE(MeshCollider, Collider, mesh)

 private:
  std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const override;
};

/// A collider for a voxel grid. It reads the cells through a callback, so no mesh has to be built.
///
///   auto& cells = chunk.Add<CellCollider>();
///   cells.solid = [&](int x, int y, int z) { return chunk.IsSolid(x, y, z); };
///
/// Call Changed() after cells have changed, to wake the bodies that rest on them.
class CellCollider : public Collider {
 public:
  /// Returns the solid height of a cell, from 0 (empty) to 1 (full); a bool works too. It is also
  /// called for the cells just outside the grid, at -1 and `count`, which keeps bodies from
  /// catching on the seams between grids.
  std::function<float(int x, int y, int z)> solid;
  /// The number of cells along each axis, at most 62.
  int count = 16;
  /// The low corner of cell 0, 0, 0 in the object's space. A cell is one unit long.
  vec3 corner{0};
  DESCRIBE(CellCollider, Collider, count, corner)

 private:
  std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const override;
};

struct ContactPoint {
  vec3 position;
  /// The contact normal, which points towards `Contact::own`.
  vec3 normal;
};

/// A contact between two colliders, from the point of view of `own`.
struct Contact {
  Collider& own;
  Collider& other;
  /// The contact points; empty when the contact has ended.
  std::span<const ContactPoint> points;
  /// The velocity of `other` relative to `own`, just before this physics step.
  vec3 velocity{0};
  /// The impulse that the collider `own` received in this physics step.
  vec3 impulse{0};
};

}  // namespace engine
