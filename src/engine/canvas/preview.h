// Three-dimensional things inside of the interface.
#pragma once

#include "engine/canvas/widget.h"
#include "engine/core/template.h"
#include "engine/graphics/camera.h"

namespace engine {

/// <Area size="300 420"/> <Preview subject="figures/crate"/>
///
/// What it shows is in a small world of its own, with a camera, a light and air, far from the
/// player's. It fits into the area and stays there while it turns. It is drawn with the interface,
/// and only while it can be seen there.
class Preview : public Graphic {
 public:
  std::shared_ptr<Template> subject;  // a copy of it is shown from the beginning
  float turn = 155;                   // of that copy, in degrees; 180 faces the player
  float slope = 8;                    // of the camera's view, in degrees
  float part = 1;                     // of its height that must fit, from the top: a portrait
  DESCRIBE(Preview, Graphic, subject, turn, slope, part)

  Preview() { touchable = true; }

  /// Takes an object in and shows it, with the turn that it has. What was shown before is
  /// destroyed. Whoever lent the object takes it away again by giving it another parent.
  void Show(Object& object);
  Object* Shown() const { return shown_ && shown_->Parent() == world_ ? shown_.Get() : nullptr; }
  /// For other air, or other lights. Whatever is in there is seen.
  Object& World() const { return *world_; }

  void OnCreated() override;
  void OnEnabled() override { SetShowing(true); }
  void OnDisabled() override { SetShowing(false); }
  void OnDestroyed() override { Destroy(world_.Get()); }
  void Paint(const Node& node, Painter& painter) override;

 protected:
  void Redraw(Drawing& look, vec2 size) override;
  bool Changed(vec2 size, float pixelsAUnit) override;

 private:
  void SetShowing(bool showing);
  void Measure();
  void PlaceCamera(float aspect);

  Ref<Object> world_, shown_;
  Ref<Camera> camera_;
  // Of what is shown, as it was measured: how far it reaches from its own upright axis, and where
  // its middle is and how far up and down it reaches from there.
  float radius_ = 0, middle_ = 0, half_ = 0;
  std::shared_ptr<Texture> drawn_;
};

}  // namespace engine
