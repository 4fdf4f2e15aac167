#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/image.h"

/// Plays a sprite sheet in a loop on the Image of its object. The frames have equal sizes and run
/// row by row from the upper left.
class MovingPicture : public engine::Component {
 public:
  int columns = 4, rows = 4;
  float picturesASecond = 8;
  DESCRIBE(MovingPicture, engine::Component, columns, rows, picturesASecond)

  void Show(const std::shared_ptr<engine::Texture>& sheet);
  void OnFrame() override;

 private:
  std::vector<std::shared_ptr<engine::Sprite>> pictures_;
  /// When the animation began, in real seconds, as the game is paused during a hint.
  double began_ = 0;
};
