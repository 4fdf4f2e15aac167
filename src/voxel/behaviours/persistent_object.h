#pragma once

#include "engine/core/object.h"

/// Something that a block has put into the world beside itself, such as a source of music. It goes
/// when its block does. Of two that lie on each other the newer one goes, so that a block may put
/// its object there again each time it is loaded.
class PersistentObject : public engine::Component {
 public:
  int parentVoxel = 0;   // id of the block
  float resetTimer = 0;  // seconds it outlives the block
  DESCRIBE(PersistentObject, engine::Component, parentVoxel, resetTimer)

  bool IsOlderThan(const PersistentObject& other) const { return number_ < other.number_; }

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnTriggerBegin(engine::Collider& other) override;

 private:
  int number_ = 0;  // they are counted as they come
  float timer_ = 0;
};
