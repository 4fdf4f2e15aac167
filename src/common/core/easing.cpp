#include "common/core/easing.h"

#include <numbers>

namespace Common::Utils {

namespace {
constexpr float Pi = std::numbers::pi_v<float>;

enum Family { Quad, Cubic, Quart, Quint, Sine, Expo, Circ, Elastic, Back, Bounce };

/// The bounce curve from 0 to 1. It reaches 1 three times, and falls back a little each time,
/// before it ends there.
float Bounced(float x) {
  constexpr float steep = 7.5625f, width = 2.75f;
  if (x < 1 / width) return steep * x * x;
  auto arc = [&](float top, float height) {
    float offset = x - top / width;
    return steep * offset * offset + height;
  };
  if (x < 2 / width) return arc(1.5f, 0.75f);
  if (x < 2.5f / width) return arc(2.25f, 0.9375f);
  return arc(2.625f, 0.984375f);
}

/// The ease-in curve of a family, from 0 to 1. `half` is true if it is used as one half of an
/// ease-in-out curve, for which Elastic and Back have other constants.
float In(Family family, float t, bool half) {
  switch (family) {
    case Quad:
      return t * t;
    case Cubic:
      return t * t * t;
    case Quart:
      return t * t * t * t;
    case Quint:
      return t * t * t * t * t;
    case Sine:
      return 1 - std::cos(t * (Pi / 2));
    case Expo:
      return std::exp2(10 * (t - 1));
    case Circ:
      return 1 - std::sqrt(1 - t * t);
    case Elastic: {
      float period = half ? 0.45f : 0.3f;
      return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * (2 * Pi / period));
    }
    case Back: {
      float swing = half ? 2.5949094f : 1.70158f;
      return t * t * ((swing + 1) * t - swing);
    }
    case Bounce:
      return 1 - Bounced(1 - t);
  }
  return t;
}

/// Computes each ease-out curve by rotating the ease-in curve by half a turn, and each ease-in-out
/// curve by joining the two.
float Curve(EaseType type, float t) {
  if (type == EaseType::Lerp) return t;
  int number = static_cast<int>(type) - 1;
  auto family = static_cast<Family>(number / 3);
  switch (number % 3) {
    case 0:
      return In(family, t, false);
    case 1:
      return 1 - In(family, 1 - t, false);
    default:
      return t < 0.5f ? In(family, 2 * t, true) / 2 : 1 - In(family, 2 - 2 * t, true) / 2;
  }
}

template <class Vector, class... More>
Vector EaseEach(EaseType type, Vector from, const Vector& to, float value, More... more) {
  for (int i = 0; i < Vector::length(); ++i)
    from[i] = Easing::Ease(type, from[i], to[i], value, more...);
  return from;
}
}  // namespace

float Easing::Ease(EaseType easeType, float from, float to, float value, bool clamp, float,
                   float amplitudeDuration) {
  if (value == 0 || (clamp && value < 0)) return from;
  if (value == 1 || (clamp && value > 1)) return to;
  if (easeType >= EaseType::InBounce) value /= amplitudeDuration;
  return from + (to - from) * Curve(easeType, value);
}

engine::vec2 Easing::EaseVector2(EaseType easeType, engine::vec2 from, engine::vec2 to, float value,
                                 bool clamp, float amplitude, float amplitudeDuration) {
  return EaseEach(easeType, from, to, value, clamp, amplitude, amplitudeDuration);
}
engine::vec3 Easing::EaseVector3(EaseType easeType, engine::vec3 from, engine::vec3 to, float value,
                                 bool clamp, float amplitude, float amplitudeDuration) {
  return EaseEach(easeType, from, to, value, clamp, amplitude, amplitudeDuration);
}
engine::Color Easing::EaseColor(EaseType easeType, engine::Color from, engine::Color to,
                                float value, bool clamp, float amplitude, float amplitudeDuration) {
  auto c = EaseEach(easeType, engine::vec4(from), engine::vec4(to), value, clamp, amplitude,
                    amplitudeDuration);
  return {c.r, c.g, c.b, c.a};
}

}  // namespace Common::Utils
