#pragma once

#include "engine/bodies/colliders.h"

/// A component that is told about the collisions of another object.
struct ICollisionReceiver {
  virtual ~ICollisionReceiver() = default;
  virtual void OnCollision(engine::Object& other) = 0;
};

/// Forwards the collisions of its object to receivers on other objects.
class CollisionDetector : public engine::Component {
 public:
  engine::LayerMask layerMask = 0;  // only collisions with these layers are forwarded
  std::vector<engine::Ref<ICollisionReceiver>> receivers;
  DESCRIBE(CollisionDetector, engine::Component, layerMask, receivers)
  void OnContactBegin(const engine::Contact& contact) override;
};
