/*
 * Keeps a Bullet world in line with the engine's colliders and bodies, and advances it in the
 * physics phase. Changes are queued, and UpdateChanged handles parts before bodies, because parts
 * decide which compound shapes need rebuilding. Solid colliders under a body, apart from movers,
 * become children of its compound shape, while the others get their own collision object. Step
 * picks up changed body fields, prepares the bodies, runs Bullet, copies the results to the
 * objects and then reports contacts. Touching pairs move from `touching_` to `before_` at each
 * step, which tells begin, stay and end apart.
 */
#include "engine/bodies/world.h"

#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

#include "engine/bodies/capsule_mover.h"
#include "engine/bodies/contacts.h"
#include "engine/bodies/step_interpolation.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"

namespace engine {

// ---- Bullet callbacks and settings --------------------------------------------------------------

namespace {
using Part = World::Part;
using Moving = World::Moving;

const LoopStep stepWorld(Phase::Physics, [] { World::The().Step(Clock::Delta()); });
const LoopStep resetWorld(Phase::Reset, [] { World::The().Reset(); });

/// Returns the part that a shape belongs to. While Bullet tests a mesh, it passes single triangles,
/// whose parent is the mesh.
const Part& PartOf(const btCollisionObjectWrapper* wrap) {
  while (!wrap->getCollisionShape()->getUserPointer()) wrap = wrap->m_parent;
  return *static_cast<Part*>(wrap->getCollisionShape()->getUserPointer());
}

// The counterpart of PartAt in touching.cpp: the index counts in the body's `parts`. A part
// without a host gets 0, which PartAt ignores.
int IndexInBody(const Part& part) {
  if (!part.host) return 0;
  const auto& parts = part.host->parts;
  return static_cast<int>(std::find(parts.begin(), parts.end(), &part) - parts.begin());
}

// Bullet calls this for new contact points of objects with the custom material flag, which Regroup
// sets on rigid bodies. Friction is the geometric mean, so 0.4 and 0.9 give 0.6, and the bouncier
// collider decides the bounce.
bool OnContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                    const btCollisionObjectWrapper* b, int, int) {
  const Part &partA = PartOf(a), &partB = PartOf(b);
  point.m_index0 = IndexInBody(partA);
  point.m_index1 = IndexInBody(partB);
  point.m_combinedFriction = std::sqrt(partA.collider.friction * partB.collider.friction);
  point.m_combinedRestitution = std::max(partA.collider.bounce, partB.collider.bounce);
  return true;
}

// Bullet asks this for pairs with children of compound shapes, before it computes their contacts.
// It relies on the user pointer that Update gives each shape.
bool ShapesMeet(const btCollisionShape* a, const btCollisionShape* b) {
  return World::The().CanCollide(*static_cast<Part*>(a->getUserPointer()),
                                 *static_cast<Part*>(b->getUserPointer()));
}

bool IsTrigger(const btCollisionObject& object) { return !object.hasContactResponse(); }

}  // namespace

/// Skips pairs that can't collide: two static or kinematic objects, unless one is a trigger.
struct World::Filter : btOverlapFilterCallback {
  // This replaces Bullet's own test of groups and masks. Layers are left to CanCollide, which runs
  // later for the single parts.
  bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
    auto& objectA = *static_cast<btCollisionObject*>(a->m_clientObject);
    auto& objectB = *static_cast<btCollisionObject*>(b->m_clientObject);
    return IsTrigger(objectA) || IsTrigger(objectB) || !objectA.isStaticOrKinematicObject() ||
           !objectB.isStaticOrKinematicObject();
  }
};

World::World()
    : dispatcher_(&configuration_),
      dynamics_(&dispatcher_, &broadphase_, &solver_, &configuration_) {
  // Static, because the pair cache keeps only a pointer to the filter.
  static Filter filter;
  broadphase_.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
  dispatcher_.setNearCallback(OnPair);
  gContactAddedCallback = OnContactAdded;
  gCompoundChildShapePairCallback = ShapesMeet;
  gCompoundCompoundChildShapePairCallback = ShapesMeet;
  gDeactivationTime = 0.5f;
  // Bullet now refreshes the bounds of active objects only. Code that moves an object itself must
  // therefore call updateSingleAabb, or the broadphase would look for it at its old place.
  dynamics_.setForceUpdateAllAabbs(false);
  Reset();
}

