#pragma once

#include "screens/play/hud_element.h"

namespace States {

/// A read-out that shows a level as a row of equal pictures, such as hearts. Its first child is the
/// picture to copy, with an Image named "full" that is filled. An Animator on the same object gets
/// the trigger "Bump" when the level changes.
class PictureRow : public HudElement {
 public:
  int count = 5;  // the number of pictures, such as hearts, in the row
  DESCRIBE(PictureRow, HudElement, count)

  /// Fills the fraction `current` / `max` of the row. A `max` of 0 hides the row.
  void SetLevel(float current, float max);

  bool Wanted() const override { return max_ > 0; }
  void OnGui() override;

 private:
  float current_ = 0, max_ = 0;
  float shown_ = -1;  // how many of the row's pictures are drawn filled; -1 before the first update
};

}  // namespace States
