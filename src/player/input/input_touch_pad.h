#pragma once

#include "engine/canvas/pointer.h"

/// An area of the screen on which a finger turns the view. A caught mouse turns it as well, while
/// there is such an area.
class InputTouchPad : public engine::Component,
                      public engine::Drag,
                      public engine::PointerDown,
                      public engine::PointerUp {
 public:
  float sensitivity = 0.1f;  // of what it tells, for one pixel
  bool invisible = true;     // hides the image that catches the fingers
  DESCRIBE(InputTouchPad, engine::Component, sensitivity, invisible)

  /// How far the finger moved in this frame, times this sensitivity and the one the player chose
  /// among the options. For frame calls.
  static engine::vec2 Value();

  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnDrag(const engine::Pointer& finger) override;
  void OnPointerDown(const engine::Pointer&) override {}  // so that the press stays here
  void OnPointerUp(const engine::Pointer&) override;
};
