/*
 * Keeps the plans that stand in the world, from their placing until they are finished or deleted.
 * `placed_` runs from the oldest plan to the newest, and the newest plan with a cell at a position
 * owns it. Blocks come one at a time from the player through FillVoxelInPosition, or by themselves
 * from OnFrame once a plan builds itself; either way, Finish takes the completed plan out. The
 * land and the record of plans are saved separately, so a finished plan stays in the record until
 * the land with its blocks has been saved.
 */
#include "crafting/blueprints/blueprint_manager.h"

#include "crafting/blueprints/natural_land.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "framework/audio/mixers_manager.h"
#include "framework/stats/stats_manager.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "player/progress/progress_counter.h"
#include "ports/player_port.h"
#include "voxel/core/engine.h"
#include "voxel/store/chunk_data_files.h"

REGISTER_COMPONENT(BlueprintManager)

using Common::Managers::GameCallbacksManager, Common::Managers::StatsManager;
using Dunmarl::ChunkManager, Dunmarl::Engine, Dunmarl::Index, Dunmarl::VoxelInfo;
using Dunmarl::BlueprintDataFiles::ReadDataFromResources;
using engine::vec3;
using Gameplay::Audio::GameSound, Gameplay::Audio::MixersManager;

namespace {
// Visits the cells layer by layer from the bottom. Both corners are included, so (0, 0, 0) to (1,
// 0, 1) makes four cells.
template <class Visit>
void ForEachCell(Index low, Index high, const Visit& visit) {
  for (int y = low.y; y <= high.y; ++y)
    for (int z = low.z; z <= high.z; ++z)
      for (int x = low.x; x <= high.x; ++x) visit(Index(x, y, z));
}

/// Tells what to put into a cleared cell: water below the sea level if the site touches water, else
/// air.
class EmptyBlock {
 public:
  EmptyBlock(Index low, Index high) {
    // Looks one cell beyond the sides and the top, so a site beside a lake counts as well. This
    // happens once, before the callers change any cell, so their clearing can't affect the answer.
    ForEachCell(low - Index(1, 0, 1), high + Index(1, 1, 1), [this](Index position) {
      touchesWater_ |= CellAt(position).GetVoxel() == Engine::usefulIDs.waterBlockID;
    });
  }
  std::uint16_t At(Index position) const {
    const auto* land = Engine::TerrainGenerator.Get();
    // With a water height of 20, a cell at y = 19 gets water and one at y = 20 gets air. Without a
    // terrain generator there is no sea level, and every cell gets air.
    return touchesWater_ && land && position.y < land->waterHeight ? Engine::usefulIDs.waterBlockID
                                                                   : 0;
  }

 private:
  bool touchesWater_ = false;
};

/// Returns the plan's item to the inventory.
void GiveBack(const PlacedBlueprint& plan) {
  // A negative id means that placing the plan used up no item.
  const int item = plan.placedBlueprintData().craftableId;
  if (item >= 0) PlayerData::get().playerItems.AddCraftable(item, 1);
}
}  // namespace

void BlueprintManager::Init() {
  Get<GameCallbacksManager>().RegisterListener(*this);
  auto changed = [this](const Dunmarl::Chunk& chunk) {
    const int last = chunk.SideLength - 1;
    const auto land = engine::Bounds::Between(chunk.InWorld(0, 0, 0).ToVector3(),
                                              chunk.InWorld(last, last, last).ToVector3());
    // Only marks the plan. A large one may span many chunks, and RecountChangedPlans then counts
    // it once a frame, however many of them have changed.
    for (const auto& plan : placed_) plan->landChanged |= plan->bounds.Intersects(land);
  };
  ChunkManager::ChunkSpawned.Add(*this, changed);
  ChunkManager::ChunkDespawned.Add(*this, changed);
}

void BlueprintManager::Forget() {
  // A StoreWithLand that is still waiting must not go on with the emptied lists, because it would
  // save them.
  StopRoutines();
  placed_.clear();
  unreadable_.clear();
  finished_.clear();
}

