#include "engine/canvas/layout.h"
#include "screens/play/controls_for.h"

/// The row of buttons for what could be done now. It stands beside the block in the hand, or higher
/// up in a window that is too narrow for that.
class OffersRow : public engine::Component {
 public:
  engine::vec2 beside{0}, above{0};  // the row's two places, in canvas units from the lower middle
  DESCRIBE(OffersRow, engine::Component, beside, above)

  void OnGui() override {
    constexpr float JumpButton = 178;  // what it takes at the right edge, for fingers
    const bool touch = ControlsFor::InUse() == ControlsFor::Hands::Touch;
    const float halfWindow = Owner().Parent()->Get<engine::Area>()->Size().x / 2;
    auto& area = *Owner().Get<engine::Area>();
    const bool fits = beside.x + area.size.x + (touch ? JumpButton : 0) <= halfWindow;
    area.position = fits ? beside : above;
    area.pivot.x = fits ? 0 : 0.5f;
    Owner().Get<engine::HorizontalLayout>()->align =
        fits ? engine::TextAlign::MiddleLeft : engine::TextAlign::MiddleCenter;
  }
};
REGISTER_COMPONENT(OffersRow)
