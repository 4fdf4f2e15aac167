#include "engine/store/store.h"
#include "voxel/core/engine.h"

namespace {
using Dunmarl::ExampleInventory;

/// On the player: the next game begins with the block in the hand that this one ended with.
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
