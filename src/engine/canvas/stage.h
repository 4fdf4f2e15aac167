// A flat list of all active UI areas, which layout, drawing and hit tests walk.
#pragma once

#include "engine/canvas/widget.h"

namespace engine {

class AspectFitter;
class Canvas;
class Layout;
class LayoutElement;
class SizeFitter;

/// The state of one UI Area during layout. Links to other nodes are indices into Stage::Nodes(), or
/// -1 for none.
struct Node {
  Area* area;
  Object* object;
  Ref<Area> living;  // a weak reference to `area`, safe to read in later frames
  int parent = -1, firstChild = -1, lastChild = -1, next = -1;
  /// This node's widgets, as a range of indices into the list of all nodes' widgets; the end is
  /// exclusive.
  int firstWidget = 0, endWidget = 0;

  // A node inherits the following from its parent, except `squeeze`. Widget::Join may change them.
  int order = 0;
  float scale = 1;  // pixels per canvas unit
  float alpha = 1;
  bool interactable = true;
  bool open = true;   // false if a CanvasGroup lets touches pass through this node
  int squeezed = -1;  // the nearest ancestor node that a button press animation scales; -1 for none
  float squeeze = 1;  // the scale of this node's own press animation; 1 for none
  // Widget::Join sets these.
  bool touchable = false;
  bool clips = false;
  Layout* layout = nullptr;
  const LayoutElement* element = nullptr;
  const SizeFitter* fitter = nullptr;
  const AspectFitter* aspect = nullptr;

  // The layout sets these.
  vec2 size{0};
  vec2 low{0};  // the offset from the parent's lower left corner to this node's, in canvas units
  Rect clip = Painter::Everywhere;  // the part of the screen that the node may draw in, in pixels

  bool moved = false;  // true if code has set the object's position since the last layout
  /// The size requests along x and y, and whether they were computed in this layout.
  SizeRequest sizeRequests[2] = {};
  bool sizeRequested[2] = {false, false};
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

  /// The size that a node asks its layout for along an axis (0 is x): its Area's size if that is
  /// set, or else the largest request of its widgets. A LayoutElement overrides both.
  static const SizeRequest& RequestedSize(Node& node, int axis);
  /// Computes a UI node's size and position along an axis (0 is x) from its anchors.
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
  /// The running widgets of all nodes. The pointers are valid only in the frame in which they were
  /// collected.
  inline static std::vector<Widget*> widgets_;
};

}  // namespace engine
