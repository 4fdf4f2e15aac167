// The rectangles of the UI. Every object on a canvas has an Area:
//
//   <Area/>                                                 fills its parent
//   <Area margin="20"/>                                     ... but for 20 units at each edge
//   <Area anchor="0.5 1" position="0 -60" size="300 80"/>   60 below the middle of the upper edge
//   <Area anchor="0 0 1 0" pivot="0.5 0" size="0 100"/>     a bar of 100 along the lower edge
//
// Lengths are in canvas units; the canvas is scaled so that at least 1280 x 1024 of them are
// visible. The object's world position is that of the pivot, in pixels with y up. Code may set it,
// too. The layout doesn't change the object's scale and rotation.
#pragma once

#include "engine/core/object.h"

namespace engine {

/// Widths along the four edges of an area: "8" for all, or left, bottom, right, top: "8 4 8 4".
struct Edges {
  vec2 low{0};   // the widths along the left and bottom edges
  vec2 high{0};  // the widths along the right and top edges
  Edges() = default;
  Edges(float all) : low(all), high(all) {}
  Edges(vec2 low, vec2 high) : low(low), high(high) {}
};

/// The part of the parent that an area is bound to: a point "0.5 1", or the lower left and upper
/// right corners of a rectangle "0 0 1 1". 0 is left or below, 1 is right or above.
struct Anchor {
  vec2 min{0}, max{1};
  Anchor() = default;
  Anchor(vec2 point) : min(point), max(point) {}
  Anchor(vec2 min, vec2 max) : min(min), max(max) {}
};

class Area : public Component {
 public:
  Anchor anchor;
  vec2 pivot{0.5f};  // the point that is placed, and rotated and scaled about; 0..1 within the area
  vec2 position{0};  // the pivot's offset from the same point of the anchors' rectangle, in units
  vec2 size{0};      // canvas units that are added to the size of the anchors' rectangle
  Edges margin;      // taken off the edges of the rectangle that anchor and size give
  DESCRIBE(Area, Component, anchor, pivot, position, size, margin)

  /// The width and height in canvas units, from the last layout. Call `Canvas::Update()` first to
  /// include changes that were made in this frame.
  vec2 Size() const;
  /// The laid-out rectangle in canvas units, relative to the pivot.
  Rect Inside() const { return {-pivot * Size(), (1.0f - pivot) * Size()}; }
  /// The smallest axis-aligned rectangle around the area, in pixels of the screen.
  Rect OnScreen() const;
  /// Converts a pixel of the screen to canvas units relative to the pivot.
  vec2 FromScreen(vec2 pixel) const;
  bool Contains(vec2 pixel) const;

  /// Sets position and size so that the area's lower left and upper right corners are offset by
  /// `lower` and `upper` from those of the anchors' rectangle. Clears the margin.
  void SetOffsets(vec2 lower, vec2 upper);

 private:
  friend class Stage;
  vec2 laidOut_{-1};  // the size from the last layout; negative before the first
  /// The object's count of position changes (Object::Moves) at the last layout.
  std::uint32_t moves_ = 0;
};

/// Resolves a template's reference to the Area of an object, and adds an Area if it has none.
template <>
inline Area* Value<Ref<Area>>::OnObject(Object& object) {
  return &object.GetOrAdd<Area>();
}
template <>
struct Value<Edges> {
  static bool Read(std::string_view text, Edges& out, ReadContext&);
  static std::string Print(const Edges& value);
};
template <>
struct Value<Anchor> {
  static bool Read(std::string_view text, Anchor& out, ReadContext&);
  static std::string Print(const Anchor& value);
};

}  // namespace engine
