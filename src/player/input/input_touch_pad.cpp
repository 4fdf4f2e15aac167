/*
 * Collects one frame's look input in a value that all pads share. Drag events store it, Value
 * reads it and the late frame clears it, so a reader must poll in between. While the mouse is
 * captured, its movement is used instead.
 */
#include "player/input/input_touch_pad.h"

#include "engine/canvas/image.h"
#include "engine/input/input.h"
#include "options/global_settings.h"

REGISTER_COMPONENT(InputTouchPad)
REGISTER_COMPONENT(TurnsViewWhileHeld)

using engine::vec2;

namespace {
engine::Ref<InputTouchPad> pad;  // the pad that was enabled last
vec2 dragged{0};
}  // namespace

vec2 InputTouchPad::Value() {
  if (!pad || !pad->Running()) return vec2(0);
  bool caught = engine::Input::MouseCaptured();
  vec2 moved = caught ? engine::Input::MouseMovement() * pad->sensitivity : dragged;
  return moved * GlobalSettings::sensitivity();
}

void InputTouchPad::OnStart() {
  auto* image = Owner().Get<engine::Image>();
  if (image && invisible) image->color = {1, 1, 1, 0};
}

void InputTouchPad::OnEnabled() {
  pad = this;
  dragged = vec2(0);
}
void InputTouchPad::OnDisabled() { dragged = vec2(0); }
void InputTouchPad::OnLateFrame() { dragged = vec2(0); }
void InputTouchPad::OnPointerUp(const engine::Pointer&) { dragged = vec2(0); }

void InputTouchPad::OnDrag(const engine::Pointer& finger) {
  // Overwrites instead of adding, so the last of several drags in a frame counts: 10 pixels at 0.1
  // give 1.
  dragged = finger.movement * sensitivity;
}

void TurnsViewWhileHeld::OnDrag(const engine::Pointer& finger) {
  if (pad) pad->OnDrag(finger);
}