void BlueprintManager::OnGameplayStarted() {
  Forget();
  for (const PlacedBlueprintData& data : *record_) {
    if (auto blueprint = ReadDataFromResources(data.dataName)) {
      placed_.push_back(std::make_unique<PlacedBlueprint>(data, std::move(blueprint)));
    } else {
      engine::Log::Warning("A plan waits for its blueprint \"", data.dataName, "\"");
      // Kept aside so that Store writes it back. Otherwise the next save would lose the plan for
      // good.
      unreadable_.push_back(data);
    }
  }
}

// Placing and removing

bool BlueprintManager::RegisterBlueprint(PlacedBlueprintData data) {
  auto blueprint = ReadDataFromResources(data.dataName);
  if (!blueprint) {
    engine::Log::Error("There is no blueprint \"", data.dataName, "\"");
    return false;
  }
  auto plan = std::make_unique<PlacedBlueprint>(std::move(data), std::move(blueprint));
  const Index last = Engine::PositionToChunkIndex(plan->high.ToVector3());
  // ClearSite reads and writes cells all over the site, so the chunks from one corner to the other
  // are requested first.
  ForEachCell(Engine::PositionToChunkIndex(plan->low.ToVector3()), last,
              [](Index chunk) { ChunkManager::SpawnChunkFromServer(chunk); });
  ClearSite(*plan);
  // The new plan must go to the end, because the order decides which plan owns a shared cell.
  placed_.push_back(std::move(plan));
  ResolveOverlaps();
  std::erase_if(placed_, [](const auto& older) {
    if (!older->Cells().empty()) return false;
    GiveBack(*older);  // the new plan covers the older one completely
    return true;
  });
  placed_.back()->ShowNext();
  Store();
  Engine::SaveWorld();
  return true;
}

void BlueprintManager::ClearSite(const PlacedBlueprint& plan) const {
  const EmptyBlock emptyBlock(plan.low, plan.high);
  // Starts one layer above the lowest, so the ground stays until the floor replaces it: a plan
  // from y = 10 to y = 14 clears 11 to 14.
  ForEachCell(plan.low + Index(0, 1, 0), plan.high, [&](Index position) {
    const VoxelInfo cell = CellAt(position);
    const std::uint16_t empty = emptyBlock.At(position);
    if (cell.GetVoxel() != empty) cell.SetVoxel(empty, true);
  });
}

// Makes each plan give up the cells that it shares with newer ones. Of three overlapping plans,
// the first yields to the second and third, and the second to the third. This relies on the order
// of `placed_`.
void BlueprintManager::ResolveOverlaps() {
  for (auto older = placed_.begin(); older != placed_.end(); ++older) {
    for (auto newer = older + 1; newer != placed_.end(); ++newer)
      if ((*older)->bounds.Intersects((*newer)->bounds)) (*older)->GiveUp(**newer);
    (*older)->Recount();
  }
}

void BlueprintManager::DeleteBlueprint(Index position) {
  const PlacedBlueprint* found = FindAt(position);
  if (!found) return;
  // Must leave the list before its building is cleared. Owner then finds only the other plans,
  // whose cells ClearBuilding spares.
  const auto plan = TakeOut(*found);
  // ClearBuilding tells the plan's own blocks by the state of their cells, so the states must be
  // up to date.
  plan->Recount();
  ClearBuilding(*plan);
  // Several plans may take back the same cell. ResolveOverlaps then leaves it to the newest of
  // them.
  for (const auto& other : placed_) other->TakeBack(*plan);
  ResolveOverlaps();
  for (const auto& other : placed_) other->ShowNext();
  // One transaction, so that the item's return and the plan's removal are stored together.
  engine::Store::Transaction([&] {
    GiveBack(*plan);
    Store();
  });
  Engine::SaveWorld();
}

