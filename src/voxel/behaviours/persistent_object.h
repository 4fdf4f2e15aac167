#pragma once

#include "engine/core/object.h"

/// An object that a block spawns and that survives mesh rebuilds, such as a source of music. It is
/// destroyed when its block is removed. A second one at the same position destroys itself, so the
/// block can spawn one at every rebuild while the first keeps playing.
class PersistentObject : public engine::Component {
 public:
  int parentVoxel = 0;   // the id of the block type that spawns this object
  float resetTimer = 0;  // seconds that the object stays after its block is gone
  DESCRIBE(PersistentObject, engine::Component, parentVoxel, resetTimer)

  bool IsOlderThan(const PersistentObject& other) const { return number_ < other.number_; }

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  int number_ = 0;  // a serial number, in order of creation
  float timer_ = 0;
};
