// Finds the colliders that touch each other, and calls the contact and trigger callbacks.
#include <array>

#include "engine/bodies/world.h"
#include "engine/core/loop.h"

namespace engine {

namespace {
using Part = World::Part;
using Moving = World::Moving;

const Part& PartAt(const btCollisionObject* object, int index) {
  // A collider outside a compound shape has its own collision object, whose user pointer is the
  // Part. A rigid body's user pointer is its Moving, so there the part is found by the index that
  // OnContactAdded stored in the contact point.
  if (!btRigidBody::upcast(object)) return *static_cast<Part*>(object->getUserPointer());
  return *static_cast<Moving*>(object->getUserPointer())->parts[index];
}

/// The velocity of a point on a body, as it was before the physics step.
btVector3 VelocityAt(const btCollisionObject* object, const btVector3& point) {
  if (!btRigidBody::upcast(object)) return {0, 0, 0};
  auto& moving = *static_cast<Moving*>(object->getUserPointer());
  // BeforeStep saved these speeds, because the solver has already changed the rigid body's own by
  // the time contacts are read. A spin of 2 about y moves a point 3 units along x from the centre
  // at -6 along z.
  return moving.velocity + moving.spin.cross(point - object->getWorldTransform().getOrigin());
}
}  // namespace

void World::OnPair(btBroadphasePair& pair, btCollisionDispatcher& dispatcher,
                   const btDispatcherInfo& info) {
  auto& a = *static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject);
  auto& b = *static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
  // Bullet handles pairs in which both objects respond to contact. A pair with a trigger is tested
  // below, part by part, and yields entries without contact points.
  if (a.hasContactResponse() && b.hasContactResponse())
    return btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
  World& world = The();
  ForEachPart(a, [&](Part& partA) {
    ForEachPart(b, [&](Part& partB) {
      if (!world.CanCollide(partA, partB)) return;
      std::uint64_t key = KeyOf(partA.collider, partB.collider);
      // If neither part has moved, the answer of the step before is reused instead of testing the
      // shapes. With step_ at 9, parts last updated at 7 count as unmoved, but one updated at 8 is
      // tested again.
      bool unmoved = std::max(partA.movedStep, partB.movedStep) + 1 < world.step_;
      if (unmoved ? world.WasTouching(key) : Overlap(partA, partB))
        world.touching_.push_back({key, &partA.collider, &partB.collider, partA.body, partB.body});
    });
  });
}

bool World::WasTouching(std::uint64_t key) const {
  // The search needs `before_` sorted by key. MergeTouching sorted it before Step swapped the
  // lists, and erasing entries keeps the order.
  auto found = std::ranges::lower_bound(before_, key, {}, &Touching::key);
  return found != before_.end() && found->key == key;
}

void World::AddContact(btPersistentManifold& manifold) {
  if (!manifold.getNumContacts()) return;
  const btCollisionObject *objectA = manifold.getBody0(), *objectB = manifold.getBody1();
  const btManifoldPoint& first = manifold.getContactPoint(0);
  // The first point decides which two colliders the whole manifold is credited to.
  const Part &a = PartAt(objectA, first.m_index0), &b = PartAt(objectB, first.m_index1);
  if (!CanCollide(a, b)) {  // a callback may have changed their layers, for instance
    manifold.clearManifold();
    // Bodies that rested on this contact have to wake, or they would stay asleep without support.
    objectA->activate();
    objectB->activate();
    return;
  }
  Touching touching{KeyOf(a.collider, b.collider), &a.collider, &b.collider, a.body, b.body};
  touching.trigger = false;
  touching.firstPoint = static_cast<std::uint32_t>(points_.size());
  float nearest = INFINITY;
  btVector3 impulse(0, 0, 0);
  for (int i = 0; i < manifold.getNumContacts(); ++i) {
    const btManifoldPoint& point = manifold.getContactPoint(i);
    nearest = std::min(nearest, point.getDistance());
    // The normal points from B towards A, so the sum is the impulse on A. Report negates it for B.
    impulse += point.m_normalWorldOnB * point.getAppliedImpulse();
    points_.push_back({FromBullet(point.m_positionWorldOnB), FromBullet(point.m_normalWorldOnB)});
  }
  // Bullet also reports colliders that are still a little apart. If they are more than this many
  // units apart, they count as touching only if they touched before, because bodies at rest hover a
  // little.
  constexpr float MaxGap = 0.005f;
  // With a gap of 0.008, a new pair is dropped and its points are cut off the shared list again,
  // but a pair that touched in the last step is kept.
  if (nearest > MaxGap && !WasTouching(touching.key)) {
    points_.resize(touching.firstPoint);
    return;
  }
  touching.pointCount = manifold.getNumContacts();
  touching.impulse = FromBullet(impulse);
  touching.velocity = FromBullet(VelocityAt(objectB, first.m_positionWorldOnB) -
                                 VelocityAt(objectA, first.m_positionWorldOnB));
  touching_.push_back(touching);
}