/// Removes a plan's building. Its own blocks were free, so they drop nothing; other blocks that the
/// player placed there drop as usual. The natural ground returns in place of the floor.
void BlueprintManager::ClearBuilding(const PlacedBlueprint& plan) const {
  const EmptyBlock emptyBlock(plan.low, plan.high);
  NaturalLand land;
  ForEachCell(plan.low, plan.high, [&](Index position) {
    const VoxelInfo cell = CellAt(position);
    const auto* planned = plan.Find(position);
    // Skips cells that can't be read, cells of other plans, and ground in the lowest layer that
    // the plan doesn't cover.
    if (!cell || Owner(position) || (position.y == plan.low.y && !planned)) return;
    const std::uint16_t there = cell.GetVoxel(), empty = emptyBlock.At(position);
    if (there == 0 || there == empty) return;
    // A block in a cell that is still Missing isn't the plan's own. Unless it is the ghost block,
    // the player gets it back as a drop.
    const bool isPlanned = planned && planned->state != PlacedBlueprint::Cell::Missing;
    if (!isPlanned && there != Engine::usefulIDs.blueprintID) Dunmarl::Voxel::DestroyBlock(cell);
    const std::uint16_t ground = position.y == plan.low.y ? land.At(position) : 0;
    cell.SetVoxel(ground ? ground : empty, true);
  });
}

// Hands the plan over to the caller, and references to it stay valid as long as the caller keeps
// the result. The plan must be in `placed_`, since the search result is used unchecked.
std::unique_ptr<PlacedBlueprint> BlueprintManager::TakeOut(const PlacedBlueprint& plan) {
  auto entry = std::ranges::find(placed_, &plan, &std::unique_ptr<PlacedBlueprint>::get);
  auto taken = std::move(*entry);
  placed_.erase(entry);
  return taken;
}

// Finding

PlacedBlueprint* BlueprintManager::Owner(Index position) const {
  for (auto plan = placed_.rbegin(); plan != placed_.rend(); ++plan)
    if ((*plan)->Find(position)) return plan->get();
  return nullptr;
}

const PlacedBlueprint* BlueprintManager::FindAt(Index position) const { return Owner(position); }

const PlacedBlueprint* BlueprintManager::FindNear(vec3 position) const {
  const PlacedBlueprint* nearest = nullptr;
  // Measures to the surface of the box, and gives 0 inside it. Along one axis, with a size of 10,
  // a point 8 from the centre is 3 away.
  auto distance = [&](const PlacedBlueprint& plan) {
    return glm::length(
        glm::max(glm::abs(position - plan.bounds.center) - plan.bounds.size / 2.0f, 0.0f));
  };
  for (const auto& plan : placed_)
    if (plan->triggerBounds.Contains(position) &&
        (!nearest || distance(*plan) < distance(*nearest)))
      nearest = plan.get();
  return nearest;
}

// Returns the block that the plan wants in the cell, even while the world shows the ghost block
// there, or 0 if no plan owns the cell.
std::uint16_t BlueprintManager::GetRealVoxel(const Index& cell) const {
  const PlacedBlueprint* plan = Owner(cell);
  return plan ? plan->Find(cell)->block : 0;
}

bool BlueprintManager::IsBuiltByPlan(const Index& cell) const {
  const PlacedBlueprint* plan = Owner(cell);
  // Compares with the block now in the world, so the answer doesn't depend on the last Recount.
  return plan && plan->Find(cell)->IsFilledBy(CellAt(cell).GetVoxel());
}

bool BlueprintManager::IsFloor(const Index& cell) const {
  const PlacedBlueprint* plan = Owner(cell);
  // The floor isn't solid where the player stands, because the player would get stuck in it.
  return plan && plan->IsFloor(cell) &&
         !Dunmarl::PlayerPort::get().StandsIn({cell.ToVector3(), vec3(1)});
}

// Building

