// A scrolling view.
#pragma once

#include "engine/canvas/layout.h"
#include "engine/canvas/slider.h"

namespace engine {

/// Clips its content to its area, and scrolls it by dragging or with the mouse wheel:
///
/// <object name="list"> <Area size="500 400"/> <ScrollView/>
///   <object name="content"> <VerticalLayout spacing="8"/> ... </object> </object>
///
/// The content gets its preferred length. It follows the finger, has inertia, and springs back at
/// its ends. A press that turns into scrolling clicks nothing, and neither does one that stops the
/// gliding content.
class ScrollView : public Layout,
                   public PointerEnter,
                   public PointerExit,
                   public BeginDrag,
                   public Drag,
                   public EndDrag,
                   public Scroll {
 public:
  Ref<Area> content;  // the child that is scrolled
  bool horizontal = false, vertical = true;
  bool inertia = true;
  bool elastic = true;   // true: the content can be dragged a little beyond its ends
  float wheelStep = 80;  // canvas units scrolled for each notch of the mouse wheel
  Ref<Scrollbar> horizontalBar, verticalBar;
  DESCRIBE(ScrollView, Layout, content, horizontal, vertical, inertia, elastic, wheelStep,
           horizontalBar, verticalBar)

  /// The scroll position on each axis: 0 at the left or lower end, 1 at the right or upper one.
  vec2 Position() const;
  void SetPosition(vec2 position);

  void Join(Node& node) override;
  void Arrange(Node& node, int axis) override;
  void OnLateFrame() override;
  void OnDisabled() override { held_ = caught_ = false; }
  void OnPointerEnter(const Pointer&) override;
  void OnPointerExit(const Pointer&) override { caught_ = false; }
  void OnBeginDrag(const Pointer&) override;
  void OnDrag(const Pointer& finger) override;
  void OnEndDrag(const Pointer&) override;
  void OnScroll(const Pointer& mouse) override;

 private:
  bool Scrolls(int axis) const { return axis == 0 ? horizontal : vertical; }
  /// How far the content is pulled beyond an end, in canvas units: negative beyond the left or
  /// upper end, and 0 between the ends.
  float Overscroll(int axis) const;
  void Glide(int axis, float seconds);
  bool GlidesFast() const;

  /// How far the content's left and upper edges are scrolled out of sight, in canvas units.
  vec2 offset_{0};
  vec2 range_{0};    // the largest scroll offset: the content's size less the view's
  vec2 speed_{0};    // the scrolling speed, in canvas units a second
  vec2 dragged_{0};  // how far dragging has scrolled in this frame, in canvas units
  bool held_ = false;
  bool caught_ = false;    // true while the finger that has stopped the gliding content is down
  vec2 jumpTarget_{0, 1};  // the scroll position (0..1) to jump to at the next layout
  bool jumps_ = true;      // true until the next layout has applied `jumpTarget_`
};

}  // namespace engine
