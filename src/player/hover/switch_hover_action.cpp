#include "framework/audio/mixers_manager.h"
#include "player/hover/hover_actions_connector.h"
#include "voxel/behaviours/switch_voxel_events.h"
#include "voxel/core/engine.h"

/// Switches lamps on and off.
class SwitchHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    if (Hovered())
      hoverContext.EnableUseAction(ButtonAction::Of<&SwitchHoverAction::OnSwitch>(*this),
                                   {Attention::Aimed});
  }

 private:
  const Dunmarl::SwitchVoxelEvents* Hovered() const {
    using Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId;
    return dynamic_cast<const Dunmarl::SwitchVoxelEvents*>(
        GetInstanceForVoxelId(hitInfo.voxelHit.GetVoxel()));
  }
  void OnSwitch() {
    const auto* hovered = Hovered();
    if (!hovered) return;
    hovered->Switch(hitInfo.voxelHit);
    hitInfo.voxelHit.chunk->FlagToUpdate();  // shows it, and has it saved
    Gameplay::Audio::MixersManager::Play(Gameplay::Audio::GameSound::BUTTON_CLICK);
  }
};
static const HoverActionKind<SwitchHoverAction> switches{HoverActionType::SWITCH_VOXEL};
