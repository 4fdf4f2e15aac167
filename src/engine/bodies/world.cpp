#include "engine/bodies/world.h"

#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

#include "engine/bodies/between_steps.h"
#include "engine/bodies/capsule_mover.h"
#include "engine/bodies/contacts.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"

namespace engine {

// ---- How Bullet is set up -----------------------------------------------------------------------

namespace {
using Part = World::Part;
using Moving = World::Moving;

const LoopStep stepWorld(Phase::Physics, [] { World::The().Step(Clock::Delta()); });
const LoopStep resetWorld(Phase::Reset, [] { World::The().Reset(); });

/// The part that a shape, or the triangle it is just looked at as, belongs to.
const Part& PartOf(const btCollisionObjectWrapper* wrap) {
  while (!wrap->getCollisionShape()->getUserPointer()) wrap = wrap->m_parent;
  return *static_cast<Part*>(wrap->getCollisionShape()->getUserPointer());
}

int IndexInBody(const Part& part) {
  if (!part.host) return 0;
  const auto& parts = part.host->parts;
  return static_cast<int>(std::find(parts.begin(), parts.end(), &part) - parts.begin());
}

bool OnContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                    const btCollisionObjectWrapper* b, int, int) {
  const Part &partA = PartOf(a), &partB = PartOf(b);
  point.m_index0 = IndexInBody(partA);
  point.m_index1 = IndexInBody(partB);
  point.m_combinedFriction = std::sqrt(partA.collider.friction * partB.collider.friction);
  point.m_combinedRestitution = std::max(partA.collider.bounce, partB.collider.bounce);
  return true;
}

bool ShapesMeet(const btCollisionShape* a, const btCollisionShape* b) {
  return World::The().Meet(*static_cast<Part*>(a->getUserPointer()),
                           *static_cast<Part*>(b->getUserPointer()));
}

bool IsTrigger(const btCollisionObject& object) { return !object.hasContactResponse(); }

}  // namespace

/// Which pairs are looked at: triggers with everything, and whatever a moving body can bump into.
struct World::Filter : btOverlapFilterCallback {
  bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
    auto& one = *static_cast<btCollisionObject*>(a->m_clientObject);
    auto& two = *static_cast<btCollisionObject*>(b->m_clientObject);
    return IsTrigger(one) || IsTrigger(two) || !one.isStaticOrKinematicObject() ||
           !two.isStaticOrKinematicObject();
  }
};

World::World()
    : dispatcher_(&configuration_),
      dynamics_(&dispatcher_, &broadphase_, &solver_, &configuration_) {
  static Filter filter;
  broadphase_.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
  dispatcher_.setNearCallback(OnPair);
  gContactAddedCallback = OnContactAdded;
  gCompoundChildShapePairCallback = ShapesMeet;
  gCompoundCompoundChildShapePairCallback = ShapesMeet;
  gDeactivationTime = 0.5f;
  dynamics_.setForceUpdateAllAabbs(false);
  Reset();
}

World& World::The() {
  static World& world = *new World;  // outlives every component, static ones included
  return world;
}

void World::Reset() {
  gravity = {0, -9.81f, 0};
  std::fill(std::begin(meets), std::end(meets), Layer::Everything);
  ignored_.clear();
}

// ---- Keeping up with the objects ----------------------------------------------------------------

bool World::IsMover(const Collider& collider) { return As<CapsuleMover>(&collider) != nullptr; }

bool World::Meet(const Part& a, const Part& b) const {
  const Object &one = a.collider.Owner(), &two = b.collider.Owner();
  if (!a.collider.Alive() || !b.collider.Alive()) return false;
  if (!(meets[one.Layer()] & Layer::Mask(two.Layer()))) return false;
  if (!ignored_.empty()) {
    auto found = ignored_.find(KeyOf(a.collider, b.collider));
    if (found != ignored_.end() && found->second.first && found->second.second) return false;
  }
  // The parts of one thing leave each other alone.
  if (a.body || b.body) {
    if (a.body == b.body) return false;
  } else if (!IsMover(a.collider) && !IsMover(b.collider)) {
    return !one.IsInside(two) && !two.IsInside(one);
  }
  return !(IsMover(a.collider) && two.IsInside(one)) && !(IsMover(b.collider) && one.IsInside(two));
}

