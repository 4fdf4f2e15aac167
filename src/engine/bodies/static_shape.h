#pragma once

#include <btBulletCollisionCommon.h>

namespace engine {

/// The base class of static concave shapes (cell grids and meshes). They are built at their final
/// scale and have no inertia.
class StaticShape : public btConcaveShape {
 public:
  void setLocalScaling(const btVector3&) override {}
  const btVector3& getLocalScaling() const override {
    static const btVector3 one(1, 1, 1);
    return one;
  }
  void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }
};

}  // namespace engine
