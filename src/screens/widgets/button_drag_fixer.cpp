#include "engine/canvas/button.h"
#include "engine/canvas/pointer.h"

namespace GameUI {

/// Belongs on the object of a ScrollView. A ScrollView takes a moving finger for a drag, and
/// cancels the click on the button below the finger. This component clicks the button after all if
/// the finger stayed near the place where it came down.
class ButtonDragFixer : public engine::Component,
                        public engine::BeginDrag,
                        public engine::Drag,
                        public engine::EndDrag {
 public:
  float maxDistance = 75;  // pixels
  DESCRIBE(ButtonDragFixer, engine::Component, maxDistance)

  void OnBeginDrag(const engine::Pointer& finger) override {
    const engine::Object* pressed = engine::Pointers::At(finger.start);
    button_ = pressed ? pressed->GetInParents<engine::Button>() : nullptr;
  }
  void OnDrag(const engine::Pointer& finger) override {
    if (glm::distance(finger.start, finger.position) >= maxDistance) button_ = nullptr;
  }
  void OnEndDrag(const engine::Pointer&) override {
    if (button_) {
      engine::Pointers::Clicking(button_->Owner());
      engine::Pointers::Send(button_->Owner(), &engine::Submit::OnSubmit);
    }
    button_ = nullptr;
  }

 private:
  engine::Ref<engine::Button> button_;
};
REGISTER_COMPONENT(ButtonDragFixer)

}  // namespace GameUI
