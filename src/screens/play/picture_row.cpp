/*
 * Turns a level into a number of filled pictures and redraws the row only when that number
 * changes.
 */
#include "screens/play/picture_row.h"

#include "engine/animation/animator.h"
#include "engine/canvas/image.h"

namespace States {

REGISTER_COMPONENT(PictureRow)

void PictureRow::SetLevel(float current, float max) {
  current_ = current;
  max_ = max;
}

void PictureRow::OnGui() {
  // Even the smallest value above zero fills this fraction of the first picture.
  constexpr float MinVisible = 0.4f;
  float full = max_ > 0 ? current_ / max_ * float(count) : 0;
  // A level of 1 out of 100 with five pictures gives 0.05, which is raised to 0.4; zero stays
  // zero.
  if (full > 0) full = std::max(full, MinVisible);
  // The exchange stores the new value and returns the old one, so an unchanged level ends here.
  if (std::exchange(shown_, full) == full) return;
  while (int(Owner().ChildCount()) < count) engine::Instantiate(Owner().Child(0), &Owner());
  // With full at 2.5, five pictures get 1, 1, 0.5, 0 and 0.
  for (int i = 0; i < count; ++i)
    Owner().Child(i).Find("full")->Get<engine::Image>()->fillAmount =
        engine::Clamp01(full - float(i));
  if (auto* animator = Owner().Get<engine::Animator>()) animator->SetTrigger("Bump");
}

}  // namespace States
