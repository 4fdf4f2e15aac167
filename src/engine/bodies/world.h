// The world of bodies behind the components, built on Bullet. The game does not include this.
//
// Each collider is a Part. Without a Body it has a collision object of its own; below one it is a
// piece of the body's compound shape, except for triggers, which only follow. Changed parts and
// bodies wait in lists until somebody needs the world: a step, or a question.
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

/// A number for two colliders, in whatever order.
inline std::uint64_t KeyOf(const Collider& a, const Collider& b) {
  std::uint64_t one = a.InstanceId(), two = b.InstanceId();
  return std::max(one, two) << 32 | std::min(one, two);
}

struct ColliderInWorld {
  explicit ColliderInWorld(Collider& collider) : collider(collider) {}

  Collider& collider;
  Ref<Body> body;                                  // that it moves with
  BodyInWorld* host = nullptr;                     // the same, when it is a piece of it
  std::unique_ptr<btCollisionShape> shape;         // none: nothing to bump into
  std::unique_ptr<btCollisionObject> object;       // unless it is a piece of a body
  btTransform place = btTransform::getIdentity();  // of the shape in the world
  vec3 scale{0};                                   // that the shape was made for
  bool trigger = false, reshape = true, waiting = false;
  std::uint32_t movedStep = 0;
};

struct BodyInWorld {
  explicit BodyInWorld(Body& body);

  Body& body;
  btCompoundShape shape;
  btRigidBody rigid;
  std::vector<ColliderInWorld*> parts;  // in the order of the shape's children
  btVector3 center{0, 0, 0};            // of mass, from the object's place, along its axes
  bool regroup = true, placed = true, waiting = false;
  bool writing = false;  // the object is being placed by us
  // What the shape and the mass were made for
  float mass = 0;
  bool kinematic = false;
  std::optional<vec3> centerOfMass;

  std::optional<vec3> targetPosition;
  std::optional<quat> targetRotation;
  btVector3 from{0, 0, 0}, velocity{0, 0, 0}, spin{0, 0, 0};  // before the step
  float thinnest = INFINITY;                                  // half the size of its thinnest part
};

/// What two colliders do to each other in a step.
struct Touching {
  std::uint64_t key;
  Collider *a, *b;
  Ref<Body> bodyA, bodyB;
  bool trigger = true;
  bool told = false;  // OnTriggerBegin or OnContactBegin was called
  std::uint32_t firstPoint = 0, pointCount = 0;
  vec3 velocity{0}, impulse{0};  // of b seen from a; what a got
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
  /// The body as it is now, with everything that changed; none while it is switched off.
  Moving* Ready(const Body& body);

  /// Brings the world up to date with the objects. Quick when nothing changed.
  void Update() {
    if (!changedParts_.empty() || !changedBodies_.empty()) UpdateChanged();
  }
  void Step(float seconds);
  void Reset();

  /// Whether two colliders have to do with each other at all.
  bool Meet(const Part& a, const Part& b) const;

  /// Calls for each live part whose surrounding box is near the given one.
  template <class Visit>
  void ForEachNear(const btVector3& low, const btVector3& high, const Visit& visit);
  /// Calls for each part that a box of that size, moved along, may meet.
  template <class Visit>
  void ForEachOnWay(const btVector3& from, const btVector3& to, const btVector3& low,
                    const btVector3& high, const Visit& visit);

  void IgnoreCollision(Collider& a, Collider& b, bool ignore);
  static Part* PartOf(const Collider& collider) { return collider.inWorld_.get(); }
  static bool Overlap(const Part& a, const Part& b) {
    return a.shape && b.shape && Overlaps(*a.shape, a.place, *b.shape, b.place);
  }
  static bool IsMover(const Collider& collider);

  vec3 gravity{0, -9.81f, 0};
  LayerMask meets[32];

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
  void WakeNear(const btCollisionObject& object);
  void BeforeStep(Moving& moving, float seconds);
  void StopAtSkipped(Moving& moving);
  void FollowBody(Moving& moving);
  bool WasTouching(std::uint64_t key) const;
  void AddContact(btPersistentManifold& manifold);
  void JoinTouching();
  void TellTouching();
  enum class Moment { Begin, Stay, End };
  void Tell(const Touching& touching, Moment moment);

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

  // Sorted by key: now, in the step before, and a copy to work through.
  std::vector<Touching> touching_, before_, telling_;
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
void World::ForEachOnWay(const btVector3& from, const btVector3& to, const btVector3& low,
                         const btVector3& high, const Visit& visit) {
  struct Callback : btBroadphaseRayCallback {
    explicit Callback(const Visit& visit) : visit(visit) {}
    bool process(const btBroadphaseProxy* proxy) override {
      ForEachPart(*static_cast<btCollisionObject*>(proxy->m_clientObject), visit);
      return true;
    }
    const Visit& visit;
  } callback(visit);
  btVector3 way = to - from, direction = way.normalized();
  for (int i = 0; i < 3; ++i) {
    callback.m_rayDirectionInverse[i] = direction[i] == 0 ? BT_LARGE_FLOAT : 1 / direction[i];
    callback.m_signs[i] = callback.m_rayDirectionInverse[i] < 0;
  }
  callback.m_lambda_max = direction.dot(way);
  broadphase_.rayTest(from, to, callback, low, high);
}

}  // namespace engine
