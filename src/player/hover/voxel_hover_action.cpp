#include "player/hover/voxel_hover_action.h"

#include "common/scene/any_press.h"
#include "common/scene/camera_handle.h"
#include "engine/bodies/capsule_mover.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "engine/input/input.h"
#include "framework/config/translations_manager.h"
#include "player/hover/doors_hover_action.h"
#include "player/inventory/player_data.h"
#include "player/looks/player_graphic.h"
#include "player/movement/player_controller.h"
#include "player/player.h"
#include "ports/crafting.h"
#include "ports/quests.h"
#include "ports/survival.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"
#include "voxel/behaviours/auto_connection_rails_voxel_events.h"
#include "voxel/behaviours/one_time_spawner_events.h"
#include "voxel/behaviours/spawn_template.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"
#include "voxel/core/free_blocks.h"

using Dunmarl::VoxelInfo;
using engine::vec3;
using enum GameplayActionButton;

static const HoverActionKind<VoxelHoverAction> common{HoverActionType::COMMON};

VoxelHoverAction::VoxelHoverAction(HoverActionsConnector& context)
    : HoverAction(context), selectedBlock_(engine::FindFirst<SelectedBlock>()) {
  auto& view = context.gameplay();
  view.SetButtonCallback(ADD_BUTTON, ButtonAction::Of<&VoxelHoverAction::OnAdd>(*this));
  view.SetButtonCallback(DIG_BUTTON, ButtonAction::Of<&VoxelHoverAction::OnDig>(*this));
  view.SetButtonCallback(ROTATE_BUTTON, ButtonAction::Of<&VoxelHoverAction::OnRotate>(*this));
}

void VoxelHoverAction::SetCustomAddAction(const ButtonAction& action, bool wanted) {
  if (wanted || customAddAction == action) customAddAction = wanted ? action : ButtonAction();
}
void VoxelHoverAction::SetCustomDeleteAction(const ButtonAction& action, bool wanted) {
  if (wanted || customDeleteAction == action) customDeleteAction = wanted ? action : ButtonAction();
}

/// Returns the free cell above the player's head if he looks up between four walls. From inside
/// such a shaft, he can't aim at a block's side next to which a roof could be placed.
static VoxelInfo MissingRoof() {
  using enum Dunmarl::Direction;
  // The player must look up more steeply than MinSlope, where 0 is level and 1 is straight up. His
  // head is Head units above his feet.
  constexpr float MinSlope = 0.5f, Head = 1.5f;
  const Player* player = Player::get();
  const engine::Camera* camera = CameraHandle::Main();
  if (!player || !camera || camera->Owner().Forward().y < MinSlope) return {};
  const VoxelInfo head = Dunmarl::Engine::PositionToVoxelInfo(player->Feet() + engine::Up * Head);
  if (!head) return {};
  for (Dunmarl::Direction side : {forward, back, left, right})
    if (head.Next(side).GetVoxelType().GivesWay()) return {};
  VoxelInfo roof = head.Next(up);
  if (!roof || !roof.GetVoxelType().GivesWay()) return {};
  roof.adjacentIndex = roof.index;
  return roof;
}

static void LookAt(const VoxelInfo& cell) {
  using Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId;
  if (auto* block = GetInstanceForVoxelId(cell.GetVoxel())) block->OnLook(cell);
}

void VoxelHoverAction::Update(const RaycastHitInfo& aim) {
  HoverAction::Update(aim);
  auto& view = hoverContext.gameplay();
  if (view.Get(DIG_BUTTON).hidden) return ClearTarget();  // a driver can't dig or build
  view.SetButtonAvaibility(ADD_BUTTON, true);
  view.SetButtonAvaibility(DIG_BUTTON, true);

  thing_ = RemovableOf(aim.collider);
  guard_ = aim.collider ? aim.collider->Owner().GetInParents<BlockGuard>() : nullptr;
  cell_ = thing_ ? VoxelInfo() : DoorsHoverAction::DoorOf(aim.collider);
  isDoor_ = bool(cell_);
  if (!thing_ && !isDoor_) cell_ = aim.voxelHit;
  outOfReach_ = !cell_ && !aim.collider;
  if (cell_) LookAt(cell_);
  view.SetButtonAvaibility(ROTATE_BUTTON, cell_ ? cell_.GetVoxelType().canRotate && MayRotateCell()
                                                : thing_ && thing_->CanBeTurned());
  UpdateOutline();
  if (Dunmarl::Engine::EditMode) UpdateDeveloperCursor();
}

