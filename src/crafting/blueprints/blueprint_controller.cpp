#include "crafting/blueprints/blueprint_controller.h"

#include "common/core/fill_in.h"
#include "crafting/blueprints/blueprint_craftable_object.h"
#include "economy/publisher/rm.h"
#include "engine/core/clock.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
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
  heldOn_ = heldOn_ && view && view->addButton->Get<engine::Button>()->Held();
  if (!plan) return Stop();
  NoticeTurn();
  if (plan->placedBlueprintData().buildsItself) {
    fillOffered_.Release();
  } else if (!fillOffered_) {
    fillOffered_ = Common::Claim(view->Get(FILL_BLUEPRINT_BUTTON).offered);
    view->SetButtonCallback(FILL_BLUEPRINT_BUTTON, [this] { OnFillInstantly(); });
  }
  aim_ = FindAim(*plan);
  Mark();
  UseHands();
}

void BlueprintController::NoticeTurn() {
  constexpr float MinCosine = 0.966f;  // of the angle by which the player may turn, 15 degrees
  if (!heldOn_ && glm::dot(cam_->Forward(), builtTowards_) < MinCosine) builtTowards_ = vec3(0);
}

bool BlueprintController::GoesOnBuilding(bool aimsBeside) const {
  // A player who aims beside the plan for longer wants to place the block in his hand there.
  constexpr double LongestPause = 3;  // seconds
  const bool isSoon = engine::Clock::Time() < builtTime_ + LongestPause;
  return heldOn_ || (builtTowards_ != vec3(0) && (isSoon || !aimsBeside));
}

/// Whether the position is in the plan's box or above it, as on the roof.
static bool IsInOrAbove(const PlacedBlueprint& plan, vec3 position) {
  position.y = std::min(position.y, plan.bounds.Max().y);
  return plan.bounds.Contains(position);
}

BlueprintController::Aim BlueprintController::FindAim(const PlacedBlueprint& plan) const {
  const vec3 eyes = Eyes(), forward = cam_->Forward();
  auto blocksView = [](std::span<const VoxelInfo> cells) {
    if (cells.empty()) return false;
    const std::uint16_t id = cells.back().GetVoxel();
    if (id == Engine::usefulIDs.blueprintID)
      return !Dunmarl::PlayerPort::get().StandsIn({cells.back().Position(), vec3(1)});
    if (Engine::GetVoxelType(id).isThatFlower)
      return Plans().FindAt(Index(glm::round(cells.back().Position()))) != nullptr;
    return Engine::Traits[id].collider != Dunmarl::ColliderType::none;
  };
  const auto line = Engine::VoxelGridRaycast(eyes, forward, RAYCAST_DISTANCE, blocksView);
  const VoxelInfo* hit = blocksView(line) ? &line.back() : nullptr;

  // A player who aims at a block of a plan builds that block, or the missing one nearest to it.
  const Index position(hit ? glm::round(hit->Position()) : vec3(0));
  const PlacedBlueprint* aimed = hit ? Plans().FindAt(position) : nullptr;
  if (aimed && hit->GetVoxel() == Engine::usefulIDs.blueprintID) return {position, true, true};
  if (aimed)
    if (const auto* missing = aimed->FindNext(hit->Position(), eyes, RAYCAST_DISTANCE))
      return {missing->position, true};

  // A player who stands in the plan builds all that is in reach, wherever he looks. Once he has
  // begun it, he can also place the block in his hand beside it.
  const VoxelInfo& reached = Owner().Get<CameraEventsSender>()->raycastHitInfo().voxelHit;
  const bool aimsBeside = !aimed && reached && !IsInOrAbove(plan, reached.Adjacent().Position());
  const bool isInside = IsInOrAbove(plan, Owner().Position()) && !(aimsBeside && plan.IsBegun());
  const bool goesOn = GoesOnBuilding(aimsBeside);
  // The search for the next block starts ahead of the player, because blocks at the player's feet
  // are out of view.
  const vec3 ahead = eyes + 3.0f * engine::Normalized({forward.x, 0, forward.z});
  if (isInside || goesOn)
    if (const auto* inReach = plan.FindNext(ahead, eyes, RAYCAST_DISTANCE))
      return {inReach->position, true, false, !isInside};

  const auto* next = plan.FindNext(ahead);
  if (!next) return {.goesOn = goesOn};
  const vec3 offset = next->position.ToVector3() - eyes;
  const float distance = glm::length(offset);
  // A player who aims just past the highlighted block, at the terrain behind it, still selects the
  // highlighted block. If he aims at nothing in reach, it may be farther from the middle.
  const bool isBehind = !hit || glm::distance(eyes, hit->Position()) > distance;
  const float minCosine = hit ? 0.93f : 0.5f;
  const bool reachable =
      distance <= RAYCAST_DISTANCE && isBehind && glm::dot(offset, forward) > minCosine * distance;
  // The player looks up at an arrow out of reach, through the plan's own ceiling. The block in his
  // hand would end up there.
  const bool looksUpAtArrow =
      aimed && offset.y > distance / 2 && glm::dot(offset, forward) > 0.93f * distance;
  return {next->position, reachable, false, goesOn || looksUpAtArrow};
}

