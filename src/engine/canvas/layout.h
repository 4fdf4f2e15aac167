// Layouts, which place and size the children of an area.
//
//   <object name="list"> <Area size="400 0"/>
//     <VerticalLayout spacing="12" padding="20" expandWidth="true"/> <SizeFitter height="true"/>
//     <object name="row"> <Area size="0 80"/> ... </object>
//
// In a layout a child gets the size of its Area, or its preferred size where that is 0. Inactive
// children take no room.
#pragma once

#include "engine/canvas/widget.h"

namespace engine {

/// The base class of layouts.
class Layout : public Widget {
 public:
  DESCRIBE(Layout, Widget)

  /// Sets the size and position of all children along an axis: 0 for x, 1 for y.
  virtual void Arrange(Node& node, int axis) = 0;
  void Join(Node& node) override;
};

/// Base of rows and columns.
class LineLayout : public Layout {
 public:
  Edges padding;
  float spacing = 0;
  TextAlign align = TextAlign::UpperLeft;  // where the children go when there is room to spare
  /// If true, the children are stretched to fill the layout's width or height.
  bool expandWidth = false, expandHeight = false;
  DESCRIBE(LineLayout, Layout, padding, spacing, align, expandWidth, expandHeight)

  void Arrange(Node& node, int axis) override;
  SizeRequest RequestSize(const Node& node, int axis) override;

 private:
  virtual int Along() const = 0;  // the axis of the line: 0 for a row, 1 for a column
  bool Expands(int axis) const { return axis == 0 ? expandWidth : expandHeight; }
};

/// Lays its children out in a row, from left to right.
class HorizontalLayout : public LineLayout {
 public:
  DESCRIBE(HorizontalLayout, LineLayout)

 private:
  int Along() const override { return 0; }
};

/// Lays its children out in a column, from top to bottom.
class VerticalLayout : public LineLayout {
 public:
  DESCRIBE(VerticalLayout, LineLayout)

 private:
  int Along() const override { return 1; }
};

/// Lays its children out in rows of equal cells, from the upper left on.
class GridLayout : public Layout {
 public:
  Edges padding;
  vec2 cellSize{100, 100};
  vec2 spacing{0};
  TextAlign align = TextAlign::UpperLeft;  // where the cells go when there is room to spare
  int columns = 0;  // the number of columns; 0 for as many as fit into the width
  DESCRIBE(GridLayout, Layout, padding, cellSize, spacing, align, columns)

  void Arrange(Node& node, int axis) override;
  SizeRequest RequestSize(const Node& node, int axis) override;

 private:
  int Columns(const Node& node, int children) const;
};

/// Overrides the size that an area asks for in its parent's layout.
class LayoutElement : public Widget {
 public:
  static constexpr float Unset = -1;
  float minWidth = Unset, minHeight = Unset;
  float preferredWidth = Unset, preferredHeight = Unset;
  /// The area's shares of the spare room in its parent's layout.
  float flexibleWidth = Unset, flexibleHeight = Unset;
  /// If true, the parent's layout skips this area, which keeps its own anchors.
  bool ignoreLayout = false;
  DESCRIBE(LayoutElement, Widget, minWidth, minHeight, preferredWidth, preferredHeight,
           flexibleWidth, flexibleHeight, ignoreLayout)

  void Join(Node& node) override;
};

/// Resizes an area to the preferred size of its contents.
class SizeFitter : public Widget {
 public:
  bool width = false, height = false;
  DESCRIBE(SizeFitter, Widget, width, height)

  void Join(Node& node) override;
};

/// Keeps the aspect ratio of an area.
class AspectFitter : public Widget {
 public:
  enum class Mode { None, WidthControlsHeight } mode = Mode::WidthControlsHeight;
  float ratio = 1;  // width / height
  DESCRIBE(AspectFitter, Widget, mode, ratio)

  void Join(Node& node) override;
};
DESCRIBE_ENUM_IN(AspectFitter, Mode, None, WidthControlsHeight)

}  // namespace engine
