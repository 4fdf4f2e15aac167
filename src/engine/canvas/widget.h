// The base classes of UI components.
#pragma once

#include "engine/canvas/area.h"
#include "engine/canvas/painter.h"

namespace engine {

struct Node;

/// The size that a widget asks its layout for along one axis, in canvas units.
struct SizeRequest {
  float min = 0;
  float preferred = 0;
  float flexible = 0;  // the widget's share of the layout's spare room
};

/// The base class of components that take part in the layout or drawing of their object's Area. It
/// adds an Area to the object if there is none.
class Widget : public Component {
 public:
  DESCRIBE(Widget, Component)

  Area& GetArea() const { return Owner().GetOrAdd<Area>(); }
  void OnCreated() override { GetArea(); }

  // The canvas calls the following during each layout and drawing pass.
  /// Called before the layout, parents first, so that the widget can set up its area's node.
  virtual void Join(Node&) {}
  /// Returns the size that the widget asks its layout for. `axis` is 0 for the width and 1 for the
  /// height; the width is settled before the height is asked for.
  virtual SizeRequest RequestSize(const Node&, int /*axis*/) { return {}; }
  virtual void Paint(const Node&, Painter&) {}
};

/// Base of widgets that draw something. A subclass draws in `Redraw`:
///
///   void Redraw(Drawing& look, vec2 size) override { look.Rounded({{0, 0}, size}, 12, {}); }
class Graphic : public Widget {
 public:
  Color color;  // multiplied into what is drawn
  /// If true, the graphic catches touches, however transparent it is. Images are touchable by
  /// default.
  bool touchable = false;
  /// If set, the graphic's sprites and textures are drawn with this material instead of the
  /// default.
  std::shared_ptr<Material> material;
  DESCRIBE(Graphic, Widget, color, touchable, material)

  /// This widget's own copy of its material; made at the first call.
  Material& OwnMaterial();
  /// An extra tint that is multiplied into `color`. Controls set it to show their state.
  Color shade;

  void Join(Node& node) override;
  void Paint(const Node& node, Painter& painter) override;

 protected:
  /// Fills `look`, in canvas units from the area's lower left corner. Called when the size or the
  /// canvas's scale has changed, or when `Changed`, which is polled before each paint, returns
  /// true.
  virtual void Redraw(Drawing& look, vec2 size) = 0;
  virtual bool Changed(vec2 /*size*/, float /*pixelsPerUnit*/) { return false; }
  virtual Color Tint() const { return color; }

 private:
  Drawing look_;
  vec2 drawnSize_{-1};
  float drawnScale_ = 0;
  bool ownsMaterial_ = false;
};

}  // namespace engine
