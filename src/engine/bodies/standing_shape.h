#pragma once

#include <btBulletCollisionCommon.h>

namespace engine {

/// Base of the shapes of landscapes and meshes: they are made in their size, and no force moves
/// them.
class StandingShape : public btConcaveShape {
 public:
  void setLocalScaling(const btVector3&) override {}
  const btVector3& getLocalScaling() const override {
    static const btVector3 one(1, 1, 1);
    return one;
  }
  void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }
};

}  // namespace engine