World& World::The() {
  // Never destroyed, because static objects use it until the program ends.
  static World& world = *new World;
  return world;
}

void World::Reset() {
  gravity = {0, -9.81f, 0};
  std::fill(std::begin(collisionMasks), std::end(collisionMasks), Layer::Everything);
  ignored_.clear();
}

// ---- Colliders ----------------------------------------------------------------------------------

bool World::IsMover(const Collider& collider) { return As<CapsuleMover>(&collider) != nullptr; }

bool World::CanCollide(const Part& a, const Part& b) const {
  const Object &ownerA = a.collider.Owner(), &ownerB = b.collider.Owner();
  if (!a.collider.Alive() || !b.collider.Alive()) return false;
  if (!(collisionMasks[ownerA.Layer()] & Layer::Mask(ownerB.Layer()))) return false;
  if (!ignored_.empty()) {
    auto found = ignored_.find(KeyOf(a.collider, b.collider));
    // An entry counts only while both of its references are still set. IgnoreCollision clears out
    // the others.
    if (found != ignored_.end() && found->second.first && found->second.second) return false;
  }
  // Colliders of the same body, or of the same branch of the scene tree, don't collide.
  if (a.body || b.body) {
    // Two different bodies, or a body and a static collider, go on to the mover test below.
    if (a.body == b.body) return false;
  } else if (!IsMover(a.collider) && !IsMover(b.collider)) {
    return !ownerA.IsInside(ownerB) && !ownerB.IsInside(ownerA);
  }
  // A mover passes through colliders on its own object and below it, such as something it carries,
  // but not through those of its ancestors.
  return !(IsMover(a.collider) && ownerB.IsInside(ownerA)) &&
         !(IsMover(b.collider) && ownerA.IsInside(ownerB));
}

void World::IgnoreCollision(Collider& a, Collider& b, bool ignore) {
  std::erase_if(ignored_,
                [](const auto& entry) { return !entry.second.first || !entry.second.second; });
  if (ignore)
    ignored_[KeyOf(a, b)] = {a, b};
  else
    ignored_.erase(KeyOf(a, b));
  a.OnMoved();  // updates the contacts of both
  b.OnMoved();
}

void World::Add(Collider& collider) {
  collider.inWorld_ = std::make_unique<Part>(collider);
  Changed(*collider.inWorld_);
}

void World::Remove(Collider& collider) {
  if (!collider.inWorld_) return;
  // The queue holds plain pointers, so the part must leave it before it is destroyed.
  if (collider.inWorld_->queued) std::erase(changedParts_, collider.inWorld_.get());
  Detach(*collider.inWorld_);
  collider.inWorld_.reset();
  // The callbacks may remove other colliders, so the list is searched again after each of them.
  auto involvesCollider = [&](const Touching& t) { return t.a == &collider || t.b == &collider; };
  for (;;) {
    auto found = std::ranges::find_if(touching_, involvesCollider);
    if (found == touching_.end()) return;
    // The entry is copied and erased before the callback, so that a nested Remove can't report the
    // same end twice.
    Touching gone = *found;
    touching_.erase(found);
    if (gone.reported) Report(gone, Moment::End);
  }
}

void World::Add(Body& body) {
  body.inWorld_ = std::make_unique<Moving>(body);
  bodies_.push_back(body.inWorld_.get());
  Changed(*body.inWorld_);
  CollidersChanged(body);
}

// This also reaches colliders that belong to a nearer body. That does no harm, since Update looks
// up the nearest body for each of them again.
void World::CollidersChanged(const Body& body) {
  for (Collider* collider : body.Owner().GetAllInChildren<Collider>(Search::All))
    if (Part* part = PartOf(*collider)) Changed(*part);
}

void World::Remove(Body& body) {
  if (!body.inWorld_) return;
  Moving& moving = *body.inWorld_;
  while (!moving.parts.empty()) Detach(*moving.parts.back());
  CollidersChanged(body);  // without their body they become static
  // This must come after the parts are detached, because Detach puts the body into the queue.
  if (moving.queued) std::erase(changedBodies_, &moving);
  std::erase(bodies_, &moving);
  if (moving.rigid.getBroadphaseHandle()) dynamics_.removeRigidBody(&moving.rigid);
  body.inWorld_.reset();
}

