#include "crafting/blueprints/blueprint_controller.h"

#include "common/core/fill_in.h"
#include "crafting/blueprints/blueprint_craftable_object.h"
#include "economy/publisher/rm.h"
#include "engine/core/clock.h"
#include "engine/graphics/camera.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "player/hover/camera_events_sender.h"
#include "player/hover/voxel_hover_action.h"
#include "player/inventory/tickets_manager.h"
#include "player/inventory/tickets_module.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "ports/player_port.h"
#include "ports/quests.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/popups/toast_manager.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(BlueprintController)

using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Common::Managers::TranslationsManager;
using Common::Utils::FillIn;
using Dunmarl::Engine, Dunmarl::Index, Dunmarl::VoxelInfo;
using engine::vec3;
using Gameplay::Audio::GameSound, Gameplay::Audio::MixersManager;
using Popup = States::GenericPopupStateStartParameter;
using enum GameplayActionButton;

namespace {
BlueprintManager& Plans() { return Manager::Get<BlueprintManager>(); }

struct PopupText {
  const char *key, *english;
  bool isDestructive = false;
};
constexpr PopupText No{"date.no", "No"}, Yes{"date.yes", "Yes", true},
    Cancel{"menu.cancel", "Cancel"}, Ok{"menu.ok", "OK"};

/// Opens a popup with a question, in which `number` replaces {0}. The right button closes the popup
/// and calls `accepted`.
void Ask(PopupText question, int number, PopupText left, PopupText right,
         std::function<void()> accepted) {
  auto& screens = Manager::Get<StateMachineManager>();
  auto popup = std::make_shared<Popup>();
  popup->configureMessage =
      Popup::Text("", FillIn(TranslationsManager::GetText(question.key, question.english), number));
  popup->configureLeftButton = Popup::Button(left.key, left.english);
  const auto makeButton = right.isDestructive ? Popup::DestructiveButton : Popup::Button;
  popup->configureRightButton = makeButton(right.key, right.english, [&screens, accepted] {
    screens.PopState();
    accepted();
  });
  screens.PushState<States::GenericPopupState>(popup);
}
}  // namespace

void BlueprintController::OnCreated() {
  if (auto* camera = Owner().GetInChildren<engine::Camera>()) cam_ = camera->Owner();
  if (Manager::Contains<BlueprintManager>())
    Plans().finished.Add(*this, [this](const auto& building) { Celebrate(building); });
}

vec3 BlueprintController::Eyes() const {
  const vec3 camera = cam_->Position(), forward = cam_->Forward();
  const float toHead = glm::dot(Owner().Position() + engine::Up - camera, forward);
  return camera + forward * std::max(toHead, 0.0f);
}

void BlueprintController::OnFrame() {
  auto* view = States::GameplayStateConnector::Current();
  const auto* movement = Owner().Get<Dunmarl::PlayerMovement>();
  const PlacedBlueprint* plan = nullptr;
  if (view && cam_ && Manager::Contains<BlueprintManager>() && movement && !movement->inCutscene())
    plan = Plans().FindNear(Eyes());
  // A player who lets the button go and presses it again still wants to build the plan, unless he
  // has turned to something else.
  constexpr float MinCosine = 0.966f;  // of the angle by which he may turn, 15 degrees
  goesOnBuilding_ = goesOnBuilding_ && view &&
                    (view->addButton->Get<engine::Button>()->Held() ||
                     (plan && glm::dot(cam_->Forward(), builtTowards_) > MinCosine));
  if (!plan) return Stop();
  if (plan->placedBlueprintData().buildsItself) {
    fillOffered_.Release();
  } else if (!fillOffered_) {
    fillOffered_ = Common::Claim(view->Get(FILL_BLUEPRINT_BUTTON).offered);
    view->SetButtonCallback(FILL_BLUEPRINT_BUTTON, [this] { OnFillInstantly(); });
  }
  const Aim aim = FindAim(*plan);
  Mark(aim);
  UseHands(aim);
}

