// A 3D object shown inside the UI.
#pragma once

#include "engine/canvas/widget.h"
#include "engine/core/template.h"
#include "engine/graphics/camera.h"

namespace engine {

/// Shows a 3D object in the UI: <Area size="300 420"/> <Preview subject="figures/crate"/>
///
/// The object is in a diorama of its own, with a camera, a light and air. It is fitted into the
/// area so that it stays inside while it turns. It is rendered only while the widget is visible.
class Preview : public Graphic {
 public:
  std::shared_ptr<Template> subject;  // if set, a copy of it is shown from the start
  float turn = 155;  // the yaw of the copy of `subject`, in degrees; 180 faces the player
  float slope = 8;   // the camera's downward pitch, in degrees
  /// The fraction of the shown object's height, from its top, that is framed; below 1 for a
  /// portrait.
  float part = 1;
  /// If above 0, the height in units that is framed from the object's lowest point up, instead of
  /// the object's own, so that an object keeps its size on the screen when its parts change.
  float height = 0;
  DESCRIBE(Preview, Graphic, subject, turn, slope, part, height)

  Preview() { touchable = true; }

  /// Reparents an object into the preview, keeping its rotation, and destroys what was shown
  /// before. To get the object back, give it another parent.
  void Show(Object& object);
  Object* Shown() const { return shown_ && shown_->Parent() == world_ ? shown_.Get() : nullptr; }
  /// The root object of the preview's own 3D scene. Add lights or an Air below it; only its
  /// descendants are rendered.
  Object& World() const { return *world_; }

  void OnCreated() override;
  void OnEnabled() override { SetShowing(true); }
  void OnDisabled() override { SetShowing(false); }
  void OnDestroyed() override { Destroy(world_.Get()); }
  void Paint(const Node& node, Painter& painter) override;

 protected:
  void Redraw(Drawing& look, vec2 size) override;
  bool Changed(vec2 size, float pixelsPerUnit) override;

 private:
  void SetShowing(bool showing);
  void Measure();
  void PlaceCamera(float aspect);

  Ref<Object> world_, shown_;
  Ref<Camera> camera_;
  // The measured bounds of the shown object: its radius around the vertical axis, the height of its
  // centre, and half its height.
  float radius_ = 0, middle_ = 0, half_ = 0;
  std::shared_ptr<Texture> drawn_;
};

}  // namespace engine
