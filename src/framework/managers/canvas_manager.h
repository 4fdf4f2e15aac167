#pragma once

#include "engine/canvas/canvas.h"
#include "framework/managers/manager.h"

namespace Common::Managers {

/// Provides the main UI canvas, which holds the screens and widgets.
class CanvasManager : public Manager {
 public:
  DESCRIBE(CanvasManager, Manager)

  /// Returns the canvas, and creates one if the scenes have none.
  engine::Canvas& canvas();
  void Init() override {}

 private:
  engine::Ref<engine::Canvas> mainCanvas_;
};

}  // namespace Common::Managers
