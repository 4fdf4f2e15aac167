#include "engine/bodies/capsule_mover.h"

#include <array>

#include "engine/bodies/shapes.h"
#include "engine/bodies/step_interpolation.h"
#include "engine/bodies/world.h"
#include "engine/core/clock.h"

namespace engine {

REGISTER_COMPONENT(CapsuleMover)

namespace {

/// An obstacle near the capsule: a triangle that blocks only from its front, or a convex shape.
/// Positions are relative to where the capsule started, so that the numbers are small.
struct Obstacle {
  Collider* collider;
  btVector3 low, high;  // the bounding box
  btVector3 corners[3];
  btVector3 face;                         // the normal of the triangle
  const btConvexShape* convex = nullptr;  // null for a triangle
  btTransform pose = btTransform::getIdentity();
  bool jams = false;  // it has pushed the capsule against another obstacle

  template <class Use>
  auto WithShape(const Use& use) const {
    return convex ? use(*convex) : use(Face(corners[0], corners[1], corners[2]));
  }
};

struct Hit {
  float fraction;
  vec3 normal, face, point;
  const Obstacle* obstacle;
};

/// The result of a move so far.
struct MoveResult {
  vec3 moved{0};  // the capsule's offset from its start
  bool grounded = false, hitSide = false, hitCeiling = false;
  vec3 groundNormal = Up;

  struct Contact {
    Collider* collider;
    vec3 point, normal;
  };
  std::array<Contact, 16> contacts;
  int contactCount = 0;
};

/// One call of CapsuleMover::Move: it collects the obstacles near the path, and then moves the
/// capsule in several steps.
class Walk {
 public:
  Walk(CapsuleMover& mover, vec3 delta);

  void PushOut();
  void MoveUp(float height);
  void MoveHorizontally(vec3 delta, bool standing);
  void MoveDown(float depth, bool standing);

  MoveResult now;

 private:
  std::optional<Hit> Sweep(vec3 delta) const;
  bool MayHit(const Obstacle& obstacle, vec3 delta, float skin) const;
  std::optional<Hit> Hits(const Obstacle& obstacle, vec3 delta) const;
  void Slide(vec3 delta, bool climb);
  bool StepUp(vec3 delta, vec3 withoutStep);
  bool HasGroundBelow() const;
  void AddContact(const Hit& hit);
  /// The height of the capsule's lowest point when it has moved by `offset`.
  float FeetAt(vec3 offset) const { return offset.y - middle_ - radius_; }
  btTransform Pose() const { return btTransform(btQuaternion::getIdentity(), ToBullet(now.moved)); }

