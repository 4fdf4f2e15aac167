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
      Node& above = nodes_[parent];
      (above.lastChild < 0 ? above.firstChild : nodes_[above.lastChild].next) = own;
      above.lastChild = own;
      node.order = above.order;
      node.scale = above.scale;
      node.alpha = above.alpha;
      node.interactable = above.interactable;
      node.open = above.open;
      node.squeezed = above.squeeze != 1 ? parent : above.squeezed;
    }
    ForEachWidget(node, [&](Widget& widget) { widget.Join(node); });
  }
  for (int i = 0, count = object.ChildCount(); i < count; ++i) Collect(object.Child(i), own);
}

void Stage::Update() {
  static bool running = false;
  if (running) return;  // somebody reads a size while it is found out
  running = true;
  nodes_.clear();
  widgets_.clear();
  for (std::size_t i = 0; i < roots_.size(); ++i) {
    Object& object = roots_[i]->Owner();
    // A canvas inside of another one comes with that one.
    if (roots_[i]->Alive() && !(object.Parent() && object.Parent()->GetInParents<Canvas>()))
      Collect(object, -1);
  }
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
  if (mixed)
    std::sort(order_.begin(), order_.end(), [](int a, int b) {
      return std::pair(nodes_[a].order, a) < std::pair(nodes_[b].order, b);
    });
  running = false;
}

const SizeWish& Stage::Wish(Node& node, int axis) {
  SizeWish& wish = node.wishes[axis];
  if (std::exchange(node.wished[axis], true)) return wish;
  const SizeFitter* fitter = node.fitter;
  float given = node.area->size[axis];
  if (axis == 1 && node.aspect) {
    wish.min = wish.preferred = node.size.x / node.aspect->ratio;
  } else if (given > 0 && !(fitter && (axis == 0 ? fitter->width : fitter->height))) {
    wish.min = wish.preferred = given;
  } else {
    ForEachWidget(node, [&](Widget& widget) {
      SizeWish one = widget.Wish(node, axis);
      wish.min = std::max(wish.min, one.min);
      wish.preferred = std::max(wish.preferred, one.preferred);
      wish.flexible = std::max(wish.flexible, one.flexible);
    });
  }
  if (const LayoutElement* element = node.element) {
    auto set = [](float& value, float asked) {
      if (asked >= 0) value = asked;
    };
    set(wish.min, axis == 0 ? element->minWidth : element->minHeight);
    set(wish.preferred, axis == 0 ? element->preferredWidth : element->preferredHeight);
    set(wish.flexible, axis == 0 ? element->flexibleWidth : element->flexibleHeight);
  }
  wish.preferred = std::max(wish.preferred, wish.min);
  return wish;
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
    size = Wish(node, axis).preferred;
  else if (axis == 1 && node.aspect)
    size = node.size.x / node.aspect->ratio;
  else
    size = std::max(room * (to - from) + area.size[axis] - low - high, 0.0f);

  float home = room * (from + (to - from) * pivot) + low * (1 - pivot) - high * pivot;
  if (node.moved)
    area.position[axis] =
        node.object->LocalPosition()[axis] + parent.area->pivot[axis] * room - home;
  node.low[axis] = home + area.position[axis] - pivot * size;
}

void Stage::Finish(Node& node) {
  Area& area = *node.area;
  Object& object = *node.object;
  vec3 now = object.LocalPosition();
  area.laidOut_ = node.size;
  if (node.parent < 0) {
    vec2 place = area.pivot * node.size * node.scale;
    if (object.LocalScale() != vec3(node.scale)) object.SetLocalScale(vec3(node.scale));
    if (vec2(now) != place) object.SetLocalPosition({place, now.z});
  } else {
    const Node& parent = nodes_[node.parent];
    vec2 place = node.low + area.pivot * node.size - parent.area->pivot * parent.size;
    // Rounding alone is no movement.
    if (glm::any(glm::greaterThan(glm::abs(vec2(now) - place), vec2(1e-3f))))
      object.SetLocalPosition({place, now.z});
    node.clip = parent.clip;
    if (parent.clips) node.clip = node.clip.GetOverlappingRect(parent.area->OnScreen());
  }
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
