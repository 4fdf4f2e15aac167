#pragma once

#include "engine/canvas/canvas.h"

/// Marks the canvas that holds all screens. It survives scene changes, and is drawn below the
/// canvases of other scenes.
class GameCanvasRoot : public engine::Component {
 public:
  DESCRIBE(GameCanvasRoot, engine::Component)

  /// The canvas that holds all screens, or null if there is none.
  static engine::Canvas* Canvas();

  void OnCreated() override;
};
