// Small operations on vectors.
#pragma once

#include "engine/core/math.h"

inline engine::vec2 XY(engine::vec3 v) { return {v.x, v.y}; }
inline engine::vec2 XZ(engine::vec3 v) { return {v.x, v.z}; }
inline engine::vec2 YX(engine::vec3 v) { return {v.y, v.x}; }
inline engine::vec2 YZ(engine::vec3 v) { return {v.y, v.z}; }
inline engine::vec2 ZX(engine::vec3 v) { return {v.z, v.x}; }
inline engine::vec2 ZY(engine::vec3 v) { return {v.z, v.y}; }
inline engine::vec2 XMinusY(engine::vec3 v) { return {v.x, -v.y}; }
inline engine::vec2 MinusXZ(engine::vec3 v) { return {-v.x, v.z}; }
inline engine::vec2 MinusZY(engine::vec3 v) { return {-v.z, v.y}; }

inline engine::vec3 WithX(engine::vec3 v, float x) { return {x, v.y, v.z}; }
inline engine::vec3 WithY(engine::vec3 v, float y) { return {v.x, y, v.z}; }
inline engine::vec3 WithZ(engine::vec3 v, float z) { return {v.x, v.y, z}; }
inline engine::vec2 WithX(engine::vec2 v, float x) { return {x, v.y}; }
inline engine::vec2 WithY(engine::vec2 v, float y) { return {v.x, y}; }
inline engine::vec3 WithZ(engine::vec2 v, float z) { return {v, z}; }
inline engine::vec3 MulY(engine::vec3 v, float yMul) { return {v.x, v.y * yMul, v.z}; }

/// Rotates a vector by half a turn about the vertical axis.
inline engine::vec3 Rotate180(engine::vec3 v) { return {-v.x, v.y, -v.z}; }
/// Rotates a vector a quarter turn to the left about the vertical axis, as seen from above.
inline engine::vec3 Rotate90left(engine::vec3 v) { return {-v.z, v.y, v.x}; }
inline engine::vec3 Rotate90right(engine::vec3 v) { return {v.z, v.y, -v.x}; }

inline float BiggestAxis(engine::vec3 v) { return std::max({v.x, v.y, v.z}); }
inline bool IsAnyBigger(engine::vec3 v, float value) { return BiggestAxis(v) > value; }
/// Limits x and y from above only.
inline engine::vec2 Clamp(engine::vec2 v, float clampX, float clampY) {
  return {std::min(v.x, clampX), std::min(v.y, clampY)};
}

/// The angle about z, in degrees from 0 up to 360, by which an arrow that points up must turn to
/// point from `from` to `to`.
inline float CalculateAngle(engine::vec3 from, engine::vec3 to) {
  return engine::ToEuler(engine::FromTo(engine::Up, to - from)).z;
}

/// Projects a point onto a line. Set `isNormalized` if the direction has the length 1 already.
inline engine::vec3 NearestPointOnLine(engine::vec3 lineDirection, engine::vec3 point,
                                       engine::vec3 pointOnLine, bool isNormalized = false) {
  if (!isNormalized) lineDirection = engine::Normalized(lineDirection);
  return pointOnLine + lineDirection * glm::dot(point - pointOnLine, lineDirection);
}
/// Projects a point onto a line through the origin.
inline engine::vec3 NearestPointOnAxis(engine::vec3 axisDirection, engine::vec3 point,
                                       bool isNormalized = false) {
  return NearestPointOnLine(axisDirection, point, engine::vec3(0), isNormalized);
}
