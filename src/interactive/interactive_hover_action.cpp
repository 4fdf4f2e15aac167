#include "engine/input/input.h"
#include "interactive/interactive_object.h"
#include "interactive/seat.h"
#include "player/hover/hover_actions_connector.h"
#include "player/player.h"
#include "voxel/behaviours/voxel_events.h"

/// Offers to use the object or block that the player aims at, or else the nearest one. A seated
/// player is offered to get up instead.
class InteractivePrefabHoverAction : public HoverAction {
  using Self = InteractivePrefabHoverAction;

 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    if (hoverContext.movement().inCutscene()) return;
    if (Seat::Taken())
      return hoverContext.EnableUseAction(ButtonAction::Of<&Self::GetUp>(*this),
                                          {Attention::Occupied});

    const auto block = FindBlock(
        aim, NearRange{}, [](const Dunmarl::VoxelInfo& cell) { return BlockIn(cell) != nullptr; });
    block_ = block.thing;
    if (block_)
      hoverContext.EnableUseAction(ButtonAction::Of<&Self::UseBlock>(*this), block.attention);

    const auto object =
        FindTarget<InteractiveObject>(aim, NearRange{}, &InteractiveObject::isUsable);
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
  void GetUp() {
    engine::Input::ViewChanged();  // or a double press would sit down again
    if (Seat* seat = Seat::Taken()) seat->GetUp();
  }

  Dunmarl::VoxelInfo block_;
};
static const HoverActionKind<InteractivePrefabHoverAction> objects{
    HoverActionType::CUSTOM_CUTSCENES};

/// Offers to use the object that the player stands in, such as a booth. If another object is closer
/// to him, that one is offered.
class StayInsideHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    InteractiveObject* object = hoverContext.movement().inCutscene() ? nullptr : Around();
    if (!object) return;
    // A person's distance is measured to the body, not to the area in which he can be used.
    const auto found = FindTarget<InteractiveObject>(
        aim, CreatureRange, [&](const InteractiveObject& other) { return &other == object; });
    const float distance = glm::distance(object->Owner().Position(), Player::get()->Feet());
    hoverContext.EnableUseAction(
        ButtonAction::Of<&InteractiveObject::OnUse>(*object),
        found.thing ? found.attention : Attention{Attention::Near, distance});
  }

 private:
  InteractiveObject* Around() {
    const engine::vec3 player = hoverContext.movement().Owner().Position();
    auto isAround = [&](const InteractiveObject* object) {
      return object && object->Owner().Active() && object->usableInside && object->isUsable &&
             object->Contains(player);
    };
    if (!isAround(around_)) {
      around_ = nullptr;
      for (auto* object : engine::FindAll<InteractiveObject>())
        if (isAround(object)) around_ = object;
    }
    return around_;
  }

  engine::Ref<InteractiveObject> around_;
};
static const HoverActionKind<StayInsideHoverAction> inside{HoverActionType::USABLE_INSIDE};
