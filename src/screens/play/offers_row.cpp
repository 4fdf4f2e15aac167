#include "engine/canvas/layout.h"
#include "screens/play/controls_for.h"

/// Positions the row of buttons for the actions that are possible now. The row is beside the held
/// block, or above it if the window is too narrow.
class OffersRow : public engine::Component {
 public:
  // The row's two positions, in canvas units from the bottom centre
  engine::vec2 beside{0}, above{0};
  DESCRIBE(OffersRow, engine::Component, beside, above)

  void OnGui() override {
    constexpr float JumpButton = 178;  // the width that the touch button for jumping takes up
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
