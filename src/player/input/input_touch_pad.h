#pragma once

#include "engine/canvas/pointer.h"

/// The screen area where dragging a finger turns the view. While it is enabled, it also reports the
/// movement of a captured mouse.
class InputTouchPad : public engine::Component,
                      public engine::Drag,
                      public engine::PointerDown,
                      public engine::PointerUp {
 public:
  float sensitivity = 0.1f;  // the base look input for one pixel of movement
  bool invisible = true;     // makes the area's image transparent
  DESCRIBE(InputTouchPad, engine::Component, sensitivity, invisible)

  /// Returns this frame's look input: the pixels moved, times `sensitivity` and the player's
  /// sensitivity option. Call it from OnFrame.
  static engine::vec2 Value();

  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnDrag(const engine::Pointer& finger) override;
  void OnPointerDown(const engine::Pointer&) override {}  // keeps the press from the parents
  void OnPointerUp(const engine::Pointer&) override;
};

/// On a button that is held: the finger that holds it turns the view, too.
class TurnsViewWhileHeld : public engine::Component, public engine::Drag {
 public:
  DESCRIBE(TurnsViewWhileHeld, engine::Component)
  void OnDrag(const engine::Pointer& finger) override;
};