bool BlueprintManager::FillVoxelInPosition(Index position) {
  PlacedBlueprint* plan = Owner(position);
  if (!plan || CellAt(position).GetVoxel() != Engine::usefulIDs.blueprintID ||
      !plan->Build(*plan->Find(position)))
    return false;
  // Brings the plan up to date before it is asked whether it is whole. After Finish, `plan` is
  // gone and must not be used.
  plan->Recount();
  if (plan->IsWhole())
    Finish(*plan, true);
  else
    plan->ShowNext();
  return true;
}

void BlueprintManager::InstantFillAllBlueprint(const PlacedBlueprint& target) {
  PlacedBlueprint& plan =
      **std::ranges::find(placed_, &target, &std::unique_ptr<PlacedBlueprint>::get);
  if (plan.placedBlueprintData().buildsItself) return;
  // The statistics get the share that the player left unbuilt, so the progress must be current: at
  // 0.25, they report 0.75.
  plan.Recount();
  auto& statistics = Get<StatsManager>();
  statistics.PellmorBlueprintCompleted(plan.placedBlueprintData().dataName, true,
                                       1 - plan.progress());
  statistics.Blueprint(StatsManager::BlueprintAction::AUTO_FILLED);
  // The blocks follow in OnFrame. Storing now keeps the choice if the game ends before the
  // building is complete.
  plan.BuildItself();
  Store();
}

void BlueprintManager::OnFrame() {
  if (!ChunkManager::Initialized || placed_.empty()) return;
  RecountChangedPlans();
  // Runs backwards because Finish removes the plan from the list: taking out index 1 of three
  // moves only the last plan, which has had its turn.
  for (std::size_t i = placed_.size(); i-- > 0;) {
    PlacedBlueprint& plan = *placed_[i];
    if (!plan.placedBlueprintData().buildsItself) continue;
    Grow(plan);
    if (!plan.IsWhole()) continue;
    plan.Recount();  // blocks may have been destroyed meanwhile
    if (plan.IsWhole()) Finish(plan, false);
  }
}

void BlueprintManager::RecountChangedPlans() {
  auto isDone = [](const auto& plan) {
    if (!std::exchange(plan->landChanged, false)) return false;
    plan->Recount();
    // Only whether there is a next block matters here, so any position will do.
    if (!plan->FindNext(vec3(0))) plan->ShowNext();
    return plan->IsWhole();
  };
  // Removes plans that were finished just before the game was killed. They have been counted
  // already.
  if (std::erase_if(placed_, isDone)) Store();
}

/// Moves the player to the nearest position that the building leaves free, preferably one with a
/// floor. That is often a room inside.
void BlueprintManager::MakeWay(const PlacedBlueprint& plan) const {
  constexpr int Margin = 3;  // cells around the building that are searched
  Player* player = Player::get();
  if (!player) return;
  const vec3 from = player->Owner().Position();
  // Judges a cell by the block that the plan will put there, and by the world elsewhere. So the
  // player doesn't land where a block is still to come.
  auto isSolid = [&](Index position) {
    const auto* planned = plan.Find(position);
    return Engine::Traits[planned ? planned->block : CellAt(position).GetVoxel()].collider !=
           Dunmarl::ColliderType::none;
  };
  float lowestCost = INFINITY;
  // If no cell is free, the player is set down where he already is.
  vec3 nearest = from;
  ForEachCell(plan.low - Index(Margin, 0, Margin), plan.high + Index(Margin, Margin, Margin),
              [&](Index feet) {
                if (isSolid(feet) || isSolid(feet + Index(0, 1, 0))) return;
                constexpr float MiddleOfBody = 0.3f, InTheAir = 100;
                const vec3 position = feet.ToVector3() + engine::Up * MiddleOfBody;
                // A floor outweighs distance: a cell 8 away with a floor costs 8, and one 2 away
                // in the air costs 102.
                const float cost =
                    glm::distance(from, position) + (isSolid(feet - Index(0, 1, 0)) ? 0 : InTheAir);
                if (cost < lowestCost) lowestCost = cost, nearest = position;
              });
  player->SetDown(nearest);
}

