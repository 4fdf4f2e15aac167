/*
 * Builds Bullet shapes from the fields of the collider components, and answers queries about them.
 * A collider is in the World from OnEnabled to OnDisabled, and passes moves and field changes on
 * to it through `inWorld_`. The queries call World::Update before they read `inWorld_`, and give
 * an empty result if it is null.
 */
#include "engine/bodies/colliders.h"

#include <glm/gtx/component_wise.hpp>

#include "engine/bodies/capsule_mover.h"
#include "engine/bodies/cell_shape.h"
#include "engine/bodies/mesh_shape.h"
#include "engine/bodies/shapes.h"
#include "engine/bodies/world.h"

namespace engine {

REGISTER_COMPONENT(BoxCollider)
REGISTER_COMPONENT(SphereCollider)
REGISTER_COMPONENT(CapsuleCollider)
REGISTER_COMPONENT(MeshCollider)
REGISTER_COMPONENT(CellCollider)

Collider::Collider() = default;
// Defined here because the header only declares ColliderInWorld, and the unique_ptr needs the
// complete type to delete it.
Collider::~Collider() = default;

void Collider::OnEnabled() { World::The().Add(*this); }
void Collider::OnDisabled() { World::The().Remove(*this); }
void Collider::OnMoved() {
  if (inWorld_) World::The().Changed(*inWorld_);
}
// Unlike OnMoved, this also sets `reshape`, so a mere move doesn't ask for a new shape.
void Collider::Changed() {
  if (!inWorld_) return;
  inWorld_->reshape = true;
  World::The().Changed(*inWorld_);
}

Body* Collider::GetBody() const {
  World::The().Update();
  return inWorld_ && inWorld_->body && inWorld_->body->Alive() ? inWorld_->body : nullptr;
}

Bounds Collider::WorldBounds() const {
  World::The().Update();
  if (!inWorld_ || !inWorld_->shape) return {};
  btVector3 low, high;
  inWorld_->shape->getAabb(inWorld_->pose, low, high);
  return Bounds::Between(FromBullet(low), FromBullet(high));
}

bool Collider::Contains(vec3 point) const {
  World::The().Update();
  if (!inWorld_ || !inWorld_->shape) return false;
  const btCollisionShape& shape = *inWorld_->shape;
  // For a convex shape, the point is a sphere of radius 0, and a point on the surface counts as
  // inside. Of the other shapes, only a cell grid can contain a point; a mesh never does.
  if (shape.isConvex()) {
    btTransform at(btQuaternion::getIdentity(), ToBullet(point));
    return GapBetween(btSphereShape(0), at, static_cast<const btConvexShape&>(shape),
                      inWorld_->pose)
               .distance <= 0;
  }
  auto* cells = dynamic_cast<const CellShape*>(&shape);
  return cells && cells->Contains(inWorld_->pose.invXform(ToBullet(point)));
}

bool Collider::Intersects(const Collider& other) const {
  World::The().Update();
  return inWorld_ && other.inWorld_ && World::Overlap(*inWorld_, *other.inWorld_);
}

std::unique_ptr<btCollisionShape> BoxCollider::MakeShape(vec3 scale) const {
  vec3 half = glm::abs(size * scale) * 0.5f;
  return std::make_unique<btBoxShape>(ToBullet(glm::max(half, vec3(1e-3f))));
}

std::unique_ptr<btCollisionShape> SphereCollider::MakeShape(vec3 scale) const {
  // The sphere stays round under an uneven scale by using the largest axis: radius 0.5 at scale
  // (1, 3, 2) gives 1.5.
  return std::make_unique<btSphereShape>(
      std::max(std::abs(radius) * glm::compMax(glm::abs(scale)), 1e-3f));
}

namespace {
std::unique_ptr<btCollisionShape> UprightCapsule(float radius, float height, vec3 scale) {
  // Bullet's capsule height leaves out the round ends, so they are subtracted. Radius 0.5 and
  // height 2 give a length of 1; at scale (2, 1, 1) the radius is 1 and the length 0, which is a
  // sphere.
  radius = std::max(std::abs(radius) * std::max(std::abs(scale.x), std::abs(scale.z)), 1e-3f);
  return std::make_unique<btCapsuleShape>(radius,
                                          std::max(std::abs(height * scale.y) - 2 * radius, 0.0f));
}
}  // namespace

std::unique_ptr<btCollisionShape> CapsuleCollider::MakeShape(vec3 scale) const {
  return UprightCapsule(radius, height, scale);
}

std::unique_ptr<btCollisionShape> CapsuleMover::MakeShape(vec3 scale) const {
  return UprightCapsule(radius, height, scale);
}

std::unique_ptr<btCollisionShape> MeshCollider::MakeShape(vec3 scale) const {
  if (!mesh) return nullptr;
  auto shape = std::make_unique<MeshShape>(*mesh, scale);
  if (shape->Empty()) return nullptr;
  return shape;
}

std::unique_ptr<btCollisionShape> CellCollider::MakeShape(vec3 scale) const {
  // A scale of 0 on one axis would make CellShape divide by zero.
  if (!solid || count <= 0 || glm::compMul(scale) == 0) return nullptr;
  // The shape refers to this collider's own `solid`, so it must not outlive the collider. A
  // negative scale doesn't mirror the grid: corner x = -8 at scale -2 becomes -16, with cells 2
  // long.
  return std::make_unique<CellShape>(solid, count, ToBullet(corner * glm::abs(scale)),
                                     ToBullet(glm::abs(scale)));
}

}  // namespace engine
