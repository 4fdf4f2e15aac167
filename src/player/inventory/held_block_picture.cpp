#include "engine/animation/animator.h"
#include "engine/canvas/image.h"
#include "player/inventory/voxel_sprite.h"
#include "voxel/core/engine.h"

/// Shows the block in the player's hand in the Image beside it. Another one draws the eye to the
/// button around it.
class HeldBlockPicture : public engine::Component {
 public:
  DESCRIBE(HeldBlockPicture, engine::Component)

  void OnEnabled() override { shown_.reset(); }
  void OnGui() override {
    const std::uint16_t held = Dunmarl::ExampleInventory::HeldBlock;
    if (!Dunmarl::Engine::EngineInstance || shown_ == held) return;
    shown_ = held;
    auto& image = *Owner().Get<engine::Image>();
    image.sprite = nullptr;
    engine::Guarded([&] { image.sprite = VoxelSprite::GetVoxelSprite(held); },
                    "Exception held block");
    image.SetEnabled(image.sprite != nullptr);
    if (std::exchange(known_, held) == held) return;
    if (auto* button = Owner().GetInParents<engine::Animator>()) button->SetTrigger("ButtonFocus");
  }

 private:
  std::optional<std::uint16_t> shown_;                          // since the view is seen again
  std::uint16_t known_ = Dunmarl::ExampleInventory::HeldBlock;  // when the eye was last drawn
};
REGISTER_COMPONENT(HeldBlockPicture)
