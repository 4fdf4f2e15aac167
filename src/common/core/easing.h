// Easing (tweens, interpolation): curves from a start to an end value, for everything that moves or
// fades.
#pragma once

#include "engine/core/describe.h"
#include "engine/core/math.h"

namespace Common::Utils {

/// The shape of the curve. "In" eases the start, "Out" the end, and "InOut" both.
enum class EaseType {
  Lerp,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InSine,
  OutSine,
  InOutSine,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InElastic,
  OutElastic,
  InOutElastic,
  InBack,
  OutBack,
  InOutBack,
  InBounce,
  OutBounce,
  InOutBounce
};
DESCRIBE_ENUM(EaseType, Lerp, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart,
              OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InSine, OutSine, InOutSine,
              InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic,
              InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce)

namespace Easing {

/// Returns the eased value between `from` and `to` at the progress `value`, from 0 to 1. Without
/// `clamp` the curve is extrapolated. The Bounce types divide the progress by `amplitudeDuration`,
/// and the others ignore it. `amplitude` has no effect.
float Ease(EaseType easeType, float from, float to, float value, bool clamp = true,
           float amplitude = 1, float amplitudeDuration = 1);
engine::vec2 EaseVector2(EaseType easeType, engine::vec2 from, engine::vec2 to, float value,
                         bool clamp = true, float amplitude = 1, float amplitudeDuration = 1);
engine::vec3 EaseVector3(EaseType easeType, engine::vec3 from, engine::vec3 to, float value,
                         bool clamp = true, float amplitude = 1, float amplitudeDuration = 1);
engine::Color EaseColor(EaseType easeType, engine::Color from, engine::Color to, float value,
                        bool clamp = true, float amplitude = 1, float amplitudeDuration = 1);

}  // namespace Easing
}  // namespace Common::Utils
