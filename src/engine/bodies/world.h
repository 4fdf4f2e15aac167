// The physics world behind the Body and Collider components, built on Bullet. Only the engine
// includes this header.
//
// Each collider is a Part. A collider without a Body has a collision object of its own. One with a
// Body is a child of the body's compound shape, unless it is a trigger, which only follows the
// body. Changed parts and bodies are queued until the next physics step or query.
#pragma once

#include <btBulletDynamicsCommon.h>

#include <unordered_map>

#include "engine/bodies/body.h"
#include "engine/bodies/colliders.h"
#include "engine/bodies/contacts.h"
#include "engine/bodies/physics.h"
#include "engine/bodies/shapes.h"

namespace engine {

inline btVector3 ToBullet(vec3 v) { return {v.x, v.y, v.z}; }
inline vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btQuaternion ToBullet(quat q) { return {q.x, q.y, q.z, q.w}; }
inline btTransform ToBullet(vec3 position, quat rotation) {
  return btTransform(ToBullet(rotation), ToBullet(position));
}
inline quat FromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

/// A key for a pair of colliders that doesn't depend on their order.
inline std::uint64_t KeyOf(const Collider& a, const Collider& b) {
  std::uint64_t idA = a.InstanceId(), idB = b.InstanceId();
  return std::max(idA, idB) << 32 | std::min(idA, idB);
}

struct ColliderInWorld {
  explicit ColliderInWorld(Collider& collider) : collider(collider) {}

  Collider& collider;
  Ref<Body> body;  // the body that the collider moves with, if any
  /// The body whose compound shape holds this collider; null if the collider is static or a
  /// trigger.
  BodyInWorld* host = nullptr;
  std::unique_ptr<btCollisionShape> shape;        // null if there is nothing to collide with
  std::unique_ptr<btCollisionObject> object;      // null if the collider is in a compound shape
  btTransform pose = btTransform::getIdentity();  // the shape's pose in world space
  vec3 scale{0};  // the scale that the collider's `shape` was built with
  bool trigger = false, reshape = true, queued = false;
  std::uint32_t movedStep = 0;  // the physics step in which the collider last moved or changed
};

struct BodyInWorld {
  explicit BodyInWorld(Body& body);

  Body& body;
  btCompoundShape shape;
  btRigidBody rigid;
  std::vector<ColliderInWorld*> parts;  // has the same order as the shape's children
  /// The body's centre of mass, relative to its object's position and along that object's axes.
  btVector3 center{0, 0, 0};
  bool regroup = true;     // true if the shape and the mass have to be rebuilt from `parts`
  bool teleported = true;  // true if other code has moved the object
  bool queued = false;
  bool writing = false;  // true while the physics world sets the object's pose
  // The Body's settings when the shape and the inertia were last computed
  float mass = 0;
  bool kinematic = false;
  std::optional<vec3> centerOfMass;

  std::optional<vec3> targetPosition;
  std::optional<quat> targetRotation;
  /// The body's position, linear velocity and angular velocity before the current step.
  btVector3 from{0, 0, 0}, velocity{0, 0, 0}, spin{0, 0, 0};
  float thinnest = INFINITY;  // half the smallest dimension of the body's thinnest collider
};

/// A contact or trigger overlap between two colliders in one physics step.
struct Touching {
  std::uint64_t key;
  Collider *a, *b;
  Ref<Body> bodyA, bodyB;
  bool trigger = true;
  bool reported = false;  // true once OnTriggerBegin or OnContactBegin was called for this pair
  std::uint32_t firstPoint = 0, pointCount = 0;
  /// The velocity of collider `b` relative to collider `a`, and the impulse that `a` received.
  vec3 velocity{0}, impulse{0};
};

struct World {
  using Part = ColliderInWorld;
  using Moving = BodyInWorld;

  World();
  static World& The();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void Add(Body& body);
  void Remove(Body& body);
  void Changed(Part& part);
  void Changed(Moving& moving);
  /// Applies queued collider and body changes, and returns the body's physics state; null while the
  /// body is disabled.
  Moving* Ready(const Body& body);

  /// Applies all queued changes of colliders and bodies. It is cheap when there are none.
  void Update() {
    if (!changedParts_.empty() || !changedBodies_.empty()) UpdateChanged();
  }
  void Step(float seconds);
  void Reset();

  /// True if the layers, owners and settings of the two colliders let them collide or trigger each
  /// other. Their positions don't matter.
  bool CanCollide(const Part& a, const Part& b) const;

