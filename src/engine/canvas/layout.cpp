#include "engine/canvas/layout.h"

#include "engine/canvas/stage.h"

namespace engine {

REGISTER_COMPONENT(HorizontalLayout)
REGISTER_COMPONENT(VerticalLayout)
REGISTER_COMPONENT(GridLayout)
REGISTER_COMPONENT(LayoutElement)
REGISTER_COMPONENT(SizeFitter)
REGISTER_COMPONENT(AspectFitter)

namespace {

/// Calls visit for the children that a layout places; the others follow their anchors.
template <class Visit>
void ForEachPlaced(const Node& node, const Visit& visit) {
  for (int i = node.firstChild; i >= 0; i = Stage::Nodes()[i].next) {
    Node& child = Stage::Nodes()[i];
    if (!child.element || !child.element->ignoreLayout) visit(child);
  }
}

void PlaceIgnored(const Node& node, int axis) {
  for (int i = node.firstChild; i >= 0; i = Stage::Nodes()[i].next) {
    Node& child = Stage::Nodes()[i];
    if (child.element && child.element->ignoreLayout) Stage::PlaceByAnchors(child, axis);
  }
}

/// The part of the spare room that comes before the children: from the left, or from the top.
float Before(TextAlign align, int axis) {
  int place = static_cast<int>(align);
  return static_cast<float>(axis == 0 ? place % 3 : place / 3) / 2;
}

/// Puts a child `before` units behind the start of the room inside the padding.
void Put(const Node& node, Node& child, int axis, float before, const Edges& padding) {
  child.low[axis] =
      axis == 0 ? padding.low.x + before : node.size.y - padding.high.y - before - child.size.y;
}

float Room(const Node& node, int axis, const Edges& padding) {
  return node.size[axis] - padding.low[axis] - padding.high[axis];
}

}  // namespace

void Layout::Join(Node& node) { node.layout = this; }
void LayoutElement::Join(Node& node) { node.element = this; }
void SizeFitter::Join(Node& node) { node.fitter = this; }
void AspectFitter::Join(Node& node) {
  if (mode != Mode::None && ratio > 0) node.aspect = this;
}

// ---- Lines --------------------------------------------------------------------------------------

SizeWish LineLayout::Wish(const Node& node, int axis) {
  SizeWish all;
  int count = 0;
  ForEachPlaced(node, [&](Node& child) {
    const SizeWish& one = Stage::Wish(child, axis);
    if (axis == Along()) {
      all.min += one.min;
      all.preferred += one.preferred;
      all.flexible += one.flexible;
    } else {
      all.min = std::max(all.min, one.min);
      all.preferred = std::max(all.preferred, one.preferred);
      all.flexible = std::max(all.flexible, one.flexible);
    }
    ++count;
  });
  float around = padding.low[axis] + padding.high[axis];
  if (axis == Along() && count > 1) around += spacing * static_cast<float>(count - 1);
  return {all.min + around, all.preferred + around, all.flexible};
}

void LineLayout::Arrange(Node& node, int axis) {
  PlaceIgnored(node, axis);
  float room = Room(node, axis, padding);
  if (axis != Along()) {
    return ForEachPlaced(node, [&](Node& child) {
      const SizeWish& wish = Stage::Wish(child, axis);
      bool fills = Expands(axis) || wish.flexible > 0;
      child.size[axis] = std::max(fills ? room : std::min(wish.preferred, room), wish.min);
      Put(node, child, axis, (room - child.size[axis]) * Before(align, axis), padding);
    });
  }

  // Up to the sizes they prefer, children grow evenly; more room goes to the flexible ones.
  SizeWish all = Wish(node, axis);
  float spare = node.size[axis] - all.preferred, squeezable = all.preferred - all.min;
  float grown = spare >= 0 || squeezable <= 0 ? 1 : Clamp01(1 + spare / squeezable);
  auto share = [&](const SizeWish& wish) {
    return Expands(axis) ? std::max(wish.flexible, 1.0f) : wish.flexible;
  };
  float shares = 0;
  ForEachPlaced(node, [&](Node& child) { shares += share(Stage::Wish(child, axis)); });
  float before = shares > 0 ? 0 : spare * Before(align, axis);
  ForEachPlaced(node, [&](Node& child) {
    const SizeWish& wish = Stage::Wish(child, axis);
    child.size[axis] = wish.min + (wish.preferred - wish.min) * grown;
    if (spare > 0 && shares > 0) child.size[axis] += spare * share(wish) / shares;
    Put(node, child, axis, before, padding);
    before += child.size[axis] + spacing;
  });
}

// ---- Grids --------------------------------------------------------------------------------------

int GridLayout::Columns(const Node& node, int children) const {
  float step = cellSize.x + spacing.x;
  int count = columns;
  if (count <= 0 && step > 0)
    count = static_cast<int>((Room(node, 0, padding) + spacing.x + 0.01f) / step);
  return std::clamp(count, 1, std::max(children, 1));
}

SizeWish GridLayout::Wish(const Node& node, int axis) {
  int count = 0;
  ForEachPlaced(node, [&](Node&) { ++count; });
  // As long as the width is open, a grid without fixed columns would like to be one row.
  int across = columns > 0 ? std::min(columns, count) : axis == 0 ? count : Columns(node, count);
  int cells = axis == 0 ? across : (count + across - 1) / std::max(across, 1);
  auto length = [&](int n) {
    return padding.low[axis] + padding.high[axis] +
           std::max(static_cast<float>(n) * (cellSize[axis] + spacing[axis]) - spacing[axis], 0.0f);
  };
  return {length(axis == 0 && columns <= 0 ? std::min(count, 1) : cells), length(cells), 0};
}

void GridLayout::Arrange(Node& node, int axis) {
  PlaceIgnored(node, axis);
  int count = 0;
  ForEachPlaced(node, [&](Node&) { ++count; });
  int across = Columns(node, count);
  int cells = axis == 0 ? across : (count + across - 1) / across;
  float step = cellSize[axis] + spacing[axis];
  float spare = Room(node, axis, padding) - (static_cast<float>(cells) * step - spacing[axis]);
  int index = 0;
  ForEachPlaced(node, [&](Node& child) {
    int cell = axis == 0 ? index % across : index / across;
    ++index;
    child.size[axis] = cellSize[axis];
    Put(node, child, axis, spare * Before(align, axis) + static_cast<float>(cell) * step, padding);
  });
}

}  // namespace engine
