#include "engine/bodies/contacts.h"

#include <BulletCollision/CollisionDispatch/btActivatingCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btBoxBoxDetector.h>
#include <BulletCollision/CollisionDispatch/btConvexConcaveCollisionAlgorithm.h>

#include "engine/bodies/cell_shape.h"
#include "engine/bodies/shapes.h"

namespace engine {

namespace {

/// Contacts between a convex shape and a mesh. Each triangle pushes along its own normal.
class MeshContacts : public btConvexConcaveCollisionAlgorithm {
 public:
  using btConvexConcaveCollisionAlgorithm::btConvexConcaveCollisionAlgorithm;

  void processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
                        const btDispatcherInfo& info, btManifoldResult* result) override {
    Result ours(*result);
    btConvexConcaveCollisionAlgorithm::processCollision(a, b, info, &ours);
  }

 private:
  struct Result : btManifoldResult {
    explicit Result(const btManifoldResult& result) : btManifoldResult(result) {}

    void addContactPoint(const btVector3& normal, const btVector3& point, btScalar gap) override {
      const btCollisionObjectWrapper* wrap = m_body0Wrap;
      if (wrap->getCollisionShape()->getShapeType() != TRIANGLE_SHAPE_PROXYTYPE) wrap = m_body1Wrap;
      auto* triangle = static_cast<const btTriangleShape*>(wrap->getCollisionShape());
      btVector3 face;
      triangle->calcNormal(face);
      face = wrap->getWorldTransform().getBasis() * face;
      // Ignores contacts at the triangle's edges. Their normal differs so much from the triangle's
      // normal that the cosine of the angle between the two is smaller than this.
      constexpr float MinCosine = 0.3f;
      if (face.dot(normal) < MinCosine) return;
      btVector3 nearest = point + normal * gap;  // the nearest point of the convex shape
      btVector3 corner = wrap->getWorldTransform() * triangle->m_vertices1[0];
      float distance = face.dot(nearest - corner);
      btManifoldResult::addContactPoint(face, nearest - face * distance, distance);
    }
  };
};

/// Contacts between a convex shape and a cell grid.
class CellContacts : public btActivatingCollisionAlgorithm {
 public:
  CellContacts(const btCollisionAlgorithmConstructionInfo& info, const btCollisionObjectWrapper* a,
               const btCollisionObjectWrapper* b, bool swapped)
      : btActivatingCollisionAlgorithm(info, a, b), swapped_(swapped) {
    // A manifold keeps only four points. With one manifold for each axis, the points on a wall
    // don't replace those on the ground.
    if (swapped) std::swap(a, b);
    for (auto& points : points_)
      points = m_dispatcher->getNewManifold(a->getCollisionObject(), b->getCollisionObject());
  }
  ~CellContacts() override {
    for (auto* points : points_) m_dispatcher->releaseManifold(points);
  }

  void processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
                        const btDispatcherInfo&, btManifoldResult* result) override {
    const btCollisionObjectWrapper &body = *(swapped_ ? b : a), &grid = *(swapped_ ? a : b);
    auto& cells = static_cast<const CellShape&>(*grid.getCollisionShape());
    auto& shape = static_cast<const btConvexShape&>(*body.getCollisionShape());
    const btTransform &toWorld = grid.getWorldTransform(), &at = body.getWorldTransform();
    const btVector3 margin(Near, Near, Near);
    btVector3 low, high;
    shape.getAabb(toWorld.inverseTimes(at), low, high);

    Result ours(*result, *this, toWorld.getBasis());
    for (const CellShape::Block& block : cells.BlocksNear(low - margin, high + margin)) {
      ours.block = &block;
      btBoxShape solid((block.high - block.low) / 2);
      btTransform pose(toWorld.getBasis(), toWorld * ((block.low + block.high) / 2));
      if (shape.getShapeType() == BOX_SHAPE_PROXYTYPE) {
        btBoxBoxDetector::ClosestPointInput input;
        input.m_transformA = at;
        input.m_transformB = pose;
        btBoxBoxDetector(&static_cast<const btBoxShape&>(shape), &solid)
            .getClosestPoints(input, ours, nullptr);
      } else if (Gap gap = GapBetween(shape, at, solid, pose); gap.distance < Near) {
        ours.addContactPoint(gap.normal, gap.point, gap.distance);
      }
    }
    for (auto* points : points_) {
      result->setPersistentManifold(points);
      result->refreshContactPoints();
    }
  }