/// Places the blocks that are due in this frame, layer by layer. Blocks in chunks that aren't
/// loaded are placed later.
void BlueprintManager::Grow(PlacedBlueprint& plan) {
  // The most seconds that count for one frame. Catching up after a slow frame would make the next
  // frame slow, too.
  constexpr float MaxStep = 1 / 30.0f;
  // Fractions of a block carry over to the next frame. If FILL_SECONDS were 10, 900 blocks would
  // earn 1.5 in a frame of 1/60 s: one is placed, and 0.5 waits.
  plan.due += float(plan.blocksToFillInBlueprint()) * std::min(engine::Clock::Delta(), MaxStep) /
              FILL_SECONDS;
  for (const auto& cell : plan.Cells()) {
    if (plan.due < 1) return;
    if (cell.state == PlacedBlueprint::Cell::Built) continue;
    if (!plan.Build(cell)) {
      // Build fails for a chunk that isn't loaded, or else because the player may be in the way.
      // In the second case he is moved and the block is tried once more; if that fails too, a
      // later frame tries again.
      if (cell.state == PlacedBlueprint::Cell::NotLoaded) continue;
      MakeWay(plan);
      if (!plan.Build(cell)) continue;
    }
    --plan.due;
    // Plays one sound for each new layer, since a sound for every block would be too many.
    if (std::exchange(plan.layer, cell.position.y) != cell.position.y)
      MixersManager::Play(GameSound::BLOCK_PLACE);
  }
  // Reached when the cells ran out before the due blocks did. The rest is dropped, so that waiting
  // for a chunk doesn't save up a burst of blocks.
  plan.due = 0;
}

void BlueprintManager::Finish(PlacedBlueprint& plan, bool manually) {
  // Keeps the plan alive until the listeners of `finished` have seen it. It is destroyed on
  // return, and the caller's reference with it.
  const auto done = TakeOut(plan);
  if (auto* counter = ProgressCounter::get()) counter->Increment(Countables::BLUEPRINTS_FINISHED);
  // A plan that builds itself was already reported in InstantFillAllBlueprint.
  if (manually) {
    auto& statistics = Get<StatsManager>();
    statistics.PellmorBlueprintCompleted(done->placedBlueprintData().dataName, false, 0);
    statistics.Blueprint(StatsManager::BlueprintAction::MANUALLY_FILLED);
  }
  finished_.push_back(done->placedBlueprintData());
  StartRoutine(StoreWithLand());
  finished(*done);
}

// Storing

void BlueprintManager::Store() {
  // The placed plans are written in their order, so that overlapping ones have the same owners
  // after loading.
  std::vector<PlacedBlueprintData> all = unreadable_;
  for (const auto& plan : placed_) all.push_back(plan->placedBlueprintData());
  all.insert(all.end(), finished_.begin(), finished_.end());
  record_.Save(std::move(all));
  WorldPlayerPrefs::get().Save();
}

engine::Routine BlueprintManager::StoreWithLand() {
  const int world = WorldPlayerPrefs::get().Generation();
  co_await engine::Seconds(1);  // saving at once would make the celebration stutter
  // Counted before saving, because a plan finished during the save may have blocks that it missed.
  // If two are finished now and a third follows, the first two are removed below and the third
  // waits for its own routine.
  const std::size_t count = finished_.size();
  Engine::SaveWorld();
  do co_await engine::EndOfFrame();
  while (Dunmarl::ChunkDataFiles::SavingChunks);
  // Another world may have been loaded meanwhile, and these lists must not be stored in it.
  if (WorldPlayerPrefs::get().Generation() != world) co_return;
  // Routines can overlap, so another one may have shortened the list already; the minimum keeps
  // the range inside it.
  finished_.erase(finished_.begin(), finished_.begin() + std::min(count, finished_.size()));
  Store();
}