void World::IgnoreCollision(Collider& a, Collider& b, bool ignore) {
  std::erase_if(ignored_,
                [](const auto& entry) { return !entry.second.first || !entry.second.second; });
  if (ignore)
    ignored_[KeyOf(a, b)] = {a, b};
  else
    ignored_.erase(KeyOf(a, b));
  a.OnMoved();  // looks anew at what they touch
  b.OnMoved();
}

void World::Add(Collider& collider) {
  collider.inWorld_ = std::make_unique<Part>(collider);
  Changed(*collider.inWorld_);
}

void World::Remove(Collider& collider) {
  if (!collider.inWorld_) return;
  if (collider.inWorld_->waiting) std::erase(changedParts_, collider.inWorld_.get());
  Detach(*collider.inWorld_);
  collider.inWorld_.reset();
  // Whoever is told may remove more.
  auto ofIt = [&](const Touching& t) { return t.a == &collider || t.b == &collider; };
  for (;;) {
    auto found = std::ranges::find_if(touching_, ofIt);
    if (found == touching_.end()) return;
    Touching gone = *found;
    touching_.erase(found);
    if (gone.told) Tell(gone, Moment::End);
  }
}

void World::Add(Body& body) {
  body.inWorld_ = std::make_unique<Moving>(body);
  bodies_.push_back(body.inWorld_.get());
  Changed(*body.inWorld_);
  CollidersChanged(body);
}

void World::CollidersChanged(const Body& body) {
  for (Collider* collider : body.Owner().GetAllInChildren<Collider>(Search::All))
    if (Part* part = PartOf(*collider)) Changed(*part);
}

void World::Remove(Body& body) {
  if (!body.inWorld_) return;
  Moving& moving = *body.inWorld_;
  while (!moving.parts.empty()) Detach(*moving.parts.back());
  CollidersChanged(body);  // from now on they stand still
  if (moving.waiting) std::erase(changedBodies_, &moving);
  std::erase(bodies_, &moving);
  if (moving.rigid.getBroadphaseHandle()) dynamics_.removeRigidBody(&moving.rigid);
  body.inWorld_.reset();
}

void World::Changed(Part& part) {
  if (std::exchange(part.waiting, true)) return;
  changedParts_.push_back(&part);
}

void World::Changed(Moving& moving) {
  if (std::exchange(moving.waiting, true)) return;
  changedBodies_.push_back(&moving);
}

void World::UpdateChanged() {
  BetweenSteps& between = BetweenSteps::The();
  for (Part* part : changedParts_) {
    part->waiting = false;
    if (!part->collider.Alive()) continue;
    between.TakeBack(part->collider.Owner());
    Update(*part);
  }
  changedParts_.clear();
  for (Moving* moving : changedBodies_) {
    moving->waiting = false;
    if (!moving->body.Alive()) continue;
    between.TakeBack(moving->body.Owner());
    if (moving->regroup) Regroup(*moving);
    if (moving->placed) Place(*moving);
  }
  changedBodies_.clear();
  between.ShowAgain();
}

