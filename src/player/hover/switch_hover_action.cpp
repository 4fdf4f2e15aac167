/*
 * Finds a block that can be switched, remembers its cell in cell_ and offers the use key for it.
 * The click switches that cell, flags its chunk for an update and plays a click sound.
 */
#include "framework/audio/mixers_manager.h"
#include "player/hover/hover_actions_connector.h"
#include "voxel/behaviours/switch_voxel_events.h"
#include "voxel/core/engine.h"

/// Offers to switch lamps on and off.
class SwitchHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    const auto found = FindBlock(
        aim, NearRange{}, [](const Dunmarl::VoxelInfo& cell) { return SwitchOf(cell) != nullptr; });
    // Overwritten in each update, so it is empty when nothing fits and no offer is made.
    cell_ = found.thing;
    if (cell_)
      hoverContext.EnableUseAction(ButtonAction::Of<&SwitchHoverAction::OnSwitch>(*this),
                                   found.attention);
  }

 private:
  static const Dunmarl::SwitchVoxelEvents* SwitchOf(const Dunmarl::VoxelInfo& cell) {
    using Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId;
    return dynamic_cast<const Dunmarl::SwitchVoxelEvents*>(GetInstanceForVoxelId(cell.GetVoxel()));
  }
  void OnSwitch() {
    const auto* block = SwitchOf(cell_);
    // The block may have been replaced since the offer, so its type is checked again before the
    // cell's chunk is used.
    if (!block) return;
    block->Switch(cell_);
    // Comes after Switch, so that the update works from the new state.
    cell_.chunk->FlagToUpdate();  // rebuilds the chunk's mesh and saves the chunk
    Gameplay::Audio::MixersManager::Play(Gameplay::Audio::GameSound::BUTTON_CLICK);
  }

  Dunmarl::VoxelInfo cell_;
};
static const HoverActionKind<SwitchHoverAction> switches{HoverActionType::SWITCH_VOXEL};
