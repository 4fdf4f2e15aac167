#include "interactive/interactive_object.h"
#include "interactive/seat.h"
#include "player/hover/hover_actions_connector.h"
#include "voxel/behaviours/voxel_events.h"

/// Uses the thing or the block that is aimed at. Who sits gets up first.
class InteractivePrefabHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    auto use = ButtonAction::Of<&InteractivePrefabHoverAction::OnUse>(*this);
    if (!hoverContext.movement().inCutscene() && (Seat::Taken() || Object() || AimedBlock()))
      hoverContext.onUseAction = use;
    else
      hoverContext.DisableUseAction(use);
  }

 private:
  static InteractiveObject* ObjectOf(const engine::Collider* seen) {
    auto* found = seen ? seen->Owner().GetInParents<InteractiveObject>() : nullptr;
    return found && found->isUsable ? found : nullptr;
  }
  InteractiveObject* Object() const {
    if (auto* aimed = ObjectOf(hitInfo.collider)) return aimed;
    return AimedBlock() ? nullptr : ObjectOf(hoverContext.beforeEyes());
  }
  UsableBlock* AimedBlock() const {
    using Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId;
    return dynamic_cast<UsableBlock*>(GetInstanceForVoxelId(hitInfo.voxelHit.GetVoxel()));
  }

  void OnUse() {
    if (Seat* seat = Seat::Taken())
      seat->GetUp();
    else if (auto* object = Object())
      object->OnUse();
    else if (auto* block = AimedBlock())
      block->OnUse(hitInfo.voxelHit);
  }
};
static const HoverActionKind<InteractivePrefabHoverAction> objects{
    HoverActionType::CUSTOM_CUTSCENES, 13};

/// Uses the booth or the cabin that the player stands in, when nothing else is aimed at.
class StayInsideHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    auto use = ButtonAction::Of<&StayInsideHoverAction::OnUse>(*this);
    if (!hoverContext.movement().inCutscene() && Around())
      hoverContext.EnableLowPriorityUseAction(use);
    else
      hoverContext.DisableUseAction(use);
  }

 private:
  InteractiveObject* Around() {
    const engine::vec3 player = hoverContext.movement().Owner().Position();
    auto isAround = [&](const InteractiveObject* one) {
      return one && one->Owner().Active() && one->usableInside && one->isUsable &&
             one->Contains(player);
    };
    if (!isAround(around_)) {
      around_ = nullptr;
      for (auto* one : engine::FindAll<InteractiveObject>())
        if (isAround(one)) around_ = one;
    }
    return around_;
  }
  void OnUse() {
    if (auto* object = Around()) object->OnUse();
  }

  engine::Ref<InteractiveObject> around_;
};
static const HoverActionKind<StayInsideHoverAction> inside{HoverActionType::USABLE_INSIDE, 16};
