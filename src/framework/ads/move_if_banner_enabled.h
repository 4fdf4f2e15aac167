#pragma once

#include "engine/core/object.h"

namespace Gameplay {

/// Moves or shrinks a part of a view while an ad banner is shown at the top of the screen, so that
/// the banner doesn't cover it.
class MoveIfBannerEnabled : public engine::Component {
 public:
  enum class Mode {
    MOVE,    // the whole UI area moves down by the ad banner's height
    FLATTEN  // only the area's top edge moves down, so the area shrinks
  };
  /// How the UI area makes room for the ad banner; to change it at run time, call ChangeMode.
  Mode mode = Mode::MOVE;
  DESCRIBE(MoveIfBannerEnabled, engine::Component, mode)

  void ChangeMode(Mode newMode);
  void OnGui() override;

 private:
  void SetShift(float shift);

  float shift_ = 0;  // how far the UI area has moved or shrunk for the ad banner, in canvas units
};
DESCRIBE_ENUM_IN(MoveIfBannerEnabled, Mode, MOVE, FLATTEN)

}  // namespace Gameplay