void World::Changed(Part& part) {
  // The flag keeps each part in the queue at most once, however often it changes before the next
  // update.
  if (std::exchange(part.queued, true)) return;
  changedParts_.push_back(&part);
}

void World::Changed(Moving& moving) {
  if (std::exchange(moving.queued, true)) return;
  changedBodies_.push_back(&moving);
}

void World::UpdateChanged() {
  StepInterpolation& between = StepInterpolation::The();
  for (Part* part : changedParts_) {
    part->queued = false;
    if (!part->collider.Alive()) continue;
    // Outside of a step the objects are at their drawn positions, but the poses read below must be
    // the simulated ones.
    between.ShowSimulated(part->collider.Owner());
    Update(*part);
  }
  changedParts_.clear();
  for (Moving* moving : changedBodies_) {
    moving->queued = false;
    if (!moving->body.Alive()) continue;
    between.ShowSimulated(moving->body.Owner());
    if (moving->regroup) Regroup(*moving);
    if (moving->teleported) Place(*moving);
  }
  changedBodies_.clear();
  between.ShowInterpolated();
}

void World::Update(Part& part) {
  Collider& collider = part.collider;
  const Object& owner = collider.Owner();
  // OnPair compares this with the current step to decide whether a trigger pair needs a new
  // overlap test.
  part.movedStep = step_;
  part.pose =
      ToBullet(owner.ToWorld(collider.Center()), IsMover(collider) ? NoTurn : owner.Rotation());
  Body* body = nullptr;
  if (!IsMover(collider))
    for (const Object* object = &owner; object && !body; object = object->Parent()) {
      body = object->Get<Body>();
      // A body that is not in the world is passed over, and the search goes on among its
      // ancestors.
      if (body && !body->inWorld_) body = nullptr;
    }
  vec3 scale = owner.Scale();
  bool reshape = part.reshape || glm::distance(scale, part.scale) > 1e-5f;
  // A trigger under a body keeps its own collision object, since a compound shape has one contact
  // response for all of its children. It still remembers the body for CanCollide and the
  // callbacks.
  bool inCompound = body && !collider.trigger;
  if (reshape || part.host != (inCompound ? body->inWorld_.get() : nullptr) ||
      part.trigger != collider.trigger) {
    // Detach comes before the new shape, because the collision object points to the old one and
    // the compound shape is searched for it.
    Detach(part);
    part.trigger = collider.trigger;
    if (reshape) {
      part.shape = collider.MakeShape(scale);
      part.scale = scale;
      part.reshape = false;
      if (part.shape) part.shape->setUserPointer(&part);
    }
  }
  part.body = body;
  // Without a shape the part stays out of Bullet's world until it is reshaped.
  if (!part.shape) return;

  if (inCompound) {
    Moving& moving = *body->inWorld_;
    auto known = std::find(moving.parts.begin(), moving.parts.end(), &part);
    if (known == moving.parts.end()) {
      part.host = &moving;
      moving.parts.push_back(&part);
      moving.regroup = true;
    } else if (!moving.regroup) {
      // The compound shape is rebuilt only if the collider has moved relative to its body.
      btTransform bodyPose = ToBullet(body->Owner().Position(), body->Owner().Rotation());
      bodyPose.setOrigin(bodyPose * moving.center);
      const btTransform now = bodyPose.inverseTimes(part.pose);
      // Regroup adds the children in the order of `parts`, so one index fits both lists. After a
      // removal they may differ, but then `regroup` is set and this branch is not reached.
      const btTransform& before = moving.shape.getChildTransform(known - moving.parts.begin());
      constexpr float Tolerance = 1e-3f;
      // The absolute value is taken because a quaternion and its negative are the same rotation.
      // The dot product is the cosine of half the angle, so the limit is a turn of about 0.16
      // degrees.
      moving.regroup =
          now.getOrigin().distance(before.getOrigin()) > Tolerance ||
          std::abs(now.getRotation().dot(before.getRotation())) < 1 - Tolerance * Tolerance;
    }
    // The rebuild waits in the queue, so a body with many changed colliders is rebuilt once.
    if (moving.regroup) Changed(moving);
    return;
  }

  if (!part.object) {
    part.object = std::make_unique<btCollisionObject>();
    part.object->setCollisionShape(part.shape.get());
    part.object->setUserPointer(&part);
    part.object->forceActivationState(ISLAND_SLEEPING);
    if (part.trigger)
      part.object->setCollisionFlags(part.object->getCollisionFlags() |
                                     btCollisionObject::CF_NO_CONTACT_RESPONSE);
    part.object->setWorldTransform(part.pose);
    dynamics_.addCollisionObject(part.object.get());
  } else {
    // Bodies are woken at the old place here and at the new place below. Otherwise a body asleep
    // on a platform would hang in the air when the platform moves away.
    if (!part.trigger) WakeBodiesNear(*part.object);
    part.object->setWorldTransform(part.pose);
    part.object->setInterpolationWorldTransform(part.pose);
    dynamics_.updateSingleAabb(part.object.get());
  }
  if (!part.trigger) WakeBodiesNear(*part.object);
}

