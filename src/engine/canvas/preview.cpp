/*
 * Renders a 3D object into a texture and draws that texture as a widget. OnCreated builds a
 * separate object tree with a lamp and a disabled camera, and Show moves an object into it and
 * measures it. Paint sizes the camera's target to the widget, places the camera from the measured
 * radius and heights, renders, and then hands over to Graphic::Paint.
 */
#include "engine/canvas/preview.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/canvas/stage.h"
#include "engine/graphics/air.h"
#include "engine/graphics/renderer.h"

namespace engine {

REGISTER_COMPONENT(Preview)

void Preview::OnCreated() {
  Widget::OnCreated();
  static const auto look = [] {
    auto look = std::make_shared<Material>();
    look->shader = "preview";
    look->surface = Surface::Blended;
    return look;
  }();
  if (!material) material = look;

  world_ = CreateObject("Preview");
  world_->Add<Diorama>();
  // Dioramas don't separate physics, so each preview is far away from the game and from the others.
  static int previewCount = 0;
  // The remainder is taken first, so x runs from 0 to 2016 in steps of 32, and the 65th preview
  // gets x = 0 again.
  world_->SetPosition({previewCount++ % 64 * 32, -2000, 0});
  Object& lamp = CreateObject("lamp", world_);
  lamp.SetLocalAngles({42, 28, 0});
  auto& light = lamp.Add<Light>();
  light.kind = Light::Kind::Sun;
  light.color = {1, 0.96f, 0.84f, 1};
  light.intensity = 0.6f;
  Object& eye = CreateObject("camera", world_);
  eye.Add<Air>();
  camera_ = eye.Add<Camera>();
  camera_->SetEnabled(false);  // the widget draws it when it is painted
  camera_->clear = Camera::Clear::Color;
  camera_->background = {0, 0, 0, 0};
  camera_->fieldOfView = 30;

  if (!subject) return;
  Object& copy = Instantiate(*subject, world_);
  copy.SetLocalAngles({0, turn, 0});
  Show(copy);
}

void Preview::SetShowing(bool showing) {
  if (world_) world_->SetActive(showing);
}

void Preview::Show(Object& object) {
  // An object that has since been given another parent is no longer Shown(), so it isn't destroyed
  // here.
  if (Shown() != &object) Destroy(Shown());
  shown_ = object;
  // The new parent can turn the object, so its rotation is read before the move and set again
  // after it.
  quat rotation = object.Rotation();
  object.SetParent(world_, Placement::KeepLocal);
  object.SetLocalPosition(vec3(0));
  object.SetRotation(rotation);
  Measure();
}

void Preview::Measure() {
  // Undoes the object's position and then its rotation, so that the bounds are measured along its
  // own axes.
  mat4 upright =
      glm::translate(glm::mat4_cast(glm::conjugate(shown_->Rotation())), -shown_->Position());
  radius_ = 0;
  float low = INFINITY, high = -INFINITY;
  for (Model* model : shown_->GetAllInChildren<Model>()) {
    if (!model->mesh || model->mesh->vertices.empty()) continue;
    Bounds bounds = model->mesh->GetBounds().Transformed(upright * model->Owner().Matrix());
    vec3 farthest = glm::max(glm::abs(bounds.Min()), glm::abs(bounds.Max()));
    radius_ = std::max(radius_, glm::length(vec2(farthest.x, farthest.z)));
    low = std::min(low, bounds.Min().y);
    high = std::max(high, bounds.Max().y);
  }
  if (low > high) low = high = 0;
  if (height > 0) high = low + height, radius_ = 0;
  // With heights from 0 to 2 and a part of 0.25, low becomes 1.5 and the top quarter is framed.
  low = glm::mix(high, low, part);
  middle_ = (low + high) / 2;
  half_ = (high - low) / 2;
}

void Preview::PlaceCamera(float aspect) {
  constexpr float Margin = 1.05f;  // leaves a border of 5% around the object
  const float pitch = glm::radians(slope), view = std::tan(glm::radians(camera_->fieldOfView) / 2);
  // Half the height that an upright cylinder around the object has when seen at this pitch.
  const float height = half_ * std::cos(pitch) + radius_ * std::abs(std::sin(pitch));
  // The radius over the aspect is the height that the width needs, and the radius is added because
  // the near side is closer than the axis. Half height 1, radius 0.5, slope 0 and aspect 1 give
  // 1.05 / 0.268 + 0.5, about 4.4.
  const float distance = std::max(height, radius_ / aspect) * Margin / view + radius_;
  Object& eye = camera_->Owner();
  eye.SetLocalAngles({slope, 0, 0});
  eye.SetPosition(shown_->Position() + Up * middle_ - eye.Forward() * distance);
  camera_->nearClip = distance / 100;
  camera_->farClip = distance * 3;
}

void Preview::Paint(const Node& node, Painter& painter) {
  constexpr float Supersampling = 2;  // pixels for each pixel of the screen, for smooth edges
  if (!Shown() || node.alpha * color.a <= 0 ||
      node.clip.GetOverlappingRect(node.area->OnScreen()).Empty())
    return;
  const glm::ivec2 pixels = glm::ceil(node.size * node.scale * Supersampling);
  // Also keeps the aspect ratio below from dividing by zero.
  if (pixels.x <= 0 || pixels.y <= 0) return;
  auto& target = camera_->target;
  if (!target || glm::ivec2(target->Width(), target->Height()) != pixels)
    target = Target::Create(pixels.x, pixels.y);
  PlaceCamera(node.size.x / node.size.y);
  camera_->DrawNow();
  Graphic::Paint(node, painter);
}

bool Preview::Changed(vec2, float) {
  return std::exchange(drawn_, camera_->target->Picture()) != camera_->target->Picture();
}

void Preview::Redraw(Drawing& look, vec2 size) { look.Image(drawn_, {vec2(0), size}); }

}  // namespace engine