Removable* VoxelHoverAction::RemovableOf(const engine::Collider* collider) const {
  auto* thing = collider ? collider->Owner().GetInParents<Removable>() : nullptr;
  const bool taming = hoverContext.IsHoverActionEnabled(HoverActionType::TAME_MOBS);
  return thing && thing->CanBeDespawned(taming) ? thing : nullptr;
}

void VoxelHoverAction::UpdateDeveloperCursor() {
  constexpr float Range = 9999.9f;
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera || !States::IsPlaying()) return;
  // A captured mouse has no cursor: the ray goes through the crosshair.
  const auto ray = engine::Input::MouseCaptured()
                       ? engine::Camera::Ray{camera->Owner().Position(), camera->Owner().Forward()}
                       : camera->RayThrough(engine::Input::MousePosition());
  if (const VoxelInfo cell = Dunmarl::Engine::VoxelRaycast(ray.origin, ray.direction, Range, false))
    LookAt(cell);
  else if (selectedBlock_)
    selectedBlock_->Hide();
}

void VoxelHoverAction::UpdateOutline() {
  if (!selectedBlock_ || customAddAction || customDeleteAction) return;
  if (const VoxelInfo framed = CellToBuildAt())
    selectedBlock_->Show(framed);
  else
    selectedBlock_->Hide();
}

VoxelInfo VoxelHoverAction::CellToBuildAt() const {
  return cell_ || thing_ ? cell_ : MissingRoof();
}

void VoxelHoverAction::ClearTarget() {
  hitInfo = {};
  thing_ = nullptr;
  cell_ = {};
  outOfReach_ = false;
  if (selectedBlock_) selectedBlock_->Hide();
}

bool VoxelHoverAction::CanAddBlock(const VoxelInfo& cell) const {
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera) return false;
  // Below the feet and above the head, a block can't be too close: the player builds bridges and
  // roofs there.
  if (const auto* body = hoverContext.movement().Owner().Get<engine::CapsuleMover>()) {
    constexpr float Half = 0.5f, Overlap = 0.1f;
    const float middle = cell.Adjacent().Position().y;
    const engine::Bounds space = body->WorldBounds();
    if (middle + Half < space.Min().y + Overlap || middle - Half > space.Max().y - Overlap)
      return true;
  }
  const float distance = glm::distance(camera->Owner().Position(), cell.Position());
  if (!hoverContext.movement().IsGrounded()) return distance > 2.7f;
  return (distance >= 1.3f && camera->Owner().Forward().y > -0.7f) || distance > 2.4f;
}

/// Whether the block spawns a boat or an animal that can only be placed on water.
static bool NeedsWater(std::uint16_t held) {
  using Dunmarl::Engine;
  return Engine::GetVoxelType(held).isPlacingInWater &&
         Engine::GetVoxelTemplate(held).Get<Dunmarl::OneTimeSpawnerEvents>();
}

/// Returns the first water cell that the player looks at if the held block needs water, or an empty
/// cell.
static VoxelInfo WaterAimedAt(std::uint16_t held) {
  using Dunmarl::Engine;
  constexpr float MaxDistance = 12;
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera || !NeedsWater(held)) return {};
  const engine::Object& eyes = camera->Owner();
  VoxelInfo water = Engine::VoxelGridRaycastFor(eyes.Position(), eyes.Forward(), MaxDistance,
                                                Engine::usefulIDs.waterBlockID);
  if (water) water.adjacentIndex = water.index;
  return water;
}

static void ShowToast(const char* key, const char* english) {
  using namespace Common::Managers;
  constexpr float Seconds = 2;
  if (Manager::Contains<ToastManager>())
    Manager::Get<ToastManager>().ShowToast(TranslationsManager::GetText(key, english), Seconds);
}

/// Tells that the held thing belongs onto water or rails. Returns false if it needs neither.
static bool TellNeeds(std::uint16_t held) {
  if (NeedsWater(held))
    ShowToast("hands.needs.water", "Put it onto water!");
  else if (Dunmarl::Engine::GetVoxelTemplate(held).Get<Dunmarl::SpawnTemplate>())
    ShowToast("hands.needs.rails", "Put it onto rails!");
  else
    return false;
  return true;
}

void VoxelHoverAction::ShowOutOfReachHint() {
  constexpr double MinInterval = 60;  // seconds between two hints that a block is too far away
  const double now = engine::Clock::Time();
  if (!outOfReach_ || now < nextHintTime_) return;
  nextHintTime_ = now + MinInterval;
  TellDistance();
}

