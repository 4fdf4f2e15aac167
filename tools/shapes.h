// Draws pictures with signed distance fields. Their edges are smooth at any size, and they can be
// grown, joined and cut.
#pragma once

#include <functional>
#include <numbers>
#include <vector>

#include "engine/core/math.h"
#include "engine/graphics/texture.h"

namespace shapes {

using engine::Color;
using engine::vec2;

/// A shape as a signed distance field. The y axis points up, and the caller chooses the unit.
struct Shape {
  std::function<float(vec2)> distance;  // the distance from the edge; negative inside

  Shape Grown(float by) const {
    return {[d = distance, by](vec2 p) { return d(p) - by; }};
  }
  Shape Moved(vec2 by) const {
    return {[d = distance, by](vec2 p) { return d(p - by); }};
  }
  /// Returns the shape rotated clockwise around the origin.
  Shape Turned(float degrees) const {
    float sine = std::sin(glm::radians(degrees)), cosine = std::cos(glm::radians(degrees));
    return {[d = distance, sine, cosine](vec2 p) {
      return d({p.x * cosine - p.y * sine, p.x * sine + p.y * cosine});
    }};
  }
};
inline Shape operator|(const Shape& a, const Shape& b) {
  return {[a = a.distance, b = b.distance](vec2 p) { return std::min(a(p), b(p)); }};
}
inline Shape operator&(const Shape& a, const Shape& b) {
  return {[a = a.distance, b = b.distance](vec2 p) { return std::max(a(p), b(p)); }};
}
inline Shape operator-(const Shape& a, const Shape& b) {
  return {[a = a.distance, b = b.distance](vec2 p) { return std::max(a(p), -b(p)); }};
}

inline Shape Circle(vec2 center, float radius) {
  return {[=](vec2 p) { return glm::length(p - center) - radius; }};
}
inline Shape Box(vec2 low, vec2 high, float round = 0) {
  vec2 center = (low + high) * 0.5f, half = (high - low) * 0.5f - round;
  return {[=](vec2 p) {
    vec2 q = glm::abs(p - center) - half;
    return glm::length(glm::max(q, vec2(0))) + std::min(std::max(q.x, q.y), 0.0f) - round;
  }};
}
/// Returns a line through all points, with round ends.
inline Shape Line(std::vector<vec2> points, float width) {
  return {[=](vec2 p) {
    float nearest = 1e9f;
    for (std::size_t i = 1; i < points.size(); ++i) {
      vec2 a = points[i - 1], segment = points[i] - a;
      float t = engine::Clamp01(glm::dot(p - a, segment) / glm::dot(segment, segment));
      nearest = std::min(nearest, glm::length(p - a - segment * t));
    }
    return nearest - width / 2;
  }};
}
/// Returns a polygon that is grown by `round` on all sides, so that its corners have that radius.
inline Shape Polygon(std::vector<vec2> points, float round = 0) {
  auto edge = points;
  edge.push_back(points[0]);
  return {[line = Line(edge, 0), points, round](vec2 p) {
    bool inside = false;
    for (std::size_t i = 0, j = points.size() - 1; i < points.size(); j = i++) {
      vec2 a = points[i], b = points[j];
      if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x)
        inside = !inside;
    }
    return (inside ? -1 : 1) * line.distance(p) - round;
  }};
}
/// Returns a part of a ring, with round ends. It runs clockwise between two angles in degrees,
/// where 0 points up.
inline Shape Arc(vec2 center, float radius, float width, float from, float to) {
  auto at = [=](float degrees) {
    return center + radius * vec2(std::sin(glm::radians(degrees)), std::cos(glm::radians(degrees)));
  };
  return {[=, a = at(from), b = at(to)](vec2 p) {
    float angle = glm::degrees(std::atan2(p.x - center.x, p.y - center.y));
    while (angle < from) angle += 360;
    float distance = angle <= to ? std::abs(glm::length(p - center) - radius)
                                 : std::min(glm::length(p - a), glm::length(p - b));
    return distance - width / 2;
  }};
}

/// A canvas on which shapes are painted one over the other.
class Picture {
 public:
  /// `area` is in units, each of which is `scale` pixels. `edge` is the colour of the transparent
  /// pixels, which texture filtering mixes into the edges of the shapes.
  Picture(engine::Rect area, float scale, Color edge)
      : area_(area),
        scale_(scale),
        width_(engine::RoundToInt(area.Size().x * scale)),
        pixels_(width_ * engine::RoundToInt(area.Size().y * scale),
                Color{edge.r, edge.g, edge.b, 0}) {}

  void Fill(const Shape& shape, Color color) { Fill(shape, color, color); }
  /// Fills the shape with a gradient from the top to the bottom of the picture. The shape's edge
  /// fades out over `soft` units.
  void Fill(const Shape& shape, Color top, Color bottom, float soft = 0) {
    Paint([&](vec2 p) {
      float d = shape.distance(p);
      float t = (p.y - area_.min.y) / area_.Size().y;
      Color c = Mixed(bottom, top, t);
      float coverage =
          soft > 0 ? glm::smoothstep(soft, -soft, d) : engine::Clamp01(0.5f - d * scale_);
      c.a *= coverage;
      return c;
    });
  }

  engine::Texture ToTexture() const {
    int height = static_cast<int>(pixels_.size()) / width_;
    engine::Texture texture(width_, height);
    auto byte = [](float x) { return static_cast<std::uint8_t>(engine::Clamp01(x) * 255 + 0.5f); };
    for (int i = 0; i < width_ * height; ++i) {
      const Color& c = pixels_[i];
      texture.Set(i % width_, i / width_, {byte(c.r), byte(c.g), byte(c.b), byte(c.a)});
    }
    return texture;
  }

  static Color Mixed(Color a, Color b, float t) {
    engine::vec4 c = glm::mix(engine::vec4(a), engine::vec4(b), t);
    return {c.r, c.g, c.b, c.a};
  }

 private:
  template <class ColorAt>
  void Paint(const ColorAt& colorAt) {
    for (std::size_t i = 0; i < pixels_.size(); ++i) {
      vec2 pixel(i % width_, i / width_);
      Color& under = pixels_[i];
      Color over = colorAt(area_.min + (pixel + 0.5f) / scale_);
      float alpha = over.a + under.a * (1 - over.a);
      if (over.a <= 0) continue;
      under = Mixed(under, over, over.a / alpha);
      under.a = alpha;
    }
  }

  engine::Rect area_;
  float scale_;
  int width_;
  std::vector<Color> pixels_;
};

}  // namespace shapes
