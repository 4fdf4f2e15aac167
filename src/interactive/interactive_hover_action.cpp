#include "engine/bodies/physics.h"
#include "interactive/interactive_object.h"
#include "interactive/seat.h"
#include "player/hover/hover_actions_connector.h"
#include "player/player.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"

/// Uses the thing or the block that is aimed at. Who sits gets up first.
class InteractivePrefabHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    auto use = ButtonAction::Of<&InteractivePrefabHoverAction::OnUse>(*this);
    const bool isFree = !hoverContext.movement().inCutscene();
    const bool isAimedAt = isFree && (Seat::Taken() || AimedObject() || BlockIn(aim.voxelHit));
    const bool looksFor = isFree && !isAimedAt;
    near_ = looksFor ? FindNear() : nullptr;
    block_ = looksFor && !near_ ? FindNearBlock() : aim.voxelHit;
    if (isAimedAt)
      hoverContext.onUseAction = use;
    else if (near_ || (isFree && BlockIn(block_)))
      hoverContext.EnableLowPriorityUseAction(use);
    else
      hoverContext.DisableUseAction(use);
  }

 private:
  InteractiveObject* AimedObject() const {
    auto* found =
        hitInfo.collider ? hitInfo.collider->Owner().GetInParents<InteractiveObject>() : nullptr;
    return found && found->isUsable ? found : nullptr;
  }
  /// One right before the player. Many are low: seen over his shoulder they needn't be aimed at.
  static InteractiveObject* FindNear() {
    using namespace engine;
    constexpr float Reach = 2.2f, Straight = 0.7f;  // the cosine
    const Player* player = Player::get();
    if (!player || player->Carrier()) return nullptr;
    const vec3 eyes = player->Eyes().Position(), ahead = player->Owner().Forward();
    for (auto* one : FindAll<InteractiveObject>()) {
      const vec3 way = one->Owner().Position() - eyes, level(way.x, 0, way.z);
      if (!one->isUsable || !one->Owner().Active() || glm::length(level) > Reach ||
          std::abs(way.y) > Reach || glm::dot(Normalized(level), ahead) < Straight)
        continue;
      const auto hit = Physics::Ray(eyes, way, glm::length(way), {Layer::Seen, Triggers::Ignored});
      if (!hit || hit->object->GetInParents<InteractiveObject>() == one) return one;
    }
    return nullptr;
  }
  static UsableBlock* BlockIn(const Dunmarl::VoxelInfo& cell) {
    using Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId;
    return dynamic_cast<UsableBlock*>(GetInstanceForVoxelId(cell.GetVoxel()));
  }
  /// The same for blocks: a bench before his knees, or a chest a little beside them.
  static Dunmarl::VoxelInfo FindNearBlock() {
    constexpr float Knees = 0.5f;
    const Player* player = Player::get();
    if (!player || player->Carrier()) return {};
    const engine::vec3 knees = player->Feet() + engine::Up * Knees,
                       ahead = player->Owner().Forward(), right = player->Owner().Right();
    for (float aside : {0.0f, 0.7f, -0.7f, 2.5f, -2.5f})
      for (float far : {0.8f, 1.5f, 2.1f}) {
        const auto cell = Dunmarl::Engine::PositionToVoxelInfo(
            knees + engine::Normalized(ahead + right * aside) * far);
        if (BlockIn(cell)) return cell;
        if (!cell.chunk || !cell.GetVoxelType().GivesWay()) break;  // not through a wall
      }
    return {};
  }

  void OnUse() {
    if (Seat* seat = Seat::Taken())
      seat->GetUp();
    else if (auto* object = near_ ? near_.Get() : AimedObject())
      object->OnUse();
    else if (auto* found = BlockIn(block_))
      found->OnUse(block_);
  }

  engine::Ref<InteractiveObject> near_;
  Dunmarl::VoxelInfo block_;  // to use: the aimed one, or one near by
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