BlueprintController::Aim BlueprintController::FindAim(const PlacedBlueprint& plan) const {
  const vec3 eyes = Eyes(), forward = cam_->Forward();
  auto blocksView = [](std::span<const VoxelInfo> cells) {
    if (cells.empty()) return false;
    const std::uint16_t id = cells.back().GetVoxel();
    if (id != Engine::usefulIDs.blueprintID)
      return Engine::Traits[id].collider != Dunmarl::ColliderType::none;
    return !Dunmarl::PlayerPort::get().StandsIn({cells.back().Position(), vec3(1)});
  };
  const auto hit = Engine::VoxelGridRaycast(eyes, forward, RAYCAST_DISTANCE, blocksView);
  // The search for the next block starts ahead of the player, because blocks at the player's feet
  // are out of view.
  const vec3 ahead = eyes + 3.0f * engine::Normalized({forward.x, 0, forward.z});
  if (blocksView(hit)) {
    const Index position(glm::round(hit.back().Position()));
    const PlacedBlueprint* owner = Plans().FindAt(position);
    if (owner && hit.back().GetVoxel() == Engine::usefulIDs.blueprintID)
      return {owner->Find(position), true, true};
    // Aiming at a built block of the plan selects the nearest missing block.
    const auto* missing =
        owner ? owner->FindNext(hit.back().Position(), eyes, RAYCAST_DISTANCE) : nullptr;
    if (missing) return {missing, true};
  }
  // A player who stands in the plan or goes on building it builds all that is in reach, wherever he
  // looks.
  if (goesOnBuilding_ || plan.bounds.Contains(Owner().Position()))
    if (const auto* inReach = plan.FindNext(ahead, eyes, RAYCAST_DISTANCE)) return {inReach, true};
  const auto* next = plan.FindNext(ahead);
  if (!next) return {};
  const vec3 offset = next->position.ToVector3() - eyes;
  const float distance = glm::length(offset);
  /// Whether the next block is in reach and near the middle of the view. The larger `cosine` is,
  /// the nearer to the middle the block must be.
  auto isReached = [&](float cosine) {
    return distance <= RAYCAST_DISTANCE && glm::dot(offset, forward) > cosine * distance;
  };
  // A player who aims just past the highlighted block, at the terrain behind it, still selects the
  // highlighted block. If he aims at nothing in reach, it may be farther from the middle.
  if (blocksView(hit))
    return {next, glm::distance(eyes, hit.back().Position()) > distance && isReached(0.93f)};
  return {next, isReached(0.5f)};
}

void BlueprintController::Mark(const Aim& aim) {
  if (!highlightBlock_ && highlightBlockTemplate)
    highlightBlock_ = engine::Instantiate(*highlightBlockTemplate);
  if (!highlightBlock_) return;
  highlightBlock_->SetActive(aim.cell != nullptr);
  if (!aim.cell) return;
  highlightBlock_->SetPosition(aim.cell->position.ToVector3());
  highlightBlock_->Child(0).SetActive(aim.reachable);
}

void BlueprintController::UseHands(const Aim& aim) {
  auto* hands = Owner().Get<CameraEventsSender>()->GetHoverAction<VoxelHoverAction>();
  if (!hands) return;
  reachable_ = aim.reachable;
  if (aim.reachable) target_ = aim.cell->position;
  // While the player goes on building the plan, the button never places the block in his hand,
  // which would end up in the house.
  hands->SetCustomAddAction(ButtonAction::Of<&BlueprintController::OnAdd>(*this),
                            aim.reachable || goesOnBuilding_);
  hands->SetCustomDeleteAction(ButtonAction::Of<&BlueprintController::OnDelete>(*this), aim.exact);
  hands->customAddHint = aim.cell && !aim.reachable
                             ? ButtonAction::Of<&BlueprintController::TellToGoToArrow>(*this)
                             : ButtonAction();
  auto* frame = aim.reachable ? engine::FindFirst<SelectedBlock>() : nullptr;
  if (frame) frame->Show(CellAt(target_));
}

