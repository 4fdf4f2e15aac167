#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/image.h"

/// On an Image: shows the pictures of a sheet one after the other, again and again, from its upper
/// left corner on. All of them are equally large.
class MovingPicture : public engine::Component {
 public:
  int columns = 4, rows = 4;
  float picturesASecond = 8;
  DESCRIBE(MovingPicture, engine::Component, columns, rows, picturesASecond)

  void Show(const std::shared_ptr<engine::Texture>& sheet);
  void OnFrame() override;

 private:
  std::vector<std::shared_ptr<engine::Sprite>> pictures_;
  double began_ = 0;  // real time: the world waits meanwhile
};
