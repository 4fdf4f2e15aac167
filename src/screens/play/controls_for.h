#pragma once

#include "engine/canvas/canvas.h"

/// Shows what is below it only to a player who uses fingers, or only to one with mouse and
/// keyboard. What was used last counts, so that both can be had at once. Hidden buttons still do
/// what their keys ask of them.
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
