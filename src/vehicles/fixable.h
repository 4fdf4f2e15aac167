#pragma once

#include "engine/core/object.h"
#include "engine/sound/sound.h"

class Health;

/// Lets the player repair a vehicle with resources. It needs a Health on the same object.
class Fixable : public engine::Component {
 public:
  std::shared_ptr<engine::Sound> fixSound;
  float hpPerFix = 10;
  int resourceId = 1, resourceRequired = 1;  // the resource and the amount that one repair costs
  DESCRIBE(Fixable, engine::Component, fixSound, hpPerFix, resourceId, resourceRequired)

  /// Pays for one repair and makes it. Returns false if the player has too little of the resource.
  bool TryFix() const;
  /// Repairs for free: by `hpPerFix`, or completely if `toMaxHp`.
  void Fix(bool toMaxHp) const;

  bool IsDamaged() const;
};
