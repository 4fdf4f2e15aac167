#pragma once

#include "engine/bodies/colliders.h"

/// Told of what another object bumped into.
struct ICollisionReceiver {
  virtual ~ICollisionReceiver() = default;
  virtual void OnCollision(engine::Object& other) = 0;
};

/// Tells components elsewhere what its body bumps into.
class CollisionDetector : public engine::Component {
 public:
  engine::LayerMask layerMask = 0;  // of what counts
  std::vector<engine::Ref<ICollisionReceiver>> receivers;
  DESCRIBE(CollisionDetector, engine::Component, layerMask, receivers)
  void OnContactBegin(const engine::Contact& contact) override;
};