void BlueprintController::Mark() {
  if (!highlightBlock_ && highlightBlockTemplate)
    highlightBlock_ = engine::Instantiate(*highlightBlockTemplate);
  if (!highlightBlock_) return;
  highlightBlock_->SetActive(aim_.cell.has_value());
  if (!aim_.cell) return;
  highlightBlock_->SetPosition(aim_.cell->ToVector3());
  highlightBlock_->Child(0).SetActive(aim_.reachable);
}

void BlueprintController::UseHands() {
  auto& sender = *Owner().Get<CameraEventsSender>();
  auto* hands = sender.GetHoverAction<VoxelHoverAction>();
  if (!hands) return;
  const bool isForPlan = aim_.reachable || aim_.goesOn;
  hands->SetCustomAddAction(ButtonAction::Of<&BlueprintController::OnAdd>(*this), isForPlan);
  hands->SetCustomDeleteAction(ButtonAction::Of<&BlueprintController::OnDelete>(*this), aim_.exact);
  hands->customAddHint = aim_.cell && !aim_.reachable
                             ? ButtonAction::Of<&BlueprintController::TellToGoToArrow>(*this)
                             : ButtonAction();
  // The frame shows the block that the place button builds, or else the one that can be dug.
  auto* frame = isForPlan ? engine::FindFirst<SelectedBlock>() : nullptr;
  const VoxelInfo framed = aim_.reachable ? CellAt(*aim_.cell) : sender.raycastHitInfo().voxelHit;
  if (frame && framed)
    frame->Show(framed);
  else if (frame)
    frame->Hide();
}

void BlueprintController::Stop() {
  builtTowards_ = vec3(0);
  aim_ = {.goesOn = heldOn_};
  UseHands();
  if (!highlightBlock_ && !fillOffered_) return;
  fillOffered_.Release();
  engine::Destroy(highlightBlock_.Get());
  highlightBlock_ = nullptr;
}

void BlueprintController::OnAdd() {
  if (!aim_.reachable) return TellToGoToArrow();
  if (!aim_.goesOn || heldOn_) {
    builtTime_ = engine::Clock::Time();
    builtTowards_ = cam_->Forward();
  }
  heldOn_ = true;
  if (PlayerGraphic* body = Player::Figure()) body->Swing();
  const Index target = *aim_.cell;
  const std::uint16_t block = Plans().GetRealVoxel(target);
  if (!Plans().FillVoxelInPosition(target))
    return Tell("blueprint.step.aside", "Step aside: the last block goes where you stand!");
  // The next click would put the block in the player's hand onto the finished building.
  if (!Plans().FindAt(target)) engine::Input::ViewChanged();
  MixersManager::Play(GameSound::BLOCK_PLACE);
  Quests::get().OnBlockPut(block);
}

void BlueprintController::TellToGoToArrow() {
  if (highlightBlock_ && highlightBlock_->Active())
    Tell("blueprint.go.to.arrow", "Go to the arrow!");
}

void BlueprintController::Tell(const char* key, const char* english) {
  constexpr float Seconds = 3, Pause = 0.5f;
  const double now = engine::Clock::Time();
  if (now < nextHintTime_) return;
  nextHintTime_ = now + Seconds + Pause;
  Manager::Get<ToastManager>().ShowToast(TranslationsManager::GetText(key, english), Seconds);
}

void BlueprintController::OnDelete() {
  const PlacedBlueprint* plan = Plans().FindAt(*aim_.cell);
  if (!plan || plan->placedBlueprintData().buildsItself) return;  // the player has paid for it
  Ask({"blueprint.delete", "Are you sure you want to delete this blueprint?"}, 0, No, Yes,
      [position = *aim_.cell] { Plans().DeleteBlueprint(position); });
}

void BlueprintController::OnFillInstantly() {
  const PlacedBlueprint* aimed = aim_.cell ? Plans().FindAt(*aim_.cell) : nullptr;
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
