#include "interactive/interactive_object.h"
#include "interactive/seat.h"
#include "player/hover/hover_actions_connector.h"
#include "player/player.h"
#include "voxel/behaviours/voxel_events.h"

/// Uses the object or block that is aimed at or near. A seated player gets up instead.
class InteractivePrefabHoverAction : public HoverAction {
  using Self = InteractivePrefabHoverAction;

 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    if (hoverContext.movement().inCutscene()) return;
    if (Seat* seat = Seat::Taken())
      return hoverContext.EnableUseAction(ButtonAction::Of<&Seat::GetUp>(*seat),
                                          {Attention::Occupied});

    const auto block = FindBlock(
        aim, ArmsLength, [](const Dunmarl::VoxelInfo& cell) { return BlockIn(cell) != nullptr; });
    block_ = block.thing;
    if (block_)
      hoverContext.EnableUseAction(ButtonAction::Of<&Self::UseBlock>(*this), block.attention);

    const auto object =
        FindTarget<InteractiveObject>(aim, ArmsLength, &InteractiveObject::isUsable);
    if (object.thing)
      hoverContext.EnableUseAction(ButtonAction::Of<&InteractiveObject::OnUse>(*object.thing),
                                   object.attention);
  }

 private:
  static UsableBlock* BlockIn(const Dunmarl::VoxelInfo& cell) {
    using Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId;
    return dynamic_cast<UsableBlock*>(GetInstanceForVoxelId(cell.GetVoxel()));
  }
  void UseBlock() {
    if (auto* block = BlockIn(block_)) block->OnUse(block_);
  }

  Dunmarl::VoxelInfo block_;
};
static const HoverActionKind<InteractivePrefabHoverAction> objects{
    HoverActionType::CUSTOM_CUTSCENES};

/// Uses the booth or the cabin that the player stands in. It ranks like anything else that is near.
class StayInsideHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    InteractiveObject* object = hoverContext.movement().inCutscene() ? nullptr : Around();
    if (!object) return;
    // A person ranks by his body, like all others, and not by the space in which he can be used.
    const auto found = FindTarget<InteractiveObject>(
        aim, CreatureRange, [&](const InteractiveObject& one) { return &one == object; });
    const float distance = glm::distance(object->Owner().Position(), Player::get()->Feet());
    hoverContext.EnableUseAction(
        ButtonAction::Of<&InteractiveObject::OnUse>(*object),
        found.thing ? found.attention : Attention{Attention::Near, distance});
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

  engine::Ref<InteractiveObject> around_;
};
static const HoverActionKind<StayInsideHoverAction> inside{HoverActionType::USABLE_INSIDE};
