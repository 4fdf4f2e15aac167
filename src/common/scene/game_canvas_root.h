#pragma once

#include "engine/canvas/canvas.h"

/// Marks the canvas of all screens. It stays when scenes change, below what other scenes draw.
class GameCanvasRoot : public engine::Component {
 public:
  DESCRIBE(GameCanvasRoot, engine::Component)

  /// None if no canvas is marked.
  static engine::Canvas* Canvas();

  void OnCreated() override;
};