  btScalar calculateTimeOfImpact(btCollisionObject*, btCollisionObject*, const btDispatcherInfo&,
                                 btManifoldResult*) override {
    return 1;
  }
  void getAllContactManifolds(btManifoldArray& all) override {
    for (auto* points : points_) all.push_back(points);
  }

 private:
  /// Blocks of the grid that are at least this many units away from the convex shape don't touch
  /// it.
  static constexpr float Near = 0.02f;

  struct Result : btManifoldResult {
    Result(const btManifoldResult& result, CellContacts& algorithm, const btMatrix3x3& axes)
        : btManifoldResult(result), algorithm(algorithm), axes(axes) {}

    void addContactPoint(const btVector3& normal, const btVector3& point, btScalar gap) override {
      btVector3 push = normal * axes;  // the normal in the grid's local space
      for (int axis = 0; axis < 3; ++axis)
        if (!block->Open(axis, push[axis] > 0)) push[axis] = 0;
      // `push` had a length of 1, but has just lost its parts that point at solid neighbouring
      // blocks. If less than this length is left, the contact is ignored.
      constexpr float MinLength = 0.3f;
      if (push.length2() < MinLength * MinLength) return;
      push.normalize();
      m_manifoldPtr = algorithm.points_[push.absolute().maxAxis()];
      btManifoldResult::addContactPoint(axes * push, point, gap);
    }

    CellContacts& algorithm;
    const btMatrix3x3& axes;
    const CellShape::Block* block = nullptr;
  };

  bool swapped_;
  btPersistentManifold* points_[3];
};

}  // namespace

template <class Algorithm>
struct ContactRules::Create : btCollisionAlgorithmCreateFunc {
  explicit Create(bool swapped) { m_swapped = swapped; }
  btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                 const btCollisionObjectWrapper* a,
                                                 const btCollisionObjectWrapper* b) override {
    void* memory = info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(Algorithm));
    return new (memory) Algorithm(info, a, b, m_swapped);
  }
};

static btDefaultCollisionConstructionInfo SmallPools() {
  // Saves memory: the default pools hold 4096 entries each. Smaller ones grow when they are full.
  btDefaultCollisionConstructionInfo info;
  info.m_defaultMaxPersistentManifoldPoolSize = 256;
  info.m_defaultMaxCollisionAlgorithmPoolSize = 256;
  return info;
}

ContactRules::ContactRules() : btDefaultCollisionConfiguration(SmallPools()) {
  for (bool swapped : {false, true}) {
    meshContacts_[swapped] = std::make_unique<Create<MeshContacts>>(swapped);
    cellContacts_[swapped] = std::make_unique<Create<CellContacts>>(swapped);
  }
}

btCollisionAlgorithmCreateFunc* ContactRules::getCollisionAlgorithmCreateFunc(int a, int b) {
  using Proxy = btBroadphaseProxy;
  if (!(Proxy::isConvex(a) && Proxy::isConcave(b)) && !(Proxy::isConcave(a) && Proxy::isConvex(b)))
    return btDefaultCollisionConfiguration::getCollisionAlgorithmCreateFunc(a, b);
  bool swapped = Proxy::isConcave(a);
  return (swapped ? a : b) == CellShape::ShapeType ? cellContacts_[swapped].get()
                                                   : meshContacts_[swapped].get();
}

}  // namespace engine