void World::Detach(Part& part) {
  if (part.object) {
    if (!part.trigger) WakeBodiesNear(*part.object);
    dynamics_.removeCollisionObject(part.object.get());
    part.object.reset();
  }
  if (!part.host) return;
  Moving& moving = *std::exchange(part.host, nullptr);
  std::erase(moving.parts, &part);
  // Bullet fills the gap with the last child. Counting down makes sure that this child has already
  // been looked at.
  for (int i = moving.shape.getNumChildShapes(); i-- > 0;)
    if (moving.shape.getChildShape(i) == part.shape.get()) moving.shape.removeChildShapeByIndex(i);
  // Contact points in these pairs hold indices into `parts`, which the erase above has shifted, so
  // the pairs' cached contacts are dropped.
  if (auto* proxy = moving.rigid.getBroadphaseHandle())
    broadphase_.getOverlappingPairCache()->cleanProxyFromPairs(proxy, &dispatcher_);
  moving.regroup = true;
  Changed(moving);
}

void World::WakeBodiesNear(const btCollisionObject& object) {
  // The bounds are widened by 0.05 on each side, because a resting body may hover slightly above
  // what carries it.
  btVector3 low, high, around(0.05f, 0.05f, 0.05f);
  object.getCollisionShape()->getAabb(object.getWorldTransform(), low, high);
  struct Callback : btBroadphaseAabbCallback {
    bool process(const btBroadphaseProxy* proxy) override {
      auto& near = *static_cast<btCollisionObject*>(proxy->m_clientObject);
      if (!near.isStaticOrKinematicObject()) near.activate();
      return true;
    }
  } wake;
  broadphase_.aabbTest(low - around, high + around, wake);
}

// ---- Bodies -------------------------------------------------------------------------------------

BodyInWorld::BodyInWorld(Body& body) : body(body), rigid(1, nullptr, &shape) {
  rigid.setUserPointer(this);
  // Stops Bullet from setting its world gravity when the body is added. BeforeStep sets gravity
  // for each body instead.
  rigid.setFlags(BT_DISABLE_WORLD_GRAVITY);
  rigid.setSleepingThresholds(0.2f, 0.35f);
}

