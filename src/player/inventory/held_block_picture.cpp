#include "engine/animation/animator.h"
#include "engine/canvas/image.h"
#include "player/inventory/player_data.h"
#include "player/inventory/voxel_sprite.h"
#include "ports/crafting.h"
#include "voxel/core/engine.h"

/// Whether the player has used up the crafted block. Other blocks are never used up.
static bool IsUsedUp(std::uint16_t block) {
  return CraftingCatalogue::get().IsBlockCraftable(block) &&
         PlayerData::get().playerItems.GetCraftableCountByBlock(block) <= 0;
}

/// Shows the held block's icon in the Image on the same object, or its shadow if none is left. When
/// the held block changes, the button around the icon plays an animation.
class HeldBlockPicture : public engine::Component {
 public:
  DESCRIBE(HeldBlockPicture, engine::Component)

  void OnEnabled() override { shown_.reset(); }
  void OnGui() override {
    constexpr engine::Color Shadow{0.06f, 0.09f, 0.19f, 0.55f};
    const std::uint16_t held = Dunmarl::ExampleInventory::HeldBlock;
    if (!Dunmarl::Engine::EngineInstance) return;
    auto& image = *Owner().Get<engine::Image>();
    image.color = IsUsedUp(held) ? Shadow : engine::Color{1, 1, 1, 1};
    if (shown_ == held) return;
    shown_ = held;
    image.sprite = nullptr;
    engine::Guarded([&] { image.sprite = VoxelSprite::GetVoxelSprite(held); },
                    "Exception held block");
    image.SetEnabled(image.sprite != nullptr);
    if (std::exchange(animatedFor_, held) == held) return;
    if (auto* button = Owner().GetInParents<engine::Animator>()) button->SetTrigger("ButtonFocus");
  }

 private:
  /// The block whose icon is set; none after the HUD was hidden.
  std::optional<std::uint16_t> shown_;
  std::uint16_t animatedFor_ =
      Dunmarl::ExampleInventory::HeldBlock;  // the held block when the button was last animated
};
REGISTER_COMPONENT(HeldBlockPicture)
