// What is on the canvases right now, in one list. Laying out, drawing and touching walk it.
#pragma once

#include "engine/canvas/widget.h"

namespace engine {

class AspectFitter;
class Canvas;
class Layout;
class LayoutElement;
class SizeFitter;

/// One area, for one layout. Numbers of other nodes are places in Stage::Nodes(), or -1.
struct Node {
  Area* area;
  Object* object;
  Ref<Area> living;  // for whoever looks at the list after the frame it was made in
  int parent = -1, firstChild = -1, lastChild = -1, next = -1;
  int firstWidget = 0, endWidget = 0;  // places in the list of all widgets

  // Handed down from the parent, changed by widgets that join
  int order = 0;
  float scale = 1;  // pixels a unit
  float alpha = 1;
  bool interactable = true;
  bool open = true;   // to fingers
  int squeezed = -1;  // the control whose press this moves with
  float squeeze = 1;  // of that control
  // Set by widgets that join
  bool touchable = false;
  bool clips = false;
  Layout* layout = nullptr;
  const LayoutElement* element = nullptr;
  const SizeFitter* fitter = nullptr;
  const AspectFitter* aspect = nullptr;

  // The result
  vec2 size{0};
  vec2 low{0};                      // lower left corner, from the parent's
  Rect clip = Painter::Everywhere;  // in pixels

  bool moved = false;  // the object was placed by hand
  bool wished[2] = {false, false};
  SizeWish wishes[2] = {};
};

class Stage {
 public:
  /// Parents before children.
  static std::vector<Node>& Nodes() { return nodes_; }
  /// Numbers of the nodes; what is drawn last, fingers touch first.
  static const std::vector<int>& DrawingOrder() { return order_; }
  static void Update();
  static void Paint();
  static void Clear();

  /// What all widgets of the area wish for together.
  static const SizeWish& Wish(Node& node, int axis);
  /// Settles a node's size and place along an axis by its anchors.
  static void PlaceByAnchors(Node& node, int axis);
  /// From the area's units, counted from the pivot, to pixels.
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
  inline static std::vector<Widget*> widgets_;  // only for the frame they were found in
};

}  // namespace engine
