// Who touches whom, and telling them.
#include <array>

#include "engine/bodies/world.h"
#include "engine/core/loop.h"

namespace engine {

namespace {
using Part = World::Part;
using Moving = World::Moving;

const Part& PartAt(const btCollisionObject* object, int index) {
  if (!btRigidBody::upcast(object)) return *static_cast<Part*>(object->getUserPointer());
  return *static_cast<Moving*>(object->getUserPointer())->parts[index];
}

/// Speed at a place of a body, as it was before the step.
btVector3 SpeedAt(const btCollisionObject* object, const btVector3& point) {
  if (!btRigidBody::upcast(object)) return {0, 0, 0};
  auto& moving = *static_cast<Moving*>(object->getUserPointer());
  return moving.velocity + moving.spin.cross(point - object->getWorldTransform().getOrigin());
}
}  // namespace

void World::OnPair(btBroadphasePair& pair, btCollisionDispatcher& dispatcher,
                   const btDispatcherInfo& info) {
  auto& a = *static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject);
  auto& b = *static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
  if (a.hasContactResponse() && b.hasContactResponse())
    return btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
  World& world = The();
  ForEachPart(a, [&](Part& one) {
    ForEachPart(b, [&](Part& two) {
      if (!world.Meet(one, two)) return;
      std::uint64_t key = KeyOf(one.collider, two.collider);
      bool still = std::max(one.movedStep, two.movedStep) + 1 < world.step_;
      if (still ? world.WasTouching(key) : Overlap(one, two))
        world.touching_.push_back({key, &one.collider, &two.collider, one.body, two.body});
    });
  });
}

bool World::WasTouching(std::uint64_t key) const {
  auto found = std::ranges::lower_bound(before_, key, {}, &Touching::key);
  return found != before_.end() && found->key == key;
}

void World::AddContact(btPersistentManifold& manifold) {
  if (!manifold.getNumContacts()) return;
  const btCollisionObject *objectA = manifold.getBody0(), *objectB = manifold.getBody1();
  const btManifoldPoint& first = manifold.getContactPoint(0);
  const Part &a = PartAt(objectA, first.m_index0), &b = PartAt(objectB, first.m_index1);
  if (!Meet(a, b)) {  // any more
    manifold.clearManifold();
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
    impulse += point.m_normalWorldOnB * point.getAppliedImpulse();
    points_.push_back({FromBullet(point.m_positionWorldOnB), FromBullet(point.m_normalWorldOnB)});
  }
  // Things at rest hover a little; those that met stay met.
  constexpr float Near = 0.005f;
  if (nearest > Near && !WasTouching(touching.key)) {
    points_.resize(touching.firstPoint);
    return;
  }
  touching.pointCount = manifold.getNumContacts();
  touching.impulse = FromBullet(impulse);
  touching.velocity = FromBullet(SpeedAt(objectB, first.m_positionWorldOnB) -
                                 SpeedAt(objectA, first.m_positionWorldOnB));
  touching_.push_back(touching);
}

/// Sorts the list, and makes one of those that are about the same two.
void World::JoinTouching() {
  std::ranges::sort(touching_, {}, &Touching::key);
  std::size_t kept = 0;
  for (std::size_t i = 0; i < touching_.size(); ++i) {
    const Touching next = touching_[i];
    if (!kept || touching_[kept - 1].key != next.key) {
      touching_[kept++] = next;
      continue;
    }
    Touching& same = touching_[kept - 1];
    auto copy = [&](const Touching& from) {
      for (std::uint32_t p = 0; p < from.pointCount; ++p)
        points_.push_back(ContactPoint(points_[from.firstPoint + p]));
    };
    auto firstPoint = static_cast<std::uint32_t>(points_.size());
    copy(same);
    copy(next);
    same.firstPoint = firstPoint;
    same.pointCount += next.pointCount;
    same.impulse += next.impulse * (same.a == next.a ? 1.0f : -1.0f);
  }
  touching_.resize(kept);
}

void World::TellTouching() {
  for (int i = 0; i < dispatcher_.getNumManifolds(); ++i)
    AddContact(*dispatcher_.getManifoldByIndexInternal(i));
  JoinTouching();
  for (Touching& now : touching_) {
    auto was = std::ranges::lower_bound(before_, now.key, {}, &Touching::key);
    now.told = was != before_.end() && was->key == now.key && was->told;
  }

  // Whoever is told may destroy, move and switch off everything, which shortens `touching_`.
  telling_ = touching_;
  for (const Touching& was : before_)
    if (was.told && !std::ranges::binary_search(telling_, was.key, {}, &Touching::key))
      Tell(was, Moment::End);
  for (const Touching& now : telling_) {
    auto kept = std::ranges::lower_bound(touching_, now.key, {}, &Touching::key);
    if (kept == touching_.end() || kept->key != now.key) continue;
    if (!now.a->Alive() || !now.b->Alive()) continue;
    kept->told = true;
    Tell(now, now.told ? Moment::Stay : Moment::Begin);
  }
}

void World::Tell(const Touching& touching, Moment moment) {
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
  auto tellObject = [&](Object& object, const Contact& contact) {
    for (std::size_t i = 0; i < object.Components().size(); ++i) {
      Component& component = *object.Components()[i];
      if (component.Alive())
        Guarded([&] { call(component, contact); }, component.GetType().fullName.c_str());
    }
  };
  auto tellSide = [&](Collider& own, const Ref<Body>& body, Collider& other, float side) {
    std::array<ContactPoint, 3 * MANIFOLD_CACHE_SIZE> points;
    std::size_t count = 0;
    Contact contact{own, other, {}, {}, {}};
    if (moment != Moment::End) {
      for (; count < std::min<std::size_t>(touching.pointCount, points.size()); ++count) {
        const ContactPoint& point = points_[touching.firstPoint + count];
        points[count] = {point.position, point.normal * side};
      }
      contact.points = {points.data(), count};
      contact.velocity = touching.velocity * side;
      contact.impulse = touching.impulse * side;
    }
    tellObject(own.Owner(), contact);
    if (body && &body->Owner() != &own.Owner()) tellObject(body->Owner(), contact);
  };
  tellSide(*touching.a, touching.bodyA, *touching.b, 1);
  tellSide(*touching.b, touching.bodyB, *touching.a, -1);
}

}  // namespace engine