/// Rebuilds the body's compound shape, centre of mass and inertia from its colliders.
void World::Regroup(Moving& moving) {
  const Body& body = moving.body;
  moving.regroup = false;
  moving.mass = body.mass;
  moving.kinematic = body.kinematic;
  moving.centerOfMass = body.centerOfMass;

  btVector3 velocity = moving.rigid.getLinearVelocity(), spin = moving.rigid.getAngularVelocity();
  // The body leaves the world while its shape, mass and flags change, and is added again at the
  // end. Its velocities are read first and restored below.
  if (moving.rigid.getBroadphaseHandle()) dynamics_.removeRigidBody(&moving.rigid);
  while (moving.shape.getNumChildShapes()) moving.shape.removeChildShapeByIndex(0);

  const Object& owner = body.Owner();
  btTransform pose = ToBullet(owner.Position(), owner.Rotation());
  btVector3 center(0, 0, 0);
  float volume = 0;
  // Without an explicit centre of mass, the centres of the bounding boxes are averaged by volume.
  // A box of volume 1 at x = 0 and one of volume 2 at x = 3 give x = 2.
  for (Part* part : moving.parts) {
    btVector3 low, high;
    part->shape->getAabb(pose.inverseTimes(part->pose), low, high);
    btVector3 size = high - low;
    float share = size.x() * size.y() * size.z();
    center += (low + high) / 2 * share;
    volume += share;
  }
  if (volume > 0) center /= volume;
  if (body.centerOfMass) center = ToBullet(*body.centerOfMass * owner.Scale());
  for (Part* part : moving.parts) {
    btTransform at = pose.inverseTimes(part->pose);
    // Bullet takes the origin of a rigid body as its centre of mass, so the children are shifted
    // to put it there.
    at.setOrigin(at.getOrigin() - center);
    moving.shape.addChildShape(at, part->shape.get());
  }
  // The rigid body's origin has to follow the new centre even though the object itself has not
  // moved.
  if (center != moving.center) moving.teleported = true;
  moving.center = center;

  // Bullet treats mass 0 as immovable, so a body that is not kinematic gets at least 0.001.
  float mass = body.kinematic ? 0 : std::max(body.mass, 1e-3f);
  btVector3 inertia(0, 0, 0);
  if (mass > 0) {
    bool isSimple = moving.parts.size() == 1 && moving.parts[0]->shape->isConvex();
    if (isSimple)
      moving.parts[0]->shape->calculateLocalInertia(mass, inertia);
    else if (!moving.parts.empty())
      moving.shape.calculateLocalInertia(mass, inertia);
    // Zero inertia would mean to Bullet that the body can't turn. This happens for a body without
    // colliders, for instance.
    if (inertia.fuzzyZero()) inertia.setValue(mass, mass, mass);
  }
  // Read before the flags are replaced below. A body that stops being kinematic starts at rest
  // instead of keeping the velocity Bullet derived from its moves.
  bool released = !body.kinematic && moving.rigid.isKinematicObject();
  moving.rigid.setMassProps(mass, inertia);
  moving.rigid.updateInertiaTensor();
  int flags = btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK;
  if (body.kinematic) flags |= btCollisionObject::CF_KINEMATIC_OBJECT;
  moving.rigid.setCollisionFlags(flags);
  moving.rigid.setLinearVelocity(released ? btVector3(0, 0, 0) : velocity);
  moving.rigid.setAngularVelocity(released ? btVector3(0, 0, 0) : spin);

  // Half of the smallest extent among the parts. Without parts it stays infinite, so StopTunneling
  // returns before it asks for the first part.
  moving.thinnest = INFINITY;
  for (Part* part : moving.parts) {
    btVector3 low, high;
    part->shape->getAabb(btTransform::getIdentity(), low, high);
    btVector3 half = (high - low) / 2;
    moving.thinnest = std::min(moving.thinnest, half[half.minAxis()]);
  }
  if (moving.teleported) Place(moving);
  dynamics_.addRigidBody(&moving.rigid);
  moving.rigid.activate(true);
}

/// Moves the rigid body to the pose of its object.
void World::Place(Moving& moving) {
  moving.teleported = false;
  const Object& owner = moving.body.Owner();
  btTransform pose = ToBullet(owner.Position(), owner.Rotation());
  pose.setOrigin(pose * moving.center);
  moving.rigid.setWorldTransform(pose);
  // With both poses equal, Bullet sees no distance covered, so a teleported kinematic body gets no
  // velocity from the jump.
  moving.rigid.setInterpolationWorldTransform(pose);
  moving.rigid.activate(true);
  if (moving.rigid.getBroadphaseHandle()) dynamics_.updateSingleAabb(&moving.rigid);
}

void World::ApplyFields(Moving& moving) {
  const Body& body = moving.body;
  // Code can change these fields without telling the world, so they are compared with the copies
  // that Regroup took.
  if (moving.mass == body.mass && moving.kinematic == body.kinematic &&
      moving.centerOfMass == body.centerOfMass)
    return;
  moving.regroup = true;
  Changed(moving);
}

World::Moving* World::Ready(const Body& body) {
  if (!body.inWorld_ || !body.Alive()) return nullptr;
  ApplyFields(*body.inWorld_);
  Update();
  return body.inWorld_.get();
}

