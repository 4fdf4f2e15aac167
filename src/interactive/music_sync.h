#pragma once

#include "common/core/claims.h"
#include "engine/core/object.h"

/// Music that comes from a thing in the world. Those that play the same piece near each other keep
/// time. Stands beside a SoundSource and a PersistentObject.
class MusicSync : public engine::Component {
 public:
  float range = 10;  // units
  float heard = 18;  // so far at most
  DESCRIBE(MusicSync, engine::Component, range, heard)
  void OnStart() override;
  void OnFrame() override;

 private:
  Common::Claim hush_;  // of the game's own music
};
