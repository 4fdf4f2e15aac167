// Riding on tamed animals.
#include "engine/input/input.h"
#include "mobs/following.h"
#include "mobs/pets/pettable.h"
#include "player/hover/hover_actions_connector.h"
#include "player/movement/mountable.h"
#include "player/movement/wait_for_world_load.h"
#include "player/player.h"
#include "screens/play/key_hint.h"
#include "voxel/core/standing.h"
#include "worlds/storage/chunk_records.h"

namespace {
/// Makes an animal rideable. Its behaviour tree is off while the player rides.
class MountableMob : public Mountable, public Remembered {
 public:
  DESCRIBE(MountableMob, Mountable)

  void MountMob(engine::Object& rider) override {
    if (auto* mob = Owner().Get<AnimalMob>()) {
      mob->ResetLook();
      mob->SetMountMode(true);
      CreatureMarks::get().HandleMobIndicator(*mob);
    }
    Mountable::MountMob(rider);
    if (isFlying)
      ShowKeyHint("heli.keys", "Space lifts you up, Control sets you down");
    else
      ShowKeyHint("ride.keys", "Press V to see yourself ride, and Space to jump");
  }
  void Unmount() override {
    Mountable::Unmount();
    HideKeyHint();
    if (auto* mob = Owner().Get<AnimalMob>()) {
      mob->SetMountMode(false);
      StepAside(*mob);
      CreatureMarks::get().HandleMobIndicator(*mob);
    }
    simulateMovement(false);
  }

  void Recall(const Common::Model::Settings& /*record*/) override { StartRoutine(MakeRoom()); }

 private:
  /// Moves the animal beside the player if the game was closed during a ride, because both return
  /// to the same position then.
  engine::Routine MakeRoom() {
    constexpr float Near = 1;  // units between the player and an animal that he stands in
    while (!WaitForWorldLoad::IsOverAt(Owner().Position())) co_await engine::NextFrame();
    const Player* player = Player::get();
    auto* mob = Owner().Get<AnimalMob>();
    if (player && mob && !mob->mountMode() &&
        glm::distance(player->Feet(), mob->groundPosition()) < Near)
      BringToPlayer(*mob, *player);
  }

  /// Moves the animal in front of the player, who gets off on the spot.
  static void StepAside(Mob& mob) {
    namespace Standing = Dunmarl::Standing;
    const Standing::Body room{.width = mob.Width(), .height = mob.Height()};
    const auto position = Standing::Nearest(mob.Owner().ToWorld({1.8f, 0.1f, 1.5f}), room);
    if (position && glm::distance(*position, mob.Owner().Position()) < 4)
      mob.Owner().SetPosition(*position);
  }
};
REGISTER_COMPONENT(MountableMob)

/// Offers to mount a tamed animal that the player aims at or stands near, and to get off again.
class MountMobsHoverAction : public HoverAction {
 public:
  explicit MountMobsHoverAction(HoverActionsConnector& context) : HoverAction(context) {
    context.gameplay().SetButtonCallback(
        GameplayActionButton::MOUNT_BUTTON,
        ButtonAction::Of<&MountMobsHoverAction::OnClickMount>(*this));
  }

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    const Mountable* ridden = hoverContext.movement().currentlyMounted();
    mountable_ = FindTarget<Mountable>(aim, CreatureRange, [this](const Mountable& mountable) {
                   return IsTamed(mountable.Owner());
                 }).thing;
    if (ridden || (mountable_ && !hoverContext.movement().IsParked()))
      hoverContext.gameplay().SetButtonAvaibility(GameplayActionButton::MOUNT_BUTTON, true);
  }

 private:
  /// In editions without taming, every animal counts as tamed.
  bool IsTamed(const engine::Object& creature) const {
    const auto* pet = creature.GetInParents<Pettable>();
    return !pet || pet->tamed() || !hoverContext.IsHoverActionEnabled(HoverActionType::TAME_MOBS);
  }
  void OnClickMount() {
    engine::Input::ViewChanged();  // or a double press would get off again
    auto& movement = hoverContext.movement();
    if (movement.IsMounted())
      movement.Unmount();
    else if (mountable_)
      movement.Mount(*mountable_);
  }

  engine::Ref<Mountable> mountable_;
};
const HoverActionKind<MountMobsHoverAction> riding{HoverActionType::MOUNT_MOBS};
}  // namespace
