/*
 * Finds a block with a cutscene through FindBlock, keeps its cell in cell_ and offers the use key.
 * The click creates a container at that cell, turned like the block, and hands it to the player's
 * movement to start the cutscene. From then on the container looks after itself and goes away once
 * it has no children.
 */
#include "engine/core/log.h"
#include "player/hover/hover_actions_connector.h"
#include "voxel/behaviours/cutscene_voxel_events.h"

/// The parent of the object that carries the player. It destroys itself when that object is gone.
class CutsceneContainer : public engine::Component {
 public:
  DESCRIBE(CutsceneContainer, engine::Component)
  void OnLateFrame() override {
    if (Owner().ChildCount() == 0) engine::Destroy(&Owner());
  }
};
REGISTER_COMPONENT(CutsceneContainer)

/// Offers to use blocks that carry the player for a while, such as slides and trampolines.
class CutsceneHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    const auto found = FindBlock(aim, NearRange{}, [](const Dunmarl::VoxelInfo& cell) {
      return CutsceneOf(cell) != nullptr;
    });
    cell_ = found.thing;
    // FindBlock leaves out nearby blocks while the player is parked, but still returns the aimed
    // one, so the check is needed here too.
    if (cell_ && !hoverContext.movement().IsParked())
      hoverContext.EnableUseAction(ButtonAction::Of<&CutsceneHoverAction::OnCutsceneUse>(*this),
                                   found.attention);
  }

 private:
  static const Dunmarl::CutsceneVoxelEvents* CutsceneOf(const Dunmarl::VoxelInfo& cell) {
    using Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId;
    // An empty cell has no instance, and the cast of null stays null, so it never counts as a
    // cutscene block.
    return dynamic_cast<const Dunmarl::CutsceneVoxelEvents*>(
        GetInstanceForVoxelId(cell.GetVoxel()));
  }
  void OnCutsceneUse() {
    const auto* block = CutsceneOf(cell_);
    auto& player = hoverContext.movement();
    // The block is looked up again because the cell may have changed since Update.
    if (!block || !block->cutsceneAnimatorController)
      return engine::Log::Warning("Tried to play Cutscene with null animator!");
    if (player.movementBlock)
      return engine::Log::Info("Can't start cutscene during another cutscene.");
    auto& container = engine::CreateObject("CutsceneContainer");
    container.MoveToScene(player.Owner().GetScene());
    container.SetPosition(cell_.Position());
    container.SetAngles({0, cell_.GetVoxelFinalRotationInDegrees(), 0});
    player.StartCutscene(container, *block);
    // Added after StartCutscene, since the component destroys a container that has no child by its
    // next late frame.
    container.Add<CutsceneContainer>();
  }

  Dunmarl::VoxelInfo cell_;
};
static const HoverActionKind<CutsceneHoverAction> cutscenes{HoverActionType::CUTSCENES};