void World::Update(Part& part) {
  Collider& collider = part.collider;
  const Object& owner = collider.Owner();
  part.movedStep = step_;
  part.place =
      ToBullet(owner.ToWorld(collider.Center()), IsMover(collider) ? NoTurn : owner.Rotation());
  Body* body = nullptr;
  if (!IsMover(collider))
    for (const Object* object = &owner; object && !body; object = object->Parent()) {
      body = object->Get<Body>();
      if (body && !body->inWorld_) body = nullptr;
    }
  vec3 scale = owner.Scale();
  bool reshape = part.reshape || glm::distance(scale, part.scale) > 1e-5f;
  bool piece = body && !collider.trigger;
  if (reshape || part.host != (piece ? body->inWorld_.get() : nullptr) ||
      part.trigger != collider.trigger) {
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
  if (!part.shape) return;

  if (piece) {
    Moving& moving = *body->inWorld_;
    auto known = std::find(moving.parts.begin(), moving.parts.end(), &part);
    if (known == moving.parts.end()) {
      part.host = &moving;
      moving.parts.push_back(&part);
      moving.regroup = true;
    } else if (!moving.regroup) {
      // Moved by itself, not with its body?
      btTransform now = ToBullet(body->Owner().Position(), body->Owner().Rotation());
      now.setOrigin(now * moving.center);
      now = now.inverseTimes(part.place);
      const btTransform& was = moving.shape.getChildTransform(known - moving.parts.begin());
      constexpr float Noticed = 1e-3f;
      moving.regroup = now.getOrigin().distance(was.getOrigin()) > Noticed ||
                       std::abs(now.getRotation().dot(was.getRotation())) < 1 - Noticed * Noticed;
    }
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
    part.object->setWorldTransform(part.place);
    dynamics_.addCollisionObject(part.object.get());
  } else {
    if (!part.trigger) WakeNear(*part.object);
    part.object->setWorldTransform(part.place);
    part.object->setInterpolationWorldTransform(part.place);
    dynamics_.updateSingleAabb(part.object.get());
  }
  if (!part.trigger) WakeNear(*part.object);
}

void World::Detach(Part& part) {
  if (part.object) {
    if (!part.trigger) WakeNear(*part.object);
    dynamics_.removeCollisionObject(part.object.get());
    part.object.reset();
  }
  if (!part.host) return;
  Moving& moving = *std::exchange(part.host, nullptr);
  std::erase(moving.parts, &part);
  for (int i = moving.shape.getNumChildShapes(); i-- > 0;)
    if (moving.shape.getChildShape(i) == part.shape.get()) moving.shape.removeChildShapeByIndex(i);
  if (auto* proxy = moving.rigid.getBroadphaseHandle())
    broadphase_.getOverlappingPairCache()->cleanProxyFromPairs(proxy, &dispatcher_);
  moving.regroup = true;
  Changed(moving);
}

void World::WakeNear(const btCollisionObject& object) {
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
  rigid.setFlags(BT_DISABLE_WORLD_GRAVITY);
  rigid.setSleepingThresholds(0.2f, 0.35f);
}

/// Makes the body's shape and mass anew from its parts.
void World::Regroup(Moving& moving) {
  const Body& body = moving.body;
  moving.regroup = false;
  moving.mass = body.mass;
  moving.kinematic = body.kinematic;
  moving.centerOfMass = body.centerOfMass;

  btVector3 velocity = moving.rigid.getLinearVelocity(), spin = moving.rigid.getAngularVelocity();
  if (moving.rigid.getBroadphaseHandle()) dynamics_.removeRigidBody(&moving.rigid);
  while (moving.shape.getNumChildShapes()) moving.shape.removeChildShapeByIndex(0);

  const Object& owner = body.Owner();
  btTransform place = ToBullet(owner.Position(), owner.Rotation());
  btVector3 center(0, 0, 0);
  float volume = 0;
  for (Part* part : moving.parts) {
    btVector3 low, high;
    part->shape->getAabb(place.inverseTimes(part->place), low, high);
    btVector3 size = high - low;
    float share = size.x() * size.y() * size.z();
    center += (low + high) / 2 * share;
    volume += share;
  }
  if (volume > 0) center /= volume;
  if (body.centerOfMass) center = ToBullet(*body.centerOfMass * owner.Scale());
  for (Part* part : moving.parts) {
    btTransform at = place.inverseTimes(part->place);
    at.setOrigin(at.getOrigin() - center);
    moving.shape.addChildShape(at, part->shape.get());
  }
  if (center != moving.center) moving.placed = true;
  moving.center = center;

  float mass = body.kinematic ? 0 : std::max(body.mass, 1e-3f);
  btVector3 inertia(0, 0, 0);
  if (mass > 0) {
    bool one = moving.parts.size() == 1 && moving.parts[0]->shape->isConvex();
    if (one)
      moving.parts[0]->shape->calculateLocalInertia(mass, inertia);
    else if (!moving.parts.empty())
      moving.shape.calculateLocalInertia(mass, inertia);
    if (inertia.fuzzyZero()) inertia.setValue(mass, mass, mass);
  }
  bool released = !body.kinematic && moving.rigid.isKinematicObject();
  moving.rigid.setMassProps(mass, inertia);
  moving.rigid.updateInertiaTensor();
  int flags = btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK;
  if (body.kinematic) flags |= btCollisionObject::CF_KINEMATIC_OBJECT;
  moving.rigid.setCollisionFlags(flags);
  moving.rigid.setLinearVelocity(released ? btVector3(0, 0, 0) : velocity);
  moving.rigid.setAngularVelocity(released ? btVector3(0, 0, 0) : spin);

  moving.thinnest = INFINITY;
  for (Part* part : moving.parts) {
    btVector3 low, high;
    part->shape->getAabb(btTransform::getIdentity(), low, high);
    btVector3 half = (high - low) / 2;
    moving.thinnest = std::min(moving.thinnest, half[half.minAxis()]);
  }
  if (moving.placed) Place(moving);
  dynamics_.addRigidBody(&moving.rigid);
  moving.rigid.activate(true);
}

/// Puts the body where its object is.
void World::Place(Moving& moving) {
  moving.placed = false;
  const Object& owner = moving.body.Owner();
  btTransform place = ToBullet(owner.Position(), owner.Rotation());
  place.setOrigin(place * moving.center);
  moving.rigid.setWorldTransform(place);
  moving.rigid.setInterpolationWorldTransform(place);
  moving.rigid.activate(true);
  if (moving.rigid.getBroadphaseHandle()) dynamics_.updateSingleAabb(&moving.rigid);
}

void World::ApplyFields(Moving& moving) {
  const Body& body = moving.body;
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
    btTransform place = ToBullet(moving.targetPosition.value_or(owner.Position()),
                                 moving.targetRotation.value_or(owner.Rotation()));
    place.setOrigin(place * moving.center);
    rigid.setWorldTransform(place);
    // A kinematic body gets its speed from the way between the two.
    if (!body.kinematic) rigid.setInterpolationWorldTransform(place);
    rigid.activate(true);
    moving.targetPosition.reset();
    moving.targetRotation.reset();
    FollowBody(moving);
  }
  if (!rigid.isActive() || body.kinematic) return;
  auto free = [](const Axes& frozen) { return btVector3(!frozen.x, !frozen.y, !frozen.z); };
  rigid.setLinearFactor(free(body.frozenPosition));
  rigid.setAngularFactor(free(body.frozenRotation));
  rigid.setGravity(ToBullet(body.useGravity ? gravity : vec3(0)));
  rigid.setLinearVelocity(rigid.getLinearVelocity() * rigid.getLinearFactor() *
                          std::max(1 - body.drag * seconds, 0.0f));
  rigid.setAngularVelocity(rigid.getAngularVelocity() * rigid.getAngularFactor() *
                           std::max(1 - body.angularDrag * seconds, 0.0f));
  moving.velocity = rigid.getLinearVelocity();
  moving.spin = rigid.getAngularVelocity();
  moving.from = rigid.getWorldTransform().getOrigin();
}

