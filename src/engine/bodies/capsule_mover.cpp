#include "engine/bodies/capsule_mover.h"

#include <array>

#include "engine/bodies/between_steps.h"
#include "engine/bodies/shapes.h"
#include "engine/bodies/world.h"
#include "engine/core/clock.h"

namespace engine {

REGISTER_COMPONENT(CapsuleMover)

namespace {

/// One thing that may be in the way: a face that is solid from its front, or a round shape.
/// Places count from where the capsule was at the start, where numbers are small.
struct Obstacle {
  Collider* collider;
  btVector3 low, high;  // the box around it
  btVector3 corners[3];
  btVector3 face;                        // normal of a face
  const btConvexShape* round = nullptr;  // none for faces
  btTransform place = btTransform::getIdentity();

  template <class Use>
  auto WithShape(const Use& use) const {
    return round ? use(*round) : use(Face(corners[0], corners[1], corners[2]));
  }
};

struct Hit {
  float fraction;
  vec3 normal, face, point;
  const Obstacle* obstacle;
};

/// What came of a move so far.
struct Outcome {
  vec3 moved{0};  // from the start
  bool grounded = false, hitSide = false, hitCeiling = false;
  vec3 groundNormal = Up;

  struct Contact {
    Collider* collider;
    vec3 point, normal;
  };
  std::array<Contact, 16> contacts;
  int contactCount = 0;
};

/// One move of one capsule, among all that is near.
class Walk {
 public:
  Walk(CapsuleMover& mover, vec3 delta);

  void PushOut();
  void Rise(float height);
  void Sideways(vec3 way, bool standing);
  void Land(float depth, bool standing);

  Outcome now;

 private:
  std::optional<Hit> Sweep(vec3 way) const;
  bool MayMeet(const Obstacle& obstacle, vec3 way, float skin) const;
  std::optional<Hit> Meets(const Obstacle& obstacle, vec3 way) const;
  void Slide(vec3 way, bool climb);
  bool StepUp(vec3 way, vec3 low);
  bool HasGroundBelow() const;
  void Note(const Hit& hit);
  float FeetAt(vec3 place) const { return place.y - middle_ - radius_; }
  btTransform Place() const {
    return btTransform(btQuaternion::getIdentity(), ToBullet(now.moved));
  }

