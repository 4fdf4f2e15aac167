#pragma once

#include "engine/core/object.h"
#include "engine/sound/sound.h"

class Health;

/// Beside the Health of a vehicle: the player repairs it with what he gathered.
class Fixable : public engine::Component {
 public:
  std::shared_ptr<engine::Sound> fixSound;
  float hpPerFix = 10;
  int resourceId = 1, resourceRequired = 1;  // for each time
  DESCRIBE(Fixable, engine::Component, fixSound, hpPerFix, resourceId, resourceRequired)

  /// False if the player lacks what it takes.
  bool TryFix() const;
  /// For nothing: a part, or all of it.
  void Fix(bool toMaxHp) const;

  bool IsDamaged() const;
};
