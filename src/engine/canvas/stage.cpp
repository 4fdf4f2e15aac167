/*
 * Turns the tree of canvases into a flat list of nodes, lays it out and paints it. Update collects
 * the active areas and their widgets, places them along x and then y, writes the results back to
 * the objects and works out the drawing order. Paint walks that order, and Clear drops the lists.
 * The lists are static and rebuilt in each layout, so node indices and references hold only until
 * the next one.
 */
#include "engine/canvas/stage.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/core/loop.h"
#include "engine/graphics/overlay.h"
#include "engine/graphics/window.h"

namespace engine {

template <class Call>
void Stage::ForEachWidget(const Node& node, const Call& call) {
  for (int i = node.firstWidget; i < node.endWidget; ++i)
    Guarded([&] { call(*widgets_[i]); }, widgets_[i]->GetType().fullName.c_str());
}

void Stage::AddRoot(Canvas& canvas) { roots_.push_back(&canvas); }
void Stage::RemoveRoot(Canvas& canvas) { std::erase(roots_, &canvas); }

void Stage::Collect(Object& object, int parent) {
  if (!object.Active()) return;
  int own = parent;
  Area* area = nullptr;
  const auto firstWidget = widgets_.size();
  // The widgets are gathered before the children are visited, which keeps an object's widgets in
  // one unbroken range.
  for (const auto& component : object.Components()) {
    if (!component->Running() || !component->Alive()) continue;
    if (auto* widget = As<Widget>(component.get()))
      widgets_.push_back(widget);
    else if (!area)
      area = As<Area>(component.get());
  }
  if (area) {
    own = static_cast<int>(nodes_.size());
    Node& node = nodes_.emplace_back(Node{area, &object, area, parent});
    node.firstWidget = static_cast<int>(firstWidget);
    node.endWidget = static_cast<int>(widgets_.size());
    node.moved = object.Moves() != area->moves_;
    if (parent >= 0) {
      // Looked up after emplace_back, which may move the nodes in memory.
      Node& outer = nodes_[parent];
      (outer.lastChild < 0 ? outer.firstChild : nodes_[outer.lastChild].next) = own;
      outer.lastChild = own;
      node.order = outer.order;
      node.scale = outer.scale;
      node.alpha = outer.alpha;
      node.interactable = outer.interactable;
      node.open = outer.open;
      node.squeezed = outer.squeeze != 1 ? parent : outer.squeezed;
    }
    // Has to come before the children are collected, because they copy the scale, alpha and other
    // values that Join may change.
    ForEachWidget(node, [&](Widget& widget) { widget.Join(node); });
  }
  // An object without an Area passes on its parent's index, so its children join the nearest area
  // above.
  for (int i = 0, count = object.ChildCount(); i < count; ++i) Collect(object.Child(i), own);
}

void Stage::Update() {
  static bool running = false;
  // During the layout, a widget that asks for the size of an area calls this function again.
  if (running) return;
  running = true;
  nodes_.clear();
  widgets_.clear();
  for (std::size_t i = 0; i < roots_.size(); ++i) {
    Object& object = roots_[i]->Owner();
    // A canvas inside another one is collected together with the outer one.
    if (roots_[i]->Alive() && !(object.Parent() && object.Parent()->GetInParents<Canvas>()))
      Collect(object, -1);
  }
  // The whole tree gets its widths first, because heights can depend on them, as with an aspect
  // ratio or wrapped text. Parents come before children in the list, so a parent's size is known
  // when it places its children.
  for (int axis : {0, 1})
    for (std::size_t i = 0; i < nodes_.size(); ++i) {
      Node& node = nodes_[i];
      if (node.parent < 0) node.size = vec2(Window::Width(), Window::Height()) / node.scale;
      if (node.layout)
        Guarded([&] { node.layout->Arrange(node, axis); }, "layout");
      else
        for (int c = node.firstChild; c >= 0; c = nodes_[c].next) PlaceByAnchors(nodes_[c], axis);
    }
  order_.resize(nodes_.size());
  bool mixed = false;
  for (std::size_t i = 0; i < nodes_.size(); ++i) {
    Finish(nodes_[i]);
    order_[i] = static_cast<int>(i);
    mixed |= nodes_[i].order != nodes_[0].order;
  }
  // The indices are already in tree order, so they are sorted only when orders differ. The index
  // as the second key keeps tree order among equals.
  if (mixed)
    std::sort(order_.begin(), order_.end(), [](int a, int b) {
      return std::pair(nodes_[a].order, a) < std::pair(nodes_[b].order, b);
    });
  running = false;
}

const SizeRequest& Stage::RequestedSize(Node& node, int axis) {
  SizeRequest& request = node.sizeRequests[axis];
  // Marked before the work, so a widget that asks for the same size meanwhile gets the unfinished
  // request instead of an endless recursion.
  if (std::exchange(node.sizeRequested[axis], true)) return request;
  const SizeFitter* fitter = node.fitter;
  float given = node.area->size[axis];
  if (axis == 1 && node.aspect) {
    request.min = request.preferred = node.size.x / node.aspect->ratio;
  } else if (given > 0 && !(fitter && (axis == 0 ? fitter->width : fitter->height))) {
    request.min = request.preferred = given;
  } else {
    ForEachWidget(node, [&](Widget& widget) {
      SizeRequest own = widget.RequestSize(node, axis);
      request.min = std::max(request.min, own.min);
      request.preferred = std::max(request.preferred, own.preferred);
      request.flexible = std::max(request.flexible, own.flexible);
    });
  }
  if (const LayoutElement* element = node.element) {
    auto set = [](float& value, float overriding) {
      // A negative value leaves the request as it is.
      if (overriding >= 0) value = overriding;
    };
    set(request.min, axis == 0 ? element->minWidth : element->minHeight);
    set(request.preferred, axis == 0 ? element->preferredWidth : element->preferredHeight);
    set(request.flexible, axis == 0 ? element->flexibleWidth : element->flexibleHeight);
  }
  request.preferred = std::max(request.preferred, request.min);
  return request;
}

void Stage::PlaceByAnchors(Node& node, int axis) {
  Area& area = *node.area;
  const Node& parent = nodes_[node.parent];
  float room = parent.size[axis], pivot = area.pivot[axis];
  float from = area.anchor.min[axis], to = area.anchor.max[axis];
  float low = area.margin.low[axis], high = area.margin.high[axis];

  float& size = node.size[axis];
  const SizeFitter* fitter = node.fitter;
  if (fitter && (axis == 0 ? fitter->width : fitter->height))
    size = RequestedSize(node, axis).preferred;
  else if (axis == 1 && node.aspect)
    size = node.size.x / node.aspect->ratio;
  else
    size = std::max(room * (to - from) + area.size[axis] - low - high, 0.0f);

  // Where the pivot lies before the area's own position is added. A room of 100, anchors 0 to 1,
  // margins of 10, pivot 0.5 and no size or position of its own give a size of 80 and an origin of
  // 50 + 5 - 5, so low is 10.
  float origin = room * (from + (to - from) * pivot) + low * (1 - pivot) - high * pivot;
  // Solves the formula in Finish for the area's position, so that a position set by code lasts.
  if (node.moved)
    area.position[axis] =
        node.object->LocalPosition()[axis] + parent.area->pivot[axis] * room - origin;
  node.low[axis] = origin + area.position[axis] - pivot * size;
}

void Stage::Finish(Node& node) {
  Area& area = *node.area;
  Object& object = *node.object;
  vec3 now = object.LocalPosition();
  area.laidOut_ = node.size;
  if (node.parent < 0) {
    vec2 position = area.pivot * node.size * node.scale;
    if (object.LocalScale() != vec3(node.scale)) object.SetLocalScale(vec3(node.scale));
    if (vec2(now) != position) object.SetLocalPosition({position, now.z});
  } else {
    const Node& parent = nodes_[node.parent];
    vec2 position = node.low + area.pivot * node.size - parent.area->pivot * parent.size;
    // Ignores rounding errors, so that the object isn't moved in every frame.
    if (glm::any(glm::greaterThan(glm::abs(vec2(now) - position), vec2(1e-3f))))
      object.SetLocalPosition({position, now.z});
    // Parents are finished first, so the parent's clip and place on the screen are up to date.
    node.clip = parent.clip;
    if (parent.clips) node.clip = node.clip.GetOverlappingRect(parent.area->OnScreen());
  }
  // Read after the moves above, so that the layout's own moves don't set `moved` next time.
  area.moves_ = object.Moves();
}

mat4 Stage::ToPixels(const Node& node) {
  mat4 matrix = node.object->Matrix();
  const Node* control = node.squeeze != 1    ? &node
                        : node.squeezed >= 0 ? &nodes_[node.squeezed]
                                             : nullptr;
  if (!control) return matrix;
  vec2 center = control->area->OnScreen().Center();
  float squeeze = control->squeeze;
  // Scales around the control's centre: with a centre at 100 and a squeeze of 0.9, a point at 200
  // lands at 190.
  for (int i = 0; i < 2; ++i) matrix[i] *= squeeze;
  matrix[3] = vec4(center + (vec2(matrix[3]) - center) * squeeze, matrix[3].z, 1);
  return matrix;
}

void Stage::Paint() {
  static Painter painter;
  painter.Begin();
  for (int i : order_)
    ForEachWidget(nodes_[i], [&](Widget& widget) { widget.Paint(nodes_[i], painter); });
  painter.End();
}

// Leaves roots_ alone, which only AddRoot and RemoveRoot change.
void Stage::Clear() {
  nodes_.clear();
  order_.clear();
  widgets_.clear();
}

namespace {
LoopStep layOut(Phase::Layout, Stage::Update);
Overlay draw(Stage::Paint);
LoopStep resetStage(Phase::Reset, Stage::Clear);
}  // namespace

}  // namespace engine