  const CapsuleMover& mover_;
  const btCapsuleShape& capsule_;
  float radius_, middle_, walkable_;
  vec3 start_;
  static inline std::vector<Obstacle> obstacles_;  // kept between moves for its memory
};

vec3 Flat(vec3 v) { return Normalized({v.x, 0, v.z}); }

Walk::Walk(CapsuleMover& mover, vec3 delta)
    : mover_(mover),
      capsule_(static_cast<const btCapsuleShape&>(*World::PartOf(mover)->shape)),
      radius_(capsule_.getRadius()),
      middle_(capsule_.getHalfHeight()),
      walkable_(std::cos(glm::radians(mover.slopeLimit))),
      start_(FromBullet(World::PartOf(mover)->place.getOrigin())) {
  const World::Part& own = *World::PartOf(mover);
  float around = mover.stepOffset + 2 * mover.skin + 0.01f;
  btVector3 low, high, margin(around, around, around);
  BoxOnWay(capsule_, own.place, ToBullet(delta), low, high);
  low -= margin;
  high += margin;

  obstacles_.clear();
  World::The().ForEachNear(low, high, [&](World::Part& part) {
    if (&part == &own || part.trigger || !part.shape || !World::The().Meet(own, part)) return;
    btTransform place = part.place;
    place.setOrigin(place.getOrigin() - ToBullet(start_));
    Obstacle obstacle;
    obstacle.collider = &part.collider;
    auto addFace = [&](const btVector3& a, const btVector3& b, const btVector3& c) {
      btVector3(&corners)[3] = obstacle.corners;
      corners[0] = place * a;
      corners[1] = place * b;
      corners[2] = place * c;
      btVector3 normal = (corners[1] - corners[0]).cross(corners[2] - corners[0]);
      if (normal.length2() < 1e-12f) return;
      obstacle.face = normal.normalized();
      obstacle.low = obstacle.high = corners[0];
      for (const btVector3& corner : corners) {
        obstacle.low.setMin(corner);
        obstacle.high.setMax(corner);
      }
      obstacles_.push_back(obstacle);
    };
    if (auto* box = dynamic_cast<const btBoxShape*>(part.shape.get())) {
      btVector3 half = box->getHalfExtentsWithMargin();
      for (int axis = 0; axis < 3; ++axis)
        for (float side : {-1.0f, 1.0f}) {
          btVector3 corners[4];
          int u = (axis + 1) % 3, v = (axis + 2) % 3;
          for (int i = 0; i < 4; ++i) {
            corners[i][axis] = half[axis] * side;
            corners[i][u] = (i == 1 || i == 2 ? half[u] : -half[u]) * side;
            corners[i][v] = i >= 2 ? half[v] : -half[v];
          }
          addFace(corners[0], corners[1], corners[2]);
          addFace(corners[0], corners[2], corners[3]);
        }
    } else if (part.shape->isConvex()) {
      obstacle.round = static_cast<const btConvexShape*>(part.shape.get());
      obstacle.place = place;
      obstacle.round->getAabb(place, obstacle.low, obstacle.high);
      obstacles_.push_back(obstacle);
    } else {
      btVector3 nearLow, nearHigh;
      btTransformAabb(
          (high - low) / 2, 0,
          part.place.inverseTimes(btTransform(btQuaternion::getIdentity(), (low + high) / 2)),
          nearLow, nearHigh);
      ForEachTriangle(static_cast<const btConcaveShape&>(*part.shape), nearLow, nearHigh, addFace);
    }
  });
}

/// Quickly rules out most of what is not in the way, and faces seen from behind.
bool Walk::MayMeet(const Obstacle& obstacle, vec3 way, float skin) const {
  const vec3 reach = vec3(radius_, radius_ + middle_, radius_) + skin;
  const vec3 low = now.moved + glm::min(way, vec3(0)) - reach;
  const vec3 high = now.moved + glm::max(way, vec3(0)) + reach;
  if (!TestAabbAgainstAabb2(ToBullet(low), ToBullet(high), obstacle.low, obstacle.high))
    return false;
  if (obstacle.round) return true;
  const btVector3& face = obstacle.face;
  float approach = std::max(-ToBullet(way).dot(face), 0.0f);
  float height = (ToBullet(now.moved) - obstacle.corners[0]).dot(face);
  return height > 0 && height - radius_ - middle_ * std::abs(face.y()) - skin <= approach;
}

std::optional<Hit> Walk::Meets(const Obstacle& obstacle, vec3 way) const {
  const btVector3 motion = ToBullet(way), &face = obstacle.face;
  if (!MayMeet(obstacle, way, mover_.skin)) return {};
  if (!obstacle.round && motion.dot(face) >= -1e-5f * motion.length()) return {};
  Gap gap;
  float fraction;
  bool meets = obstacle.WithShape([&](const btConvexShape& shape) {
    return MeetsOnWay(capsule_, Place(), motion, shape, obstacle.place, mover_.skin, fraction, gap);
  });
  if (!meets) return {};
  if (!obstacle.round && gap.normal.dot(face) > 0.999f) gap.normal = face;
  vec3 normal = FromBullet(gap.normal);
  return Hit{fraction, normal, obstacle.round ? normal : FromBullet(face), FromBullet(gap.point),
             &obstacle};
}

/// The first thing on the way; of several at once, the one with the flattest ground.
std::optional<Hit> Walk::Sweep(vec3 way) const {
  std::optional<Hit> first;
  float length = glm::length(way);
  if (length < 1e-6f) return first;
  const float same = 1e-3f / length;
  for (const Obstacle& obstacle : obstacles_) {
    auto hit = Meets(obstacle, way);
    if (!hit) continue;
    float later = first ? hit->fraction - first->fraction : -1;
    float flatter = first ? hit->face.y - first->face.y : 0;
    if (later < -same || (later < same && (flatter > 0.01f || (flatter > -0.01f && later < 0))))
      first = hit;
  }
  return first;
}

void Walk::Note(const Hit& hit) {
  for (int i = 0; i < now.contactCount; ++i)
    if (now.contacts[i].collider == hit.obstacle->collider) return;
  if (now.contactCount < static_cast<int>(now.contacts.size()))
    now.contacts[now.contactCount++] = {hit.obstacle->collider, hit.point + start_, hit.normal};
}

/// Leaves what has come too near, or was there before.
void Walk::PushOut() {
  for (int tries = 0; tries < 4; ++tries) {
    float deepest = -mover_.skin / 2;
    vec3 push{0};
    for (const Obstacle& obstacle : obstacles_) {
      if (!MayMeet(obstacle, vec3(0), -deepest)) continue;
      Gap gap = obstacle.WithShape([&](const btConvexShape& shape) {
        return GapBetween(capsule_, Place(), shape, obstacle.place);
      });
      if (!obstacle.round && gap.normal.dot(obstacle.face) <= 0) continue;
      if (-gap.distance <= deepest) continue;
      deepest = -gap.distance;
      push = FromBullet(gap.normal) * (mover_.skin - gap.distance);
    }
    if (push == vec3(0)) return;
    now.moved += push;
  }
}

void Walk::Rise(float height) {
  vec3 way{0, height, 0};
  for (int i = 0; i < 4; ++i) {
    auto hit = Sweep(way);
    if (!hit) {
      now.moved += way;
      return;
    }
    now.moved += way * hit->fraction;
    Note(*hit);
    if (hit->normal.y < -0.7f) {
      now.hitCeiling = true;
      return;
    }
    way *= 1 - hit->fraction;  // glances off an edge
    way -= hit->normal * glm::dot(way, hit->normal);
  }
}

void Walk::Slide(vec3 way, bool climb) {
  vec3 wall{0};
  for (int i = 0; i < 5; ++i) {
    auto hit = Sweep(way);
    if (!hit) {
      now.moved += way;
      return;
    }
    now.moved += way * hit->fraction;
    Note(*hit);
    way *= 1 - hit->fraction;
    if (climb && hit->normal.y >= walkable_) {
      // Up a slope at the same speed along the ground.
      way.y = -(way.x * hit->normal.x + way.z * hit->normal.z) / hit->normal.y;
      continue;
    }
    now.hitSide = true;
    vec3 normal = Flat(hit->normal);
    if (normal == vec3(0)) return;
    way.y = 0;
    way -= normal * std::min(glm::dot(way, normal), 0.0f);
    if (glm::dot(way, wall) < -1e-5f) return;  // a corner
    wall = normal;
  }
}

/// Tries the way from a step higher. False if that leads no further than `low`.
bool Walk::StepUp(vec3 way, vec3 low) {
  const vec3 before = now.moved;
  Rise(mover_.stepOffset);
  now.hitCeiling = false;
  float risen = now.moved.y - before.y;
  Slide(way, false);
  if (glm::dot(now.moved - low, way) <= 1e-4f * glm::length(way)) return false;
  auto ground = Sweep({0, -risen, 0});
  if (!ground || ground->face.y < walkable_) return false;
  if (ground->point.y > FeetAt(before) + mover_.stepOffset) return false;
  now.moved.y -= risen * ground->fraction;
  return true;
}

void Walk::Sideways(vec3 way, bool standing) {
  const Outcome before = now;
  Slide(way, true);
  if (!now.hitSide || !standing) return;
  const Outcome low = std::exchange(now, before);
  if (!StepUp(way, low.moved)) now = low;
}

/// Something to stand on is under the middle, no lower than a step.
bool Walk::HasGroundBelow() const {
  btVector3 from = ToBullet(now.moved);
  float lowest = FeetAt(now.moved) - mover_.stepOffset - mover_.skin;
  for (const Obstacle& obstacle : obstacles_) {
    if (obstacle.round || obstacle.face.y() < walkable_) continue;
    const btVector3* c = obstacle.corners;
    float height = (from - c[0]).dot(obstacle.face) / obstacle.face.y();
    btVector3 below = from - btVector3(0, height, 0);
    if (height < 0 || below.y() < lowest) continue;
    bool inside = true;
    for (int i = 0; i < 3; ++i)
      inside &= (c[(i + 1) % 3] - c[i]).cross(below - c[i]).dot(obstacle.face) >= -1e-4f;
    if (inside) return true;
  }
  return false;
}

void Walk::Land(float depth, bool standing) {
  // Who stood follows the ground down a step; others only notice the ground they touch.
  float follow = std::max(depth, standing ? mover_.stepOffset : 2 * mover_.skin);
  vec3 way{0, -follow, 0};
  for (int i = 0; i < 4; ++i) {
    auto hit = Sweep(way);
    bool ground =
        hit && hit->face.y >= walkable_ && (hit->normal.y >= walkable_ || HasGroundBelow());
    if (ground) {
      now.moved += way * hit->fraction;
      now.grounded = true;
      now.groundNormal = hit->normal.y >= walkable_ ? hit->normal : hit->face;
      Note(*hit);
      return;
    }
    if (i == 0) {
      // No ground to follow: falls as far as was asked.
      if (depth <= 0) return;
      if (hit) hit->fraction = std::min(hit->fraction * follow / depth, 1.0f);
      way.y = -depth;
    }
    if (!hit || hit->fraction >= 1) {
      now.moved += way;
      return;
    }
    now.moved += way * hit->fraction;
    Note(*hit);
    way *= 1 - hit->fraction;
    way -= hit->normal * glm::dot(way, hit->normal);
  }
}
}  // namespace

void CapsuleMover::Move(vec3 delta) {
  if (auto size = vec2(radius, height); size != size_) {
    size_ = size;
    Changed();
  }
  World::The().Update();
  const World::Part* part = World::PartOf(*this);
  if (!part || !part->shape || !Alive()) return;

  Walk walk(*this, delta);
  walk.PushOut();
  if (delta.y > 0) walk.Rise(delta.y);
  walk.Sideways({delta.x, 0, delta.z}, grounded_ && delta.y <= 0);
  if (delta.y <= 0) walk.Land(-delta.y, grounded_);

  const Outcome& now = walk.now;
  grounded_ = now.grounded;
  groundNormal_ = now.groundNormal;
  hitSide_ = now.hitSide;
  hitCeiling_ = now.hitCeiling;
  BetweenSteps::The().Move(Owner(), Owner().Position() + now.moved, Owner().Rotation());
  if (touched.Empty()) return;
  for (int i = 0; i < now.contactCount; ++i) {
    const auto& contact = now.contacts[i];
    if (contact.collider->Alive())
      touched(
          {contact.collider, contact.collider->GetBody(), contact.point, contact.normal, delta});
  }
}

bool CapsuleMover::SimpleMove(vec3 velocity) {
  float seconds = Clock::Delta();
  fallSpeed_ = grounded_ ? 0 : fallSpeed_;
  fallSpeed_ += Physics::Gravity().y * seconds;
  Move(vec3(velocity.x, fallSpeed_, velocity.z) * seconds);
  return grounded_;
}

}  // namespace engine
