/*
 * Works out how much room rows, columns and grids ask for, and places their children. Each call
 * handles one axis: `RequestSize` combines the children's requests, and `Arrange` sets the size
 * and lower edge of each child, leaving those with `ignoreLayout` to their anchors. The `Join`
 * methods enter the widgets in their node, where `ForEachPlaced` finds a child's `LayoutElement`.
 * A grid's rows depend on its width, so x must be settled before y.
 */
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

/// Calls `visit` for the children that the layout places, which are those without `ignoreLayout`.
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

/// The fraction of the spare room that goes to the left side of the children (axis 0) or above them
/// (axis 1).
float FractionBefore(TextAlign align, int axis) {
  int index = static_cast<int>(align);  // the nine alignments are numbered row by row
  // Index 5 gives 5 % 3 = 2, so 1 on x, and 5 / 3 = 1, so 0.5 on y.
  return static_cast<float>(axis == 0 ? index % 3 : index / 3) / 2;
}

/// Places a child `before` units from the left or upper edge of the area inside the padding.
void PlaceChild(const Node& node, Node& child, int axis, float before, const Edges& padding) {
  // The child's size must be set first, since y counts from the bottom: in a height of 100 with an
  // upper padding of 10, a child 30 high and 20 from the top gets 100 - 10 - 20 - 30 = 40.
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
  // With a ratio of 0 or less the fitter stays out of the node, as with `None`.
  if (mode != Mode::None && ratio > 0) node.aspect = this;
}

// ---- Lines --------------------------------------------------------------------------------------

SizeRequest LineLayout::RequestSize(const Node& node, int axis) {
  SizeRequest all;
  int count = 0;
  ForEachPlaced(node, [&](Node& child) {
    const SizeRequest& request = Stage::RequestedSize(child, axis);
    // Sizes add up along the line; across it, the largest child decides.
    if (axis == Along()) {
      all.min += request.min;
      all.preferred += request.preferred;
      all.flexible += request.flexible;
    } else {
      all.min = std::max(all.min, request.min);
      all.preferred = std::max(all.preferred, request.preferred);
      all.flexible = std::max(all.flexible, request.flexible);
    }
    ++count;
  });
  float gaps = padding.low[axis] + padding.high[axis];
  // The test keeps an empty line from subtracting one spacing.
  if (axis == Along() && count > 1) gaps += spacing * static_cast<float>(count - 1);
  return {all.min + gaps, all.preferred + gaps, all.flexible};
}

void LineLayout::Arrange(Node& node, int axis) {
  PlaceIgnored(node, axis);
  float room = Room(node, axis, padding);
  if (axis != Along()) {
    return ForEachPlaced(node, [&](Node& child) {
      const SizeRequest& request = Stage::RequestedSize(child, axis);
      bool fills = Expands(axis) || request.flexible > 0;
      // The minimum wins over the room: a child with a minimum of 120 and a preferred size of 150
      // gets 120 in a room of 100 and sticks out.
      child.size[axis] = std::max(fills ? room : std::min(request.preferred, room), request.min);
      PlaceChild(node, child, axis, (room - child.size[axis]) * FractionBefore(align, axis),
                 padding);
    });
  }

  // The children grow from their minimum to their preferred sizes together. Room beyond that goes
  // to the flexible ones.
  SizeRequest all = RequestSize(node, axis);
  // `all` already includes padding and spacing, so it is compared with the node's full size. With
  // a minimum of 100, a preferred size of 200 and an actual 150, `spare` is -50 and growth 0.5, so
  // each child gets half of its way to the preferred size. Below the minimum, growth stays 0 and
  // the line overflows.
  float spare = node.size[axis] - all.preferred, squeezable = all.preferred - all.min;
  float growth = spare >= 0 || squeezable <= 0 ? 1 : Clamp01(1 + spare / squeezable);
  auto share = [&](const SizeRequest& request) {
    // When the layout expands, a child without a flexible size still counts as one share.
    return Expands(axis) ? std::max(request.flexible, 1.0f) : request.flexible;
  };
  float shares = 0;
  ForEachPlaced(node, [&](Node& child) { shares += share(Stage::RequestedSize(child, axis)); });
  float before = shares > 0 ? 0 : spare * FractionBefore(align, axis);
  ForEachPlaced(node, [&](Node& child) {
    const SizeRequest& request = Stage::RequestedSize(child, axis);
    child.size[axis] = request.min + (request.preferred - request.min) * growth;
    // A spare 60 split over shares of 1 and 2 adds 20 and 40.
    if (spare > 0 && shares > 0) child.size[axis] += spare * share(request) / shares;
    PlaceChild(node, child, axis, before, padding);
    before += child.size[axis] + spacing;
  });
}

// ---- Grids --------------------------------------------------------------------------------------

int GridLayout::Columns(const Node& node, int children) const {
  float step = cellSize.x + spacing.x;
  int count = columns;
  if (count <= 0 && step > 0)
    count = static_cast<int>((Room(node, 0, padding) + spacing.x + 0.01f) / step);
  // At least 1, because `Arrange` divides by it, and no more than the children, so that alignment
  // works with the columns in use.
  return std::clamp(count, 1, std::max(children, 1));
}

SizeRequest GridLayout::RequestSize(const Node& node, int axis) {
  int count = 0;
  ForEachPlaced(node, [&](Node&) { ++count; });
  // A grid without fixed columns first asks for the width of a single row. Once its width is known,
  // it asks for the height of all rows.
  int across = columns > 0 ? std::min(columns, count) : axis == 0 ? count : Columns(node, count);
  // Rounds up: 7 children in 3 columns need 3 rows. Without children the count may drop to -1,
  // which `length` turns into the bare padding.
  int cells = axis == 0 ? across : (count + across - 1) / std::max(across, 1);
  auto length = [&](int n) {
    return padding.low[axis] + padding.high[axis] +
           std::max(static_cast<float>(n) * (cellSize[axis] + spacing[axis]) - spacing[axis], 0.0f);
  };
  // Without fixed columns the minimum width is a single cell, as the grid can wrap: five cells of
  // 100 with spacing 10 ask for at least 100 and prefer 540, plus padding.
  return {length(axis == 0 && columns <= 0 ? std::min(count, 1) : cells), length(cells), 0};
}

void GridLayout::Arrange(Node& node, int axis) {
  PlaceIgnored(node, axis);
  int count = 0;
  ForEachPlaced(node, [&](Node&) { ++count; });
  int across = Columns(node, count);
  int cells = axis == 0 ? across : (count + across - 1) / across;
  float step = cellSize[axis] + spacing[axis];
  // The last cell has no spacing after it, so one is taken off the cells' total.
  float spare = Room(node, axis, padding) - (static_cast<float>(cells) * step - spacing[axis]);
  int index = 0;
  ForEachPlaced(node, [&](Node& child) {
    // Fills row by row: in 3 columns, index 4 lands in column 1 of row 1, counted from 0.
    int cell = axis == 0 ? index % across : index / across;
    ++index;
    child.size[axis] = cellSize[axis];
    PlaceChild(node, child, axis,
               spare * FractionBefore(align, axis) + static_cast<float>(cell) * step, padding);
  });
}

}  // namespace engine
