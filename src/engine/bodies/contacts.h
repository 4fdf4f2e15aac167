// How bodies are held by the ground: Bullet's rules, with our own for cells and meshes.
#pragma once

#include <btBulletCollisionCommon.h>

#include <memory>

namespace engine {

/// Bodies would trip over the edges between faces that lie side by side. So a triangle pushes only
/// along its own normal, and a cell never towards a solid neighbour.
class ContactRules : public btDefaultCollisionConfiguration {
 public:
  ContactRules();
  btCollisionAlgorithmCreateFunc* getCollisionAlgorithmCreateFunc(int a, int b) override;

 private:
  template <class Algorithm>
  struct Create;
  std::unique_ptr<btCollisionAlgorithmCreateFunc> onMesh_[2], onCells_[2];
};

}  // namespace engine
