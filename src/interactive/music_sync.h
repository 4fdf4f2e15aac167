#pragma once

#include "engine/core/object.h"

/// Lets things that play the same music near each other keep time. Stands beside a SoundSource and
/// a PersistentObject.
class MusicSync : public engine::Component {
 public:
  float range = 10;  // units
  DESCRIBE(MusicSync, engine::Component, range)
  void OnStart() override;
  void OnFrame() override;
};
