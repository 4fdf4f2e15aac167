#pragma once

#include "engine/canvas/canvas.h"

/// Shows its children only for touch input, or only for mouse and keyboard, depending on which the
/// player used last. Buttons that it hides still react to their keys.
///
///   <object name="touch"> <Area/> <ControlsFor hands="Touch"/> ... </object>
class ControlsFor : public engine::CanvasGroup {
 public:
  enum class Hands { Touch, Desktop } hands = Hands::Touch;
  DESCRIBE(ControlsFor, engine::CanvasGroup, hands)

  static Hands InUse();

  void OnEnabled() override { OnGui(); }
  void OnGui() override;
};
DESCRIBE_ENUM_IN(ControlsFor, Hands, Touch, Desktop)