  const CapsuleMover& mover_;
  const btCapsuleShape& capsule_;
  float radius_, middle_;  // the radius, and half the length of the straight part
  float walkable_;         // the smallest y of the normal of ground that the capsule can stand on
  vec3 start_;
  static inline std::vector<Obstacle> obstacles_;  // static to reuse its memory
};

vec3 Flat(vec3 v) { return Normalized({v.x, 0, v.z}); }

Walk::Walk(CapsuleMover& mover, vec3 delta)
    : mover_(mover),
      capsule_(static_cast<const btCapsuleShape&>(*World::PartOf(mover)->shape)),
      radius_(capsule_.getRadius()),
      middle_(capsule_.getHalfHeight()),
      walkable_(std::cos(glm::radians(mover.slopeLimit))),
      start_(FromBullet(World::PartOf(mover)->pose.getOrigin())) {
  const World::Part& own = *World::PartOf(mover);
  float margin = std::max(mover.stepOffset, radius_) + 2 * mover.skin + 0.01f;
  btVector3 low, high, margins(margin, margin, margin);
  SweptBounds(capsule_, own.pose, ToBullet(delta), low, high);
  low -= margins;
  high += margins;

  obstacles_.clear();
  World::The().ForEachNear(low, high, [&](World::Part& part) {
    if (&part == &own || part.trigger || !part.shape || !World::The().CanCollide(own, part)) return;
    btTransform pose = part.pose;
    pose.setOrigin(pose.getOrigin() - ToBullet(start_));
    Obstacle obstacle;
    obstacle.collider = &part.collider;
    auto addFace = [&](const btVector3& a, const btVector3& b, const btVector3& c) {
      btVector3(&corners)[3] = obstacle.corners;
      corners[0] = pose * a;
      corners[1] = pose * b;
      corners[2] = pose * c;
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
      obstacle.convex = static_cast<const btConvexShape*>(part.shape.get());
      obstacle.pose = pose;
      obstacle.convex->getAabb(pose, obstacle.low, obstacle.high);
      obstacles_.push_back(obstacle);
    } else {
      btVector3 nearLow, nearHigh;
      btTransformAabb(
          (high - low) / 2, 0,
          part.pose.inverseTimes(btTransform(btQuaternion::getIdentity(), (low + high) / 2)),
          nearLow, nearHigh);
      ForEachTriangle(static_cast<const btConcaveShape&>(*part.shape), nearLow, nearHigh, addFace);
    }
  });
}

/// A quick test that rules out most obstacles that aren't in the way, and triangles that face away.
bool Walk::MayHit(const Obstacle& obstacle, vec3 delta, float skin) const {
  const vec3 reach = vec3(radius_, radius_ + middle_, radius_) + skin;
  const vec3 low = now.moved + glm::min(delta, vec3(0)) - reach;
  const vec3 high = now.moved + glm::max(delta, vec3(0)) + reach;
  if (!TestAabbAgainstAabb2(ToBullet(low), ToBullet(high), obstacle.low, obstacle.high))
    return false;
  if (obstacle.convex) return true;
  const btVector3& face = obstacle.face;
  float approach = std::max(-ToBullet(delta).dot(face), 0.0f);
  float height = (ToBullet(now.moved) - obstacle.corners[0]).dot(face);
  return height > 0 && height - radius_ - middle_ * std::abs(face.y()) - skin <= approach;
}

std::optional<Hit> Walk::Hits(const Obstacle& obstacle, vec3 delta) const {
  const btVector3 motion = ToBullet(delta), &face = obstacle.face;
  if (!MayHit(obstacle, delta, mover_.skin)) return {};
  if (!obstacle.convex && motion.dot(face) >= -1e-5f * motion.length()) return {};
  Gap gap;
  float fraction;
  bool hits = obstacle.WithShape([&](const btConvexShape& shape) {
    return SweepConvex(capsule_, Pose(), motion, shape, obstacle.pose, mover_.skin, fraction, gap);
  });
  if (!hits) return {};
  if (!obstacle.convex && gap.normal.dot(face) > 0.999f) gap.normal = face;
  vec3 normal = FromBullet(gap.normal);
  return Hit{fraction, normal, obstacle.convex ? normal : FromBullet(face), FromBullet(gap.point),
             &obstacle};
}

/// Finds the first obstacle on the way; of several at the same distance, the one with the flattest
/// surface.
std::optional<Hit> Walk::Sweep(vec3 delta) const {
  std::optional<Hit> first;
  float length = glm::length(delta);
  if (length < 1e-6f) return first;
  // Obstacles count as equally far away if their distances differ by less than 0.001 units. This is
  // that length as a fraction of the way.
  const float tolerance = 1e-3f / length;
  for (const Obstacle& obstacle : obstacles_) {
    auto hit = Hits(obstacle, delta);
    if (!hit) continue;
    float later = first ? hit->fraction - first->fraction : -1;
    float flatter = first ? hit->face.y - first->face.y : 0;
    if (later < -tolerance ||
        (later < tolerance && (flatter > 0.01f || (flatter > -0.01f && later < 0))))
      first = hit;
  }
  return first;
}

void Walk::AddContact(const Hit& hit) {
  for (int i = 0; i < now.contactCount; ++i)
    if (now.contacts[i].collider == hit.obstacle->collider) return;
  if (now.contactCount < static_cast<int>(now.contacts.size()))
    now.contacts[now.contactCount++] = {hit.obstacle->collider, hit.point + start_, hit.normal};
}

/// Pushes the capsule out of obstacles that it overlaps or is too close to, but not into others.
/// A capsule between a creature and a wall stays in the creature, because nothing would stop it
/// behind the wall's faces.
void Walk::PushOut() {
  float left = radius_;  // how far it may still be pushed, because only near obstacles are known
  for (int tries = 0; tries < 8; ++tries) {
    float deepest = -mover_.skin / 2;
    vec3 push{0};
    Obstacle* pushing = nullptr;
    for (Obstacle& obstacle : obstacles_) {
      if (obstacle.jams || !MayHit(obstacle, vec3(0), -deepest)) continue;
      Gap gap = obstacle.WithShape([&](const btConvexShape& shape) {
        return GapBetween(capsule_, Pose(), shape, obstacle.pose);
      });
      if (!obstacle.convex && gap.normal.dot(obstacle.face) <= 0) continue;
      if (-gap.distance <= deepest) continue;
      deepest = -gap.distance;
      push = FromBullet(gap.normal) * (mover_.skin - gap.distance);
      pushing = &obstacle;
    }
    if (!pushing || left <= 0) return;
    push *= std::min(left / glm::length(push), 1.0f);
    const auto hit = Sweep(push);
    if (hit) push *= hit->fraction;
    pushing->jams = hit.has_value();
    now.moved += push;
    left -= glm::length(push);
  }
}

void Walk::MoveUp(float height) {
  vec3 delta{0, height, 0};
  for (int i = 0; i < 4; ++i) {
    auto hit = Sweep(delta);
    if (!hit) {
      now.moved += delta;
      return;
    }
    now.moved += delta * hit->fraction;
    AddContact(*hit);
    if (hit->normal.y < -0.7f) {
      now.hitCeiling = true;
      return;
    }
    delta *= 1 - hit->fraction;  // slides along the edge that it hit
    delta -= hit->normal * glm::dot(delta, hit->normal);
  }
}

void Walk::Slide(vec3 delta, bool climb) {
  vec3 wall{0};
  for (int i = 0; i < 5; ++i) {
    auto hit = Sweep(delta);
    if (!hit) {
      now.moved += delta;
      return;
    }
    now.moved += delta * hit->fraction;
    AddContact(*hit);
    delta *= 1 - hit->fraction;
    if (climb && hit->normal.y >= walkable_) {
      // Climbs the slope without losing horizontal speed.
      delta.y = -(delta.x * hit->normal.x + delta.z * hit->normal.z) / hit->normal.y;
      continue;
    }
    now.hitSide = true;
    vec3 normal = Flat(hit->normal);
    if (normal == vec3(0)) return;
    delta.y = 0;
    delta -= normal * std::min(glm::dot(delta, normal), 0.0f);
    if (glm::dot(delta, wall) < -1e-5f) return;  // stuck in a corner between two walls
    wall = normal;
  }
}

/// Tries to climb a step: moves up, sideways and down again. Returns false if that leads no farther
/// than `withoutStep`, where the capsule gets without climbing.
bool Walk::StepUp(vec3 delta, vec3 withoutStep) {
  const vec3 before = now.moved;
  MoveUp(mover_.stepOffset);
  now.hitCeiling = false;
  float risen = now.moved.y - before.y;
  Slide(delta, false);
  if (glm::dot(now.moved - withoutStep, delta) <= 1e-4f * glm::length(delta)) return false;
  auto ground = Sweep({0, -risen, 0});
  if (!ground || ground->face.y < walkable_) return false;
  if (ground->point.y > FeetAt(before) + mover_.stepOffset) return false;
  now.moved.y -= risen * ground->fraction;
  return true;
}

void Walk::MoveHorizontally(vec3 delta, bool standing) {
  const MoveResult before = now;
  Slide(delta, true);
  if (!now.hitSide || !standing) return;
  const MoveResult withoutStep = std::exchange(now, before);
  if (!StepUp(delta, withoutStep.moved)) now = withoutStep;
}

/// True if there is walkable ground below the capsule's centre, at most a step lower than its feet.
bool Walk::HasGroundBelow() const {
  btVector3 from = ToBullet(now.moved);
  float lowest = FeetAt(now.moved) - mover_.stepOffset - mover_.skin;
  for (const Obstacle& obstacle : obstacles_) {
    if (obstacle.convex || obstacle.face.y() < walkable_) continue;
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

void Walk::MoveDown(float depth, bool standing) {
  // The distance below the capsule in which it looks for ground. If it stood on the ground before,
  // it also follows the ground down a step.
  float follow = std::max(depth, standing ? mover_.stepOffset : 2 * mover_.skin);
  vec3 delta{0, -follow, 0};
  for (int i = 0; i < 4; ++i) {
    auto hit = Sweep(delta);
    bool ground =
        hit && hit->face.y >= walkable_ && (hit->normal.y >= walkable_ || HasGroundBelow());
    if (ground) {
      now.moved += delta * hit->fraction;
      now.grounded = true;
      now.groundNormal = hit->normal.y >= walkable_ ? hit->normal : hit->face;
      AddContact(*hit);
      return;
    }
    if (i == 0) {
      // There is no ground to follow, so the capsule only falls by `depth`.
      if (depth <= 0) return;
      if (hit) hit->fraction = std::min(hit->fraction * follow / depth, 1.0f);
      delta.y = -depth;
    }
    if (!hit || hit->fraction >= 1) {
      now.moved += delta;
      return;
    }
    now.moved += delta * hit->fraction;
    AddContact(*hit);
    delta *= 1 - hit->fraction;
    delta -= hit->normal * glm::dot(delta, hit->normal);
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
  if (delta.y > 0) walk.MoveUp(delta.y);
  walk.MoveHorizontally({delta.x, 0, delta.z}, grounded_ && delta.y <= 0);
  if (delta.y <= 0) walk.MoveDown(-delta.y, grounded_);

  const MoveResult& now = walk.now;
  grounded_ = now.grounded;
  groundNormal_ = now.groundNormal;
  hitSide_ = now.hitSide;
  hitCeiling_ = now.hitCeiling;
  StepInterpolation::The().Move(Owner(), Owner().Position() + now.moved, Owner().Rotation());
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