/// Takes a body that was too fast to notice something thin back to where it would have hit it.
void World::StopAtSkipped(Moving& moving) {
  btTransform& now = moving.rigid.getWorldTransform();
  const btTransform from(btQuaternion::getIdentity(), moving.from);
  const btVector3 way = now.getOrigin() - moving.from;
  if (way.length2() <= moving.thinnest * moving.thinnest) return;
  btSphereShape core(moving.thinnest * 0.8f);
  btVector3 low, high;
  core.getAabb(btTransform::getIdentity(), low, high);
  float free = INFINITY;
  ForEachOnWay(moving.from, now.getOrigin(), low, high, [&](Part& part) {
    Strike strike;
    if (!part.trigger && part.host != &moving && Meet(part, *moving.parts.front()) &&
        SweepHits(core, from, way, *part.shape, part.place, strike))
      free = std::min(free, strike.distance);
  });
  if (free < INFINITY) now.setOrigin(moving.from + way.normalized() * free);
}

void World::FollowBody(Moving& moving) {
  btTransform place = moving.rigid.getWorldTransform();
  place.setOrigin(place * -moving.center);
  moving.writing = true;
  BetweenSteps::The().Move(moving.body.Owner(), FromBullet(place.getOrigin()),
                           FromBullet(place.getRotation()));
  moving.writing = false;
  dynamics_.updateSingleAabb(&moving.rigid);
}

void World::Step(float seconds) {
  if (seconds <= 0) return;
  for (Moving* moving : bodies_) ApplyFields(*moving);
  Update();
  ++step_;
  for (Moving* moving : bodies_) BeforeStep(*moving, seconds);
  before_.swap(touching_);
  touching_.clear();
  points_.clear();
  dynamics_.stepSimulation(seconds, 0);
  for (Moving* moving : bodies_) {
    if (!moving->rigid.isActive() || moving->kinematic || !moving->body.Alive()) continue;
    StopAtSkipped(*moving);
    FollowBody(*moving);
  }
  TellTouching();
}

}  // namespace engine