/// Sorts the list by key, and merges the entries of the same two colliders.
void World::MergeTouching() {
  std::ranges::sort(touching_, {}, &Touching::key);
  std::size_t kept = 0;
  for (std::size_t i = 0; i < touching_.size(); ++i) {
    const Touching next = touching_[i];
    // Sorting has put equal keys next to each other, so a duplicate can only belong to the last
    // entry kept.
    if (!kept || touching_[kept - 1].key != next.key) {
      touching_[kept++] = next;
      continue;
    }
    Touching& merged = touching_[kept - 1];
    auto copy = [&](const Touching& from) {
      for (std::uint32_t p = 0; p < from.pointCount; ++p)
        points_.push_back(ContactPoint(points_[from.firstPoint + p]));
    };
    // An entry refers to a single run of points, so both runs are copied to the end. With 2 points
    // at 0, 3 at 5 and a list of 8, the merged entry starts at 8 and has 5.
    auto firstPoint = static_cast<std::uint32_t>(points_.size());
    copy(merged);
    copy(next);
    merged.firstPoint = firstPoint;
    merged.pointCount += next.pointCount;
    // The two entries may name the colliders in opposite order, which turns the impulse around.
    merged.impulse += next.impulse * (merged.a == next.a ? 1.0f : -1.0f);
  }
  touching_.resize(kept);
}

void World::ReportTouching() {
  for (int i = 0; i < dispatcher_.getNumManifolds(); ++i)
    AddContact(*dispatcher_.getManifoldByIndexInternal(i));
  MergeTouching();
  for (Touching& now : touching_) {
    auto before = std::ranges::lower_bound(before_, now.key, {}, &Touching::key);
    now.reported = before != before_.end() && before->key == now.key && before->reported;
  }

  // The callbacks may destroy, move or disable any collider, which removes entries from
  // `touching_`. So this iterates over a copy.
  reporting_ = touching_;
  for (const Touching& before : before_)
    if (before.reported && !std::ranges::binary_search(reporting_, before.key, {}, &Touching::key))
      Report(before, Moment::End);
  for (const Touching& now : reporting_) {
    auto kept = std::ranges::lower_bound(touching_, now.key, {}, &Touching::key);
    if (kept == touching_.end() || kept->key != now.key) continue;
    if (!now.a->Alive() || !now.b->Alive()) continue;
    // Set before the callback runs, so that Remove reports the end if the callback removes one of
    // the two colliders.
    kept->reported = true;
    Report(now, now.reported ? Moment::Stay : Moment::Begin);
  }
}

void World::Report(const Touching& touching, Moment moment) {
  auto call = [&](Component& component, const Contact& contact) {
    if (touching.trigger) {
      if (moment == Moment::Begin) component.OnTriggerBegin(contact.other);
      if (moment == Moment::Stay) component.OnTriggerStay(contact.other);
      if (moment == Moment::End) component.OnTriggerEnd(contact.other);
    } else {
      if (moment == Moment::Begin) component.OnContactBegin(contact);
      if (moment == Moment::Stay) component.OnContactStay(contact);
      if (moment == Moment::End) component.OnContactEnd(contact);
    }
  };
  auto callObject = [&](Object& object, const Contact& contact) {
    // The size is read again in each round, because a callback may add or remove components.
    for (std::size_t i = 0; i < object.Components().size(); ++i) {
      Component& component = *object.Components()[i];
      if (component.Alive())
        Guarded([&] { call(component, contact); }, component.GetType().fullName.c_str());
    }
  };
  auto reportTo = [&](Collider& own, const Ref<Body>& body, Collider& other, float side) {
    std::array<ContactPoint, 3 * MANIFOLD_CACHE_SIZE> points;
    std::size_t count = 0;
    Contact contact{own, other, {}, {}, {}};
    // An ended pair gets no points, because its firstPoint may refer to a list that Step has since
    // cleared and refilled.
    if (moment != Moment::End) {
      for (; count < std::min<std::size_t>(touching.pointCount, points.size()); ++count) {
        const ContactPoint& point = points_[touching.firstPoint + count];
        points[count] = {point.position, point.normal * side};
      }
      contact.points = {points.data(), count};
      contact.velocity = touching.velocity * side;
      contact.impulse = touching.impulse * side;
    }
    callObject(own.Owner(), contact);
    if (body && &body->Owner() != &own.Owner()) callObject(body->Owner(), contact);
  };
  reportTo(*touching.a, touching.bodyA, *touching.b, 1);
  reportTo(*touching.b, touching.bodyB, *touching.a, -1);
}

}  // namespace engine
