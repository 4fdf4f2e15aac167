#include "engine/store/store.h"
#include "voxel/core/engine.h"

namespace {
using Dunmarl::ExampleInventory;

/// Saves which block the player holds, and restores it when the game starts. It belongs on the
/// player.
class HeldBlockMemory : public engine::Component {
 public:
  DESCRIBE(HeldBlockMemory, engine::Component)

  void OnStart() override {
    const auto held = static_cast<std::uint16_t>(engine::Store::GetInt(Key));
    if (held != 0 && Dunmarl::Engine::GetVoxelType(held).index == held)
      ExampleInventory::HeldBlock = held;
  }
  void OnFrame() override { engine::Store::Set(Key, ExampleInventory::HeldBlock); }

 private:
  static constexpr auto Key = "player.heldBlock";
};
REGISTER_COMPONENT(HeldBlockMemory)
}  // namespace
