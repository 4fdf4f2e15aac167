// Shapes that bodies, rays and the player bump into.
//
//   <object name="Chest"> <BoxCollider size="1 0.8 1"/> </object>
//
// A collider belongs to the nearest Body on its object or above it, and moves with it. Without one
// it stands still for all others, and whoever moves its object moves it.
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
  /// Holds nothing back; tells both sides who is inside (OnTriggerBegin, Stay, End).
  bool trigger = false;
  /// 0 slides for ever, 1 hardly at all. Of two that meet, the average counts.
  float friction = 0.6f;
  /// Share of the speed that is left after a hit, 0..1. Of two that meet, the greater counts.
  float bounce = 0;
  DESCRIBE(Collider, Component, trigger, friction, bounce)

  Collider();
  ~Collider() override;

  /// Call after changing fields while the collider is in use.
  void Changed();
  /// The body it is part of, or none.
  Body* GetBody() const;

  /// In the world; of size zero while switched off.
  Bounds WorldBounds() const;
  bool Contains(vec3 point) const;
  /// The two shapes overlap; mere touching does not count. Two meshes or grids of cells never do.
  bool Intersects(const Collider& other) const;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnMoved() override;

 protected:
  /// The shape at this scale, or none if there is nothing to bump into.
  virtual std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const = 0;
  /// Where the shape's middle is, in the object's space.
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

/// Stands along the object's y axis. The height includes the round ends.
class CapsuleCollider : public Collider {
 public:
  vec3 center{0};
  float radius = 0.5f, height = 2;
  DESCRIBE(CapsuleCollider, Collider, center, radius, height)

 private:
  std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const override;
  vec3 Center() const override { return center; }
};

/// The triangles of a mesh, solid from the side they are seen from. For things that stand still or
/// move by themselves: two of these never stop each other. Call Changed() when the mesh changed.
class MeshCollider : public Collider {
 public:
  std::shared_ptr<Mesh> mesh;
  DESCRIBE(MeshCollider, Collider, mesh)

 private:
  std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const override;
};

/// A grid of cells, some of them solid; reads the cells themselves, so there is nothing to build.
///
///   auto& cells = chunk.Add<CellCollider>();
///   cells.solid = [&](int x, int y, int z) { return chunk.IsSolid(x, y, z); };
///
/// Call Changed() when cells changed, so that what lay on them falls.
class CellCollider : public Collider {
 public:
  /// Tells how much of a cell is solid, from its floor up: 0 is nothing and 1 all, so that false
  /// and true will do. It is also asked for the cells just outside of the grid, from -1 to `count`:
  /// what it knows of its neighbours there makes the seams between grids smooth.
  std::function<float(int x, int y, int z)> solid;
  /// Cells along each side, 62 at most.
  int count = 16;
  /// The low corner of cell 0, 0, 0 in the object's space. A cell is one unit long.
  vec3 corner{0};
  DESCRIBE(CellCollider, Collider, count, corner)

 private:
  std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const override;
};

struct ContactPoint {
  vec3 position;
  /// Points towards the own side.
  vec3 normal;
};

/// Two colliders that touch, as one of the two sides sees it.
struct Contact {
  Collider& own;
  Collider& other;
  /// None once they have parted.
  std::span<const ContactPoint> points;
  /// Speed of the other as seen from the own side, just before this step.
  vec3 velocity{0};
  /// The push that the own side got in this step.
  vec3 impulse{0};
};

}  // namespace engine