  /// Calls `visit` for each live part whose bounding box may overlap the given box.
  template <class Visit>
  void ForEachNear(const btVector3& low, const btVector3& high, const Visit& visit);
  /// Calls `visit` for each part that the box (`low`, `high`) may hit while it moves from `from` to
  /// `to`.
  template <class Visit>
  void ForEachAlongPath(const btVector3& from, const btVector3& to, const btVector3& low,
                        const btVector3& high, const Visit& visit);

  void IgnoreCollision(Collider& a, Collider& b, bool ignore);
  static Part* PartOf(const Collider& collider) { return collider.inWorld_.get(); }
  static bool Overlap(const Part& a, const Part& b) {
    return a.shape && b.shape && Overlaps(*a.shape, a.pose, *b.shape, b.pose);
  }
  static bool IsMover(const Collider& collider);

  vec3 gravity{0, -9.81f, 0};
  LayerMask collisionMasks[32];  // for each layer, the layers that it collides with

 private:
  template <class Visit>
  static void ForEachPart(const btCollisionObject& object, const Visit& visit);
  static void OnPair(btBroadphasePair&, btCollisionDispatcher&, const btDispatcherInfo&);

  void UpdateChanged();
  void CollidersChanged(const Body& body);
  void ApplyFields(Moving& moving);
  void Update(Part& part);
  void Detach(Part& part);
  void Regroup(Moving& moving);
  void Place(Moving& moving);
  void WakeBodiesNear(const btCollisionObject& object);
  void BeforeStep(Moving& moving, float seconds);
  void StopTunneling(Moving& moving);
  void MoveOwnerToBody(Moving& moving);
  bool WasTouching(std::uint64_t key) const;
  void AddContact(btPersistentManifold& manifold);
  void MergeTouching();
  void ReportTouching();
  enum class Moment { Begin, Stay, End };
  void Report(const Touching& touching, Moment moment);

  struct Filter;
  ContactRules configuration_;
  btCollisionDispatcher dispatcher_;
  btDbvtBroadphase broadphase_;
  btSequentialImpulseConstraintSolver solver_;
  btDiscreteDynamicsWorld dynamics_;

  std::vector<Part*> changedParts_;
  std::vector<Moving*> changedBodies_, bodies_;
  std::unordered_map<std::uint64_t, std::pair<Ref<Collider>, Ref<Collider>>> ignored_;
  std::uint32_t step_ = 1;

  // The contacts of this step and of the previous one, and a copy to iterate over during callbacks.
  // All are sorted by key.
  std::vector<Touching> touching_, before_, reporting_;
  std::vector<ContactPoint> points_;
};

template <class Visit>
void World::ForEachPart(const btCollisionObject& object, const Visit& visit) {
  auto call = [&](Part& part) {
    if (part.collider.Alive()) visit(part);
  };
  if (btRigidBody::upcast(&object))
    for (Part* part : static_cast<Moving*>(object.getUserPointer())->parts) call(*part);
  else
    call(*static_cast<Part*>(object.getUserPointer()));
}

template <class Visit>
void World::ForEachNear(const btVector3& low, const btVector3& high, const Visit& visit) {
  struct Callback : btBroadphaseAabbCallback {
    explicit Callback(const Visit& visit) : visit(visit) {}
    bool process(const btBroadphaseProxy* proxy) override {
      ForEachPart(*static_cast<btCollisionObject*>(proxy->m_clientObject), visit);
      return true;
    }
    const Visit& visit;
  } callback(visit);
  broadphase_.aabbTest(low, high, callback);
}

template <class Visit>
void World::ForEachAlongPath(const btVector3& from, const btVector3& to, const btVector3& low,
                             const btVector3& high, const Visit& visit) {
  struct Callback : btBroadphaseRayCallback {
    explicit Callback(const Visit& visit) : visit(visit) {}
    bool process(const btBroadphaseProxy* proxy) override {
      ForEachPart(*static_cast<btCollisionObject*>(proxy->m_clientObject), visit);
      return true;
    }
    const Visit& visit;
  } callback(visit);
  btVector3 path = to - from, direction = path.normalized();
  for (int i = 0; i < 3; ++i) {
    callback.m_rayDirectionInverse[i] = direction[i] == 0 ? BT_LARGE_FLOAT : 1 / direction[i];
    callback.m_signs[i] = callback.m_rayDirectionInverse[i] < 0;
  }
  callback.m_lambda_max = direction.dot(path);
  broadphase_.rayTest(from, to, callback, low, high);
}

}  // namespace engine
