#pragma once

#include "engine/core/object.h"

/// Something that a block has put into the world beside itself, such as a source of music. It goes
/// when its block does. Where one is already, another one of the same block goes at once: so a
/// block can put its object there again with each mesh of its chunk, and the first one plays on.
class PersistentObject : public engine::Component {
 public:
  int parentVoxel = 0;   // id of the block
  float resetTimer = 0;  // seconds it outlives the block
  DESCRIBE(PersistentObject, engine::Component, parentVoxel, resetTimer)

  bool IsOlderThan(const PersistentObject& other) const { return number_ < other.number_; }

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  int number_ = 0;  // they are counted as they come
  float timer_ = 0;
};