void VoxelHoverAction::TellDistance() const {
  constexpr float SteepSlope = -0.5f;
  const engine::Camera* camera = CameraHandle::Main();
  if (camera && camera->Owner().Forward().y < SteepSlope)
    ShowToast("hands.go.nearer", "Too far away. Go nearer!");
  else
    ShowToast("hands.too.far", "Too far away. Look down a little!");
}

void VoxelHoverAction::OnAdd() {
  if (customAddAction) return customAddAction();
  if (PlayerGraphic* body = Player::Figure()) body->Swing();
  if (isDoor_) return DoorsHoverAction::Open(hoverContext, cell_);
  const std::uint16_t held = Dunmarl::ExampleInventory::HeldBlock;
  const bool crafted = CraftingCatalogue::get().IsBlockCraftable(held);
  PlayerItems& items = PlayerData::get().playerItems;
  if (crafted && items.GetCraftableCountByBlock(held) <= 0)
    return States::OpenMenu("Crafting", held);
  VoxelInfo aimed = WaterAimedAt(held);
  const bool isAtWater = bool(aimed);
  if (!aimed) aimed = CellToBuildAt();
  if (!aimed && hitInfo.collider && hitInfo.collider->Owner().GetInParents<DrivenVehicle>()) {
    if (!TellNeeds(held)) ShowToast("hands.needs.ground", "Put it onto the ground!");
    return;
  }
  // A player who can't place a thing that he has made is always told why.
  if (!aimed)
    return crafted ? TellDistance() : customAddHint ? customAddHint() : ShowOutOfReachHint();
  if (!CanAddBlock(aimed))
    return crafted ? ShowToast("hands.too.near", "Too near. Look a little farther away!") : void();
  const VoxelInfo target = aimed.GetVoxelType().isThatFlower ? aimed : aimed.Adjacent();
  if (!hoverContext.OnVoxelPlace(aimed)) {
    if (isAtWater)
      ShowToast("hands.needs.room", "It has no room here!");
    else
      TellNeeds(held);
    return;
  }
  if (crafted)
    items.UseCraftableBlock(held, 1);
  else
    Dunmarl::MarkAsFree(target);
  if (crafted && items.GetCraftableCountByBlock(held) <= 0) {
    // The button opens the crafting page now. A player who holds it on, or clicks twice, doesn't
    // ask for that. If he has only held it on, there is no press to repeat, and ViewChanged would
    // ignore all other keys, too.
    hoverContext.gameplay().addButton->Get<engine::Button>()->OnPointerUp({});
    if (AnyPress::Now()) engine::Input::ViewChanged();
  }
  Quests::get().OnBlockPut(held);
}

bool VoxelHoverAction::CarriesTrain() const {
  using namespace engine;
  if (!cell_.GetVoxelType().Owner().Get<Dunmarl::AutoConnectionRailsVoxelEvents>()) return false;
  const Physics::Sphere above{cell_.Position() + Up * 0.5f, 0.4f};
  return std::ranges::any_of(Physics::Overlap(above, {Layer::RaycastDefault, Triggers::Ignored}),
                             [this](const Collider* collider) { return RemovableOf(collider); });
}

void VoxelHoverAction::OnDig() {
  if (customDeleteAction) return customDeleteAction();
  if (PlayerGraphic* body = Player::Figure()) body->Swing();
  if (thing_)
    thing_->OnDig();
  else if (cell_ && MayDigCell())
    hoverContext.OnVoxelDestroyed(cell_);
  else
    ShowOutOfReachHint();
}

void VoxelHoverAction::OnRotate() {
  if (thing_ && thing_->CanBeTurned())
    thing_->OnTurn();
  else if (cell_ && MayRotateCell() && !CarriesTrain())
    hoverContext.OnVoxelRotate(cell_);
}

/// The VoxelHoverAction of editions with monster nights. Nothing can be built during such a night.
class SurvivalVoxelHoverAction : public VoxelHoverAction {
 public:
  using VoxelHoverAction::VoxelHoverAction;

  void Update(const RaycastHitInfo& aim) override {
    const bool night = Survival::get().nightActivated();
    hiddenRotateButton_ = hoverContext.gameplay().SetButtonVisibility({ROTATE_BUTTON}, !night);
    night ? ClearTarget() : VoxelHoverAction::Update(aim);
  }

 private:
  States::Hidden hiddenRotateButton_;
};
static const HoverActionKind<SurvivalVoxelHoverAction> survival{HoverActionType::SURVIVAL_COMMON};