void BlueprintController::Stop() {
  UseHands({});
  if (!highlightBlock_ && !fillOffered_) return;
  fillOffered_.Release();
  engine::Destroy(highlightBlock_.Get());
  highlightBlock_ = nullptr;
}

void BlueprintController::OnAdd() {
  builtTowards_ = cam_->Forward();
  if (!reachable_) return TellToGoToArrow();
  goesOnBuilding_ = true;
  if (PlayerGraphic* body = Player::Figure()) body->Swing();
  const std::uint16_t block = Plans().GetRealVoxel(target_);
  if (!Plans().FillVoxelInPosition(target_))
    return Tell("blueprint.step.aside", "Step aside: the last block goes where you stand!");
  MixersManager::Play(GameSound::BLOCK_PLACE);
  Quests::get().OnBlockPut(block);
}

void BlueprintController::TellToGoToArrow() {
  if (highlightBlock_ && highlightBlock_->Active())
    Tell("blueprint.go.to.arrow", "Go to the arrow!");
}

void BlueprintController::Tell(const char* key, const char* english) {
  constexpr float Seconds = 3;
  const double now = engine::Clock::Time();
  if (now < nextHintTime_) return;
  nextHintTime_ = now + 2 * Seconds;
  Manager::Get<ToastManager>().ShowToast(TranslationsManager::GetText(key, english), Seconds);
}

void BlueprintController::OnDelete() {
  const PlacedBlueprint* plan = Plans().FindAt(target_);
  if (!plan || plan->placedBlueprintData().buildsItself) return;  // the player has paid for it
  Ask({"blueprint.delete", "Are you sure you want to delete this blueprint?"}, 0, No, Yes,
      [position = target_] { Plans().DeleteBlueprint(position); });
}

void BlueprintController::OnFillInstantly() {
  const PlacedBlueprint* aimed = Plans().FindAt(target_);
  const PlacedBlueprint* plan = aimed ? aimed : Plans().FindNear(Eyes());
  if (!plan) return;
  auto build = [position = plan->Cells().front().position] {
    if (const auto* there = Plans().FindAt(position)) Plans().InstantFillAllBlueprint(*there);
  };
  if (!Manager::Contains<TicketsManager>()) {
    Ask({"blueprint.fill", "Fill blueprint instantly?"}, 0, Cancel, Ok, [build] {
      RM::PostReward("Blueprint", [build](bool granted) {
        if (granted) build();
      });
    });
    return;
  }
  using Common::Managers::TicketsModule;
  const int price = Gameplay::ModelManager::Of<TicketsModule>().GetFillBlueprintPrice();
  Ask({"fill.blueprint.for.resource", "Do you want to fill blueprint for {0} {ticket|tickets}?"},
      price, Cancel, Ok,
      [price, build] { Manager::Get<TicketsManager>().SpendOrOffer(price, build); });
}

void BlueprintController::Celebrate(const PlacedBlueprint& building) const {
  const PlacedBlueprintData& data = building.placedBlueprintData();
  MixersManager::Play(GameSound::DANCE_CHEER);
  Manager::Get<ToastManager>().ShowToast(
      FillIn(TranslationsManager::GetText("blueprint.finished", "{0}: finished!"),
             BlueprintCraftableObject::Title(data.dataName, data.craftableId)),
      2.5f);
  if (!finishedTemplate) return;
  const vec3 top = building.bounds.Max() - building.bounds.center;
  for (float side : {-0.5f, 0.5f})
    engine::Instantiate(*finishedTemplate)
        .SetPosition(building.bounds.center + vec3(top.x * side, top.y * 0.6f, -top.z * side));
}
