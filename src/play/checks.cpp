// Checks that must hold at any moment of play. The test-script command `fumble` runs them while it
// presses random keys and buttons.
#include <map>

#include "combat/weapons/armed_player.h"
#include "combat/weapons/bow.h"
#include "crafting/crafting_manager.h"
#include "engine/canvas/stage.h"
#include "engine/canvas/text.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/graphics/window.h"
#include "engine/walkthrough/check.h"
#include "engine/walkthrough/command.h"
#include "framework/managers/canvas_manager.h"
#include "mobs/pets/pettable.h"
#include "player/inventory/player_data.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "player/progress/progress_counter.h"
#include "screens/play/play.h"
#include "screens/popups/top_notification.h"
#include "vehicles/vehicle_controller.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"
#include "worlds/storage/saved_world_manager.h"

namespace {
using Common::Managers::Manager;
using engine::Join, engine::vec2, engine::vec3;
namespace Standing = Dunmarl::Standing;

/// Returns the HUD, or null while another screen or the loading cover is on top of it.
const States::GameplayStateConnector* VisibleHud() {
  const auto* view = States::GameplayStateConnector::Current();
  return view && States::IsPlaying() && !view->loadingInjector->Owner().ActiveSelf() ? view
                                                                                     : nullptr;
}

struct ButtonOnScreen {
  const engine::Object* object;
  engine::Rect space;  // in pixels
};

std::vector<ButtonOnScreen> VisibleButtons(const States::GameplayStateConnector& view) {
  std::vector<ButtonOnScreen> buttons;
  for (const engine::Node& node : engine::Stage::Nodes()) {
    const engine::Object& object = *node.object;
    const bool isButton = object.Get<engine::Button>() || object.Get<GameUI::SimpleRepeatArea>() ||
                          object.Get<GameUI::SimpleRepeatButton>();
    if (!isButton || node.alpha <= 0 || &object == &view.rotateButton->Owner() ||
        !object.IsInside(view.Owner()))
      continue;
    engine::Rect space = node.area->OnScreen();
    const vec2 margin = space.Size() * 0.1f;  // the corners of round buttons are empty
    buttons.push_back({&object, {space.min + margin, space.max - margin}});
  }
  return buttons;
}

std::string ProblemOfButtons(const States::GameplayStateConnector& view, vec2 window) {
  const auto buttons = VisibleButtons(view);
  const std::string at = Join(" at ", window.x, "x", window.y);
  for (auto button = buttons.begin(); button != buttons.end(); ++button) {
    const engine::Rect visible = button->space.GetOverlappingRect({vec2(0), window});
    if (!visible.Empty() && !(visible == button->space))
      return Join("the button ", button->object->Name(), " leaves the window", at);
    for (auto other = button + 1; other != buttons.end(); ++other)
      if (!visible.Empty() && !button->space.GetOverlappingRect(other->space).Empty() &&
          !other->object->IsInside(*button->object))
        return Join("the buttons ", button->object->Name(), " and ", other->object->Name(),
                    " overlap", at);
  }
  return "";
}

const engine::Check buttonsDontOverlap([]() -> std::string {
  if (!VisibleHud()) return "";
  const vec2 before(engine::Window::Width(), engine::Window::Height());
  auto resize = [](vec2 size) {
    engine::Window::SetSize(int(size.x), int(size.y));
    // The panel over an animal follows a new window size one frame later.
    for (int frame = 0; frame < 2; ++frame) engine::Loop::Frame(engine::FrameSeconds);
  };
  std::string problem;
  for (const vec2 size : {vec2(1280, 720), vec2(800, 450), vec2(720, 1280)}) {
    resize(size);
    if (const auto* view = VisibleHud()) problem = ProblemOfButtons(*view, size);
    if (!problem.empty()) break;
  }
  resize(before);
  return problem;
});

const engine::Check bodiesAreOutsideBlocks([]() -> std::string {
  const Player* player = Player::get();
  if (!player || !States::IsWorldOpen()) return "";
  std::vector<std::pair<const engine::Object*, vec3>> bodies;  // each with its centre
  if (!player->Carrier()) bodies.emplace_back(&player->Owner(), player->Owner().Position());
  for (const auto* pet : engine::FindAll<Pettable>())
    if (const auto* mob = pet->Owner().Get<Mob>(); mob && pet->tamed())
      bodies.emplace_back(&mob->Owner(), mob->groundPosition() + engine::Up * (mob->Height() / 2));
  for (const auto* vehicle : engine::FindAll<VehicleController>()) {
    const engine::Object& object = vehicle->Owner();
    const auto* hull = object.GetInChildren<engine::Collider>();
    bodies.emplace_back(&object, hull ? hull->WorldBounds().center : object.Position());
    const vec3 aboveWaterline = object.Position() + engine::Up;
    if (vehicle->isWaterVehicle() && Standing::At(aboveWaterline) == Standing::Matter::Water)
      return Join(object.Name(), " is under water");
  }
  for (const auto& [body, middle] : bodies) {
    if (middle.y < Dunmarl::PlayerMovement::MAX_DEPTH) return body->Name() + " is below the land";
    if (Standing::IsSolid(middle))
      return Join(body->Name(), " is inside solid blocks at ",
                  engine::Value<vec3>::Print(glm::round(middle)));
  }
  return "";
});

const engine::Check boatsLetThePlayerOutOntoDryGround([]() -> std::string {
  const auto* vehicle = VehicleController::Driven();
  if (!vehicle || !vehicle->isWaterVehicle()) return "";
  const vec3 place = Player::get()->Movement().PlaceOnFoot().position;
  if (Standing::At(place) != Standing::Matter::Water) return "";
  return Join("who gets off the ", vehicle->Owner().Name(), " is in the water");
});

const engine::Check nobodyFallsForever([]() -> std::string {
  // A fall takes five seconds at most, even out of the world and down again from above it.
  constexpr double MaxFall = 8, MaxPause = 2;  // seconds of a fall, and between two checks of one
  static double begun = 0, checked = 0;
  static float height = 0;
  const Player* player = Player::get();
  if (!player || !States::IsWorldOpen()) return "";
  const auto& body = player->Movement();
  const float moved = std::abs(player->Feet().y - std::exchange(height, player->Feet().y));
  const bool falls = moved > 1 && !player->Carrier() && !body.IsGrounded() && !body.isFlying() &&
                     !body.Underwater();
  const double now = engine::Clock::Time(), pause = now - std::exchange(checked, now);
  if (!falls || pause < 0 || pause > MaxPause) begun = now;
  return now > begun + MaxFall ? "the player falls for ever" : "";
});

const engine::Check messagesAreShownSoon([]() -> std::string {
  constexpr float MaxWait = 10;  // seconds that a message may wait until it is shown
  if (!Manager::Contains<Common::Managers::CanvasManager>()) return "";
  const auto& canvas = Manager::Get<Common::Managers::CanvasManager>().canvas();
  for (const auto* messages : canvas.Owner().GetAllInChildren<TopNotification>(engine::Search::All))
    if (messages->LongestWait() > MaxWait)
      return Join("messages wait for too long at ", messages->Owner().Name());
  return "";
});

const engine::Check countsOfArrowsAreEqual([]() -> std::string {
  const auto* view = VisibleHud();
  const auto* fighter = ArmedPlayer::get();
  if (!view || !view->arrows || !fighter || !engine::As<BowController>(fighter->weapon()))
    return "";
  const engine::Object* slot = view->Owner().Find("weaponSlot/count");
  const std::string quiver = view->arrows->text, bow = slot ? slot->Get<engine::Text>()->text : "";
  if (quiver.starts_with(bow + "/")) return "";
  return Join("the HUD shows ", quiver, " and ", bow, " arrows at once");
});

using Counts = std::map<int, int>;  // the number of items for each craftable's id

/// Counts the crafted blocks in the inventory, on the ground, and in each loaded chunk. Beds aren't
/// counted, because they have two blocks, nor are vehicles and animals, which have none.
std::map<std::string, Counts> CountCraftedBlocks(const std::string& world) {
  auto& crafting = Manager::Get<CraftingManager>();
  std::map<std::string, Counts> places;
  auto add = [](Counts& place, const Craftable* thing, int count) {
    if (thing && thing->craftableType == Craftable::type::Block &&
        !thing->IsOneOf({"BedVoxelEvents", "OneTimeSpawnerEvents",
                         "OneTimeSaveTransformSpawnerVoxelEvents", "SpawnTemplate",
                         "ChestInteractiveObject"}))
      place[thing->id] += count;
  };
  Counts& bag = places["bag"];
  for (const auto& [id, count] : PlayerData::get().playerItems.GetCurrentBlocks())
    add(bag, crafting.GetCraftable(id), count);
  Counts& ground = places[world + " ground"];
  if (const auto* pickups = engine::FindFirst<Pickups>())
    pickups->ForEach([&](const Pickup& pickup, vec3) {
      if (pickup.kind == PickupKind::Craftable) add(ground, crafting.GetCraftable(pickup.id), 1);
    });
  for (const auto& [index, chunk] : Dunmarl::ChunkManager::Chunks) {
    if (!chunk->VoxelsDone) continue;
    Counts& land = places[Join(world, ' ', index.x, ' ', index.y, ' ', index.z)];
    for (const std::uint16_t block : chunk->VoxelData)
      if (Dunmarl::Engine::GetVoxelType(block).blockCategory == Dunmarl::Category::craftable)
        add(land, crafting.GetCraftableFromBlock(block), 1);
  }
  return places;
}

struct {
  std::map<std::string, Counts> places;  // what each place held when it was last counted
  Counts surplus;                        // how many more of each there are than at first
  int crafted = 0;                       // how many things the player has ever made
  std::string world;                     // the id of the world of the last check
  double time = 0;                       // the real time of the last check, in seconds
} known;
const engine::LoopStep forget(engine::Phase::Reset, [] { known = {}; });

/// Crafted blocks move between the inventory, the ground and the land. Their number only changes by
/// crafting.
const engine::Check craftedBlocksAreKept([]() -> std::string {
  const auto world =
      States::IsWorldOpen() ? Manager::Get<SavedWorldManager>().GetLoadedWorld() : nullptr;
  if (!world) return "";
  // The items are counted anew after a longer pause between two checks, because other commands may
  // have added or removed some.
  constexpr double MaxPause = 2;
  const double now = engine::Clock::UnscaledTime();
  const bool paused = now > std::exchange(known.time, now) + MaxPause;
  if (std::exchange(known.world, world->uniqueId) == world->uniqueId && paused)
    known.places.clear(), known.surplus.clear();
  if (!States::IsPlaying()) return "";

  for (auto& [place, counts] : CountCraftedBlocks(world->uniqueId)) {
    const auto [before, isNew] = known.places.try_emplace(place, counts);
    if (isNew) continue;
    for (const auto& [thing, count] : counts) known.surplus[thing] += count;
    for (const auto& [thing, count] : before->second) known.surplus[thing] -= count;
    before->second = std::move(counts);
  }
  const int crafted = ProgressCounter::get()->GetCountFor(Countables::ITEMS_CRAFTED);
  if (std::exchange(known.crafted, crafted) != crafted) known.surplus.clear();
  for (const auto& [thing, count] : known.surplus)
    if (count != 0)
      return Join("there are ", std::abs(count), count > 0 ? " more" : " fewer", " of \"",
                  Manager::Get<CraftingManager>().GetCraftable(thing)->name, "\" than before");
  return "";
});
}  // namespace