void World::BeforeStep(Moving& moving, float seconds) {
  const Body& body = moving.body;
  btRigidBody& rigid = moving.rigid;
  if (moving.targetPosition || moving.targetRotation) {
    const Object& owner = body.Owner();
    btTransform pose = ToBullet(moving.targetPosition.value_or(owner.Position()),
                                moving.targetRotation.value_or(owner.Rotation()));
    pose.setOrigin(pose * moving.center);
    rigid.setWorldTransform(pose);
    // Bullet computes a kinematic body's velocity from the distance between these two poses.
    if (!body.kinematic) rigid.setInterpolationWorldTransform(pose);
    rigid.activate(true);
    moving.targetPosition.reset();
    moving.targetRotation.reset();
    MoveOwnerToBody(moving);
  }
  // Sleeping bodies are left alone, and kinematic ones ignore forces, drag and frozen axes.
  if (!rigid.isActive() || body.kinematic) return;
  auto free = [](const Axes& frozen) { return btVector3(!frozen.x, !frozen.y, !frozen.z); };
  rigid.setLinearFactor(free(body.frozenPosition));
  rigid.setAngularFactor(free(body.frozenRotation));
  rigid.setGravity(ToBullet(body.useGravity ? gravity : vec3(0)));
  // The factor is 0 on frozen axes, which removes any speed there. A drag of 2 in a step of 0.02
  // seconds leaves 96 percent of the speed, and the clamp keeps a very large drag from reversing
  // it.
  rigid.setLinearVelocity(rigid.getLinearVelocity() * rigid.getLinearFactor() *
                          std::max(1 - body.drag * seconds, 0.0f));
  rigid.setAngularVelocity(rigid.getAngularVelocity() * rigid.getAngularFactor() *
                           std::max(1 - body.angularDrag * seconds, 0.0f));
  // Kept from before the solver runs: VelocityAt reads the speeds for contact reports, and
  // StopTunneling starts its sweep at `from`.
  moving.velocity = rigid.getLinearVelocity();
  moving.spin = rigid.getAngularVelocity();
  moving.from = rigid.getWorldTransform().getOrigin();
}

/// Prevents tunnelling: a body that moved through a thin collider in one step is put back to where
/// it would have hit that collider.
void World::StopTunneling(Moving& moving) {
  btTransform& pose = moving.rigid.getWorldTransform();
  const btTransform from(btQuaternion::getIdentity(), moving.from);
  const btVector3 motion = pose.getOrigin() - moving.from;
  // With `thinnest` at 0.25 and 50 steps a second, the sweep is done only above 12.5 units a
  // second.
  if (motion.length2() <= moving.thinnest * moving.thinnest) return;
  // The sphere is smaller than the body's thinnest half, so that a floor the body slides along
  // does not count as a hit.
  btSphereShape core(moving.thinnest * 0.8f);
  btVector3 low, high;
  core.getAabb(btTransform::getIdentity(), low, high);
  float free = INFINITY;
  ForEachAlongPath(moving.from, pose.getOrigin(), low, high, [&](Part& part) {
    ShapeHit hit;
    if (!part.trigger && part.host != &moving && CanCollide(part, *moving.parts.front()) &&
        SweepHits(core, from, motion, *part.shape, part.pose, hit))
      free = std::min(free, hit.distance);
  });
  // Only the position is set back. The velocity stays, so the next step can produce the real
  // contact.
  if (free < INFINITY) pose.setOrigin(moving.from + motion.normalized() * free);
}

void World::MoveOwnerToBody(Moving& moving) {
  btTransform pose = moving.rigid.getWorldTransform();
  // Undoes the shift that Place applies, from the centre of mass back to the object's origin.
  pose.setOrigin(pose * -moving.center);
  moving.writing = true;
  StepInterpolation::The().Move(moving.body.Owner(), FromBullet(pose.getOrigin()),
                                FromBullet(pose.getRotation()));
  moving.writing = false;
  dynamics_.updateSingleAabb(&moving.rigid);
}

void World::Step(float seconds) {
  if (seconds <= 0) return;
  for (Moving* moving : bodies_) ApplyFields(*moving);
  Update();
  ++step_;
  for (Moving* moving : bodies_) BeforeStep(*moving, seconds);
  // This must happen before Bullet runs, because OnPair already adds to `touching_` and looks up
  // the last step in `before_`.
  before_.swap(touching_);
  touching_.clear();
  points_.clear();
  // With 0 substeps, Bullet makes a single step of exactly this length instead of dividing time by
  // its own clock.
  dynamics_.stepSimulation(seconds, 0);
  for (Moving* moving : bodies_) {
    if (!moving->rigid.isActive() || moving->kinematic || !moving->body.Alive()) continue;
    StopTunneling(*moving);
    MoveOwnerToBody(*moving);
  }
  // Reported last, so that callbacks find the bodies' objects at their new positions.
  ReportTouching();
}

}  // namespace engine
