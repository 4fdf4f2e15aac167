// Contact generation: Bullet's default algorithms, plus our own for cell grids and meshes.
#pragma once

#include <btBulletCollisionCommon.h>

#include <memory>

namespace engine {

/// Keeps bodies from catching on the inner edges between adjacent faces: a triangle pushes only
/// along its own normal, and a cell never pushes towards a solid neighbour.
class ContactRules : public btDefaultCollisionConfiguration {
 public:
  ContactRules();
  btCollisionAlgorithmCreateFunc* getCollisionAlgorithmCreateFunc(int a, int b) override;

 private:
  template <class Algorithm>
  struct Create;
  std::unique_ptr<btCollisionAlgorithmCreateFunc> meshContacts_[2], cellContacts_[2];
};

}  // namespace engine
