#pragma once

#include "common/core/claims.h"
#include "engine/core/object.h"

/// Positional music from an object in the world. Nearby objects that play the same clip stay in
/// sync. It needs a SoundSource and a PersistentObject on the same object.
class MusicSync : public engine::Component {
 public:
  float range = 10;  // on start, the music syncs with the oldest source within this many units
  float heard = 18;  // the distance in units at which the music fades out
  DESCRIBE(MusicSync, engine::Component, range, heard)
  void OnStart() override;
  void OnFrame() override;

 private:
  Common::Claim hush_;  // silences the background music while this object's music is audible
};
