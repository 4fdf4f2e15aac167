// A flat list of all active UI areas, which layout, drawing and hit tests walk.
#pragma once

#include "engine/canvas/widget.h"

namespace engine {

class AspectFitter;
class Canvas;
class Layout;
class LayoutElement;
class SizeFitter;

/// The state of one area during a layout. Links to other nodes are indices into Stage::Nodes(), or
/// -1.
struct Node {
  Area* area;
  Object* object;
  Ref<Area> living;  // stays safe to read after the frame in which the list was made
  int parent = -1, firstChild = -1, lastChild = -1, next = -1;
  int firstWidget = 0, endWidget = 0;  // its range in the list of all widgets

  // These are inherited from the parent, and Widget::Join may change them.
  int order = 0;
  float scale = 1;  // pixels a unit
  float alpha = 1;
  bool interactable = true;
  bool open = true;   // touches can reach it
  int squeezed = -1;  // the node of the control whose press animation moves this one
  float squeeze = 1;  // that control's present scale
  // Widget::Join sets these.
  bool touchable = false;
  bool clips = false;
  Layout* layout = nullptr;
  const LayoutElement* element = nullptr;
  const SizeFitter* fitter = nullptr;
  const AspectFitter* aspect = nullptr;

  // The layout sets these.
  vec2 size{0};
  vec2 low{0};                      // lower left corner, from the parent's
  Rect clip = Painter::Everywhere;  // in pixels

  bool moved = false;  // true if code has set the object's position
  bool wished[2] = {false, false};
  SizeWish wishes[2] = {};
};

class Stage {
 public:
  /// All nodes, parents before their children.
  static std::vector<Node>& Nodes() { return nodes_; }
  /// The indices of the nodes in drawing order. Hit tests go through it backwards.
  static const std::vector<int>& DrawingOrder() { return order_; }
  static void Update();
  static void Paint();
  static void Clear();

  /// The combined size wish of all widgets of the node's area.
  static const SizeWish& Wish(Node& node, int axis);
  /// Settles a node's size and place along an axis by its anchors.
  static void PlaceByAnchors(Node& node, int axis);
  /// The matrix from the area's units, relative to its pivot, to pixels.
  static mat4 ToPixels(const Node& node);

  static void AddRoot(Canvas& canvas);
  static void RemoveRoot(Canvas& canvas);

 private:
  static void Collect(Object& object, int parent);
  static void Finish(Node& node);
  template <class Call>
  static void ForEachWidget(const Node& node, const Call& call);

  inline static std::vector<Canvas*> roots_;
  inline static std::vector<Node> nodes_;
  inline static std::vector<int> order_;
  /// Valid only in the frame in which they were collected.
  inline static std::vector<Widget*> widgets_;
};

}  // namespace engine
