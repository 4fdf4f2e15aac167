#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/camera.h"

/// A camera's field of view in degrees: a base value, which the player can set, plus temporary
/// changes. The changes can end in any order.
///
///   Lens::Change hurry_;                      // a member of a car
///   hurry_.Widen(camera, 10);
///   hurry_.End();                             // also done when the member is destroyed
class Lens : public engine::Component {
 public:
  DESCRIBE(Lens, engine::Component)

  static Lens& Of(engine::Camera& camera);
  float Base() const { return base_; }
  void SetBase(float degrees);

  class Change {
   public:
    Change() = default;
    Change(Change&&) = delete;
    ~Change() { End(); }
    /// Adds `degrees` to the field of view, replacing this change's earlier amount. Negative
    /// narrows.
    void Widen(engine::Camera& camera, float degrees);
    void End();
    explicit operator bool() const { return bool(lens_); }

   private:
    friend class Lens;
    engine::Ref<Lens> lens_;
    float degrees_ = 0;
  };

 private:
  void Adjust();

  float base_ = 60;
  std::vector<const Change*> changes_;
};
