// The user interface (UI, GUI) over the picture: a canvas with areas (area.h) and widgets on them.
//
//   <object name="Canvas"> <Canvas/>
//     <object name="play"> <Area anchor="0.5 0.5" size="320 110"/> <Image sprite="widgets/button"/>
//       <Button onClick="StartGame"/> ...
//
// Children are drawn over their parents, later siblings over earlier ones. A touch hits what is
// drawn last.
#pragma once

#include "engine/canvas/area.h"
#include "engine/canvas/widget.h"

namespace engine {

/// The root of a UI. Its area is the whole window, and it is drawn below cameras whose order is
/// Camera::AboveCanvas or more. A nested canvas is an ordinary area with its own drawing order.
class Canvas : public Widget {
 public:
  /// The canvas is scaled so that this many units just fit into the window. A window of another
  /// aspect ratio has extra room along one axis.
  vec2 referenceSize{1280, 1024};
  /// Canvases are drawn from the lowest order to the highest. A nested canvas adds its order to
  /// that of the outer one.
  int order = 0;
  DESCRIBE(Canvas, Widget, referenceSize, order)

  /// The number of pixels per canvas unit.
  float Scale() const;
  /// Adds `view` to this canvas as the last child but one, so that the last child stays on top.
  void Show(Object& view);

  /// Lays out all canvases now, instead of at the end of the frame, so that sizes and positions
  /// can be read in the same call.
  static void Update();

  void Join(Node& node) override;
  void OnEnabled() override;
  void OnDisabled() override;
};

/// Fades an object with all its children, or blocks their input.
class CanvasGroup : public Widget {
 public:
  float alpha = 1;
  bool interactable = true;  // false: the controls in the group are disabled, and look so
  bool touchable = true;     // false: touches pass through the group to what is behind it
  DESCRIBE(CanvasGroup, Widget, alpha, interactable, touchable)

  void Join(Node& node) override;
};

/// Clips drawing and touches of the children to this object's area, which must not be rotated.
class Mask : public Widget {
 public:
  DESCRIBE(Mask, Widget)

  void Join(Node& node) override;
};

}  // namespace engine
