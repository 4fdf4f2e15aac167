#include "player/hover/camera_events_sender.h"
#include "player/hover/voxel_hover_action.h"
#include "vehicles/rails/train_mountable.h"
#include "voxel/behaviours/auto_connection_rails_voxel_events.h"
#include "voxel/behaviours/spawn_template.h"
#include "voxel/core/engine.h"

namespace {
/// Makes the place button put a train on the aimed rails, whatever block is held, and the dig
/// button remove the aimed wagon.
class ContextTrainPlacementHoverAction : public HoverAction {
  using Self = ContextTrainPlacementHoverAction;

 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    auto* blocks = hoverContext.movement()
                       .Owner()
                       .Get<CameraEventsSender>()
                       ->GetHoverAction<VoxelHoverAction>();
    if (!blocks) return;
    const bool onRails =
        aim.voxelHit &&
        aim.voxelHit.GetVoxelType().Owner().Get<Dunmarl::AutoConnectionRailsVoxelEvents>();
    blocks->SetCustomAddAction(ButtonAction::Of<&Self::OnPlaceTrain>(*this), onRails);
    blocks->SetCustomDeleteAction(ButtonAction::Of<&Self::OnRemoveTrain>(*this), AimedWagon());
  }

 private:
  TrainMountable* AimedWagon() const {
    auto* car =
        hitInfo.collider ? hitInfo.collider->Owner().GetInParents<TrainMountable>() : nullptr;
    return car && car->followTrain && !car->isInUse() ? car : nullptr;
  }
  void OnPlaceTrain() {
    for (const auto& block : Dunmarl::Engine::Blocks)
      if (const auto* train = block ? block->Owner().Get<Dunmarl::SpawnTemplate>() : nullptr) {
        // The train costs nothing, so digging it up must not refund the held block.
        const auto held = std::exchange(Dunmarl::ExampleInventory::HeldBlock, 0);
        train->Spawn(hitInfo.voxelHit);
        Dunmarl::ExampleInventory::HeldBlock = held;
        return;
      }
  }
  void OnRemoveTrain() {
    if (auto* wagon = AimedWagon()) wagon->OnDig();
  }
};
const HoverActionKind<ContextTrainPlacementHoverAction> trainPlacement{
    HoverActionType::TRAIN_PLACEMENT};
}  // namespace
