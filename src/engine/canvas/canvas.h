// The user interface (UI, GUI) over the picture: a canvas with areas (area.h) and widgets on them.
//
//   <object name="Canvas"> <Canvas/>
//     <object name="play"> <Area anchor="0.5 0.5" size="320 110"/> <Image sprite="widgets/button"/>
//       <Button onClick="StartGame"/> ...
//
// Children are drawn over their parents, later siblings over earlier ones. Fingers reach what is
// drawn last.
#pragma once

#include "engine/canvas/area.h"
#include "engine/canvas/widget.h"

namespace engine {

/// The top object's area is the whole window, under the cameras from Camera::AboveCanvas on. A
/// canvas inside of a canvas is an ordinary area with a drawing order of its own.
class Canvas : public Widget {
 public:
  /// This many units fit into the window at least. The rest of its longer side is extra room.
  vec2 referenceSize{1280, 1024};
  /// Canvases are drawn from the lowest order to the highest. One inside of another adds its own
  /// to that one's.
  int order = 0;
  DESCRIBE(Canvas, Widget, referenceSize, order)

  /// Pixels a unit.
  float Scale() const;
  /// Puts a screen's view on it, just below its last child: that one stays above every screen.
  void Show(Object& view);

  /// Lays out all canvases now, instead of at the end of the frame, so that sizes and places can
  /// be read in the same call.
  static void Update();

  void Join(Node& node) override;
  void OnEnabled() override;
  void OnDisabled() override;
};

/// Fades an object with all below it, or keeps fingers off.
class CanvasGroup : public Widget {
 public:
  float alpha = 1;
  bool interactable = true;  // false: controls in it look and are switched off
  bool touchable = true;     // false: fingers go through to what is behind
  DESCRIBE(CanvasGroup, Widget, alpha, interactable, touchable)

  void Join(Node& node) override;
};

/// Shows and lets touch only what is inside the area of its object. The area must stand upright.
class Mask : public Widget {
 public:
  DESCRIBE(Mask, Widget)

  void Join(Node& node) override;
};

}  // namespace engine
