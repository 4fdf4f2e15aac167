/*
 * Cuts a sprite sheet into sprites once, in Show, and then picks the one to display from the
 * elapsed time, so a slow frame skips pictures instead of slowing the loop.
 */
#include "guides/moving_picture.h"

#include "engine/core/clock.h"

REGISTER_COMPONENT(MovingPicture)

void MovingPicture::Show(const std::shared_ptr<engine::Texture>& sheet) {
  pictures_.clear();
  began_ = engine::Clock::SinceStart();
  if (!sheet) return;
  const engine::vec2 size(sheet->Width() / columns, sheet->Height() / rows);
  for (int i = 0; i < columns * rows; ++i) {
    // Rows are counted from the bottom here: in a 4 by 4 sheet, picture 5 gets column 1 and row 4
    // - 1 - 1 = 2.
    const engine::vec2 corner(float(i % columns) * size.x, float(rows - 1 - i / columns) * size.y);
    auto picture = std::make_shared<engine::Sprite>(sheet, engine::vec4(corner, size));
    picture->smooth = true;
    pictures_.push_back(std::move(picture));
  }
  OnFrame();
}

void MovingPicture::OnFrame() {
  if (pictures_.empty()) return;
  // At 8 pictures a second, 2.5 seconds give 20, which wraps to picture 4 of 16.
  const double shown = (engine::Clock::SinceStart() - began_) * picturesASecond;
  Owner().Get<engine::Image>()->sprite = pictures_[std::size_t(shown) % pictures_.size()];
}
