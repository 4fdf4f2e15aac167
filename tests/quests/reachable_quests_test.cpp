// Plays each type of quest, and checks that quests only ask for things that the landscape has.
#include <map>
#include <set>

#include "crafting/crafting_manager.h"
#include "mobs/pets/pettable.h"
#include "mobs/spawning/mobs_container.h"
#include "options/global_settings.h"
#include "player/inventory/player_data.h"
#include "player/movement/mountable.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "player/progress/progress_manager.h"
#include "quests/quest_manager.h"
#include "quests/quest_targets.h"
#include "tests/crafting/hands.h"
#include "voxel/terrain/landscape.h"
#include "voxel/terrain/terrain_generator.h"

namespace {
using namespace Play;
using Dunmarl::Engine;
using enum QuestType;

struct ReachableQuests : GameTest {
  static constexpr int Ground = 15, Water = 12, Chest = 1277, Dirt = 1;
  QuestManager& quests = Manager::Get<QuestManager>();
  CraftingManager& crafting = Manager::Get<CraftingManager>();
  int x = 0;  // the x coordinate of the untouched ground that the test uses now

  void EnterNew(const std::string& landscape) {
    Enter(Worlds().AddNewUserWorld(landscape, landscape));
  }
  void Go(int y, int z = 0) { Do(engine::Join("go ", x, " ", y, " ", z)); }
  /// Moves the player to untouched ground, without the animals there and those that follow him: no
  /// block can be placed where one stands.
  void MoveToUntouchedGround() {
    x += 12;
    Go(Ground + 2);
    Cell(x, Ground, 0);
    Pass(1);
    for (const Mob* mob : engine::FindAll<Mob>()) engine::Destroy(&mob->Owner());
  }
  void Dig(int block) {
    Put(x, Ground + 1, 2, block);
    Pass(0.1);
    LookAt({x, Ground + 1, 2});
    Press(View().digButton);
  }
  /// Digs blocks of the kind that drops this resource most often, and collects the drops, until the
  /// quest is done.
  void Gather(int resource, const Quest& quest) {
    const auto& sources = crafting.GetResourceDefinition(resource)->from;
    ASSERT_FALSE(sources.empty());
    const std::string name = std::ranges::max(sources, {}, &Amount::number).name;
    const auto block = std::ranges::find(Engine::Blocks, name, &Dunmarl::Voxel::VName);
    for (int i = 0; i < 100 && !PlayerQuests::get().IsQuestPassed(quest.id); ++i) {
      Go(Ground + 2);
      Dig((*block)->index);
      Go(Ground + 2, 2);
      Pass(1);
    }
  }
  Pettable& Tame(const std::string& kind) {
    auto& animal = *engine::Instantiate(MobsContainer::PathOf(kind));
    animal.SetPosition({x, Ground + 0.5f, 2});
    Pass(0.1);
    auto& pet = *animal.Get<Pettable>();
    for (int i = 0; i < 20 && !pet.tamed(); ++i) pet.Tame();
    return pet;
  }

  /// Performs the quest's action once, as a player does. The game must report it to the quests.
  void Play(const Quest& quest) {
    constexpr int Wood = 8;
    switch (quest.type) {
      case PlaceBlocksX:
        ASSERT_TRUE(
            std::ranges::count(QuestTargets::InReach(ParameterType::Block), quest.Target()));
        [[fallthrough]];
      case PlaceBlocksAny:
        Dunmarl::ExampleInventory::HeldBlock = quest.Target() < 0 ? Dirt : quest.Target();
        Put(x, Ground + 1, 2, 0);
        LookAt({x, Ground + 0.5f, 2});
        return Press(View().addButton);
      case DestroyX:
        return Dig(Dirt);
      case FindTreasureXTimes:
        return Dig(Chest);
      case CollectResourcesAny:
      case CollectResourcesX:
        return Gather(quest.Target() < 0 ? Wood : quest.Target(), quest);
      case CraftAny:
        Do("have Wood 1");
        Do("craft Torch");
        return;
      case WalkDistance:
        Do("hold W 1");
        return;
      case JumpXTimes:
        Do("hold Space 0.2");
        return;
      case SwimDistance:
        for (int z = -1; z < 6; ++z)
          for (int y = Ground - 3; y <= Ground; ++y) Put(x, y, z, Water);
        Go(Ground - 2);
        Do("hold W 2");
        return;
      case FlyDistance:
        for (const char* keys : {"hold F 0.1", "hold W+Space 1", "hold F 0.1"}) Do(keys);
        return;
      case ReachHeight:
        for (const char* keys : {"hold F 0.1", "hold Space 40", "hold F 0.1"}) Do(keys);
        return;
      case FallX:
        Go(Ground + 3 + quest.stepsNeeded);
        return Pass(4);
      case GetXLevel: {
        auto& levels = Manager::Get<ProgressManager>();
        return levels.IncreaseExperience(levels.experienceNeededToNextLevel());
      }
      case QuestType::Tame:
      case PetXTimes:
        Tame("Sheep");
        return;
      case MountDistance:
        Player::get()->Movement().Mount(*Tame("Horse").Owner().Get<Mountable>());
        Do("hold W 1");
        return Player::get()->Movement().Unmount();
      case VehicleDistance:
        Do("drive vehicles/Car/Car");
        Do("hold W 2");
        return;
      default:
        ADD_FAILURE() << "the test has no action for this type";
    }
  }
};

/// Plays the last step of each quest. Afterwards all recipes must be unlocked.
TEST_F(ReachableQuests, EveryGlobalQuestCanBeDone) {
  GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
  EnterNew("flat");
  auto& progress = PlayerQuests::get();
  for (const Quest& quest : quests.GetQuestList()) {
    if (quest.type == UnlockBlocks) continue;  // finishing the other quests counts for this one
    SCOPED_TRACE(engine::Join(quest.id, " ", quest.ToString()));
    MoveToUntouchedGround();
    progress.SetQuestProgress(quest, quest.stepsNeeded - 1);
    Play(quest);
    Pass(0.2);
    EXPECT_TRUE(progress.IsQuestPassed(quest.id));
  }
  for (const Craftable* recipe : crafting.GetCraftableList())
    EXPECT_TRUE(recipe->IsQuestPassed()) << recipe->name;
}

/// Counts the blocks in a sample of the loaded world's terrain, per 100 columns of cells.
struct LandSurvey {
  std::map<std::string, float> blocks;  // by name
  float openWater = 0;                  // the columns with water below the sky

  LandSurvey() {
    constexpr int Columns = 20, Spacing = 5, Height = 3;  // in chunks
    const int side = Engine::ChunkSideLength;
    const float weight = 100.0f / float(Columns * Columns * side * side);
    for (int column = 0; column < Columns * Columns; ++column) {
      std::vector<int> above(side * side, 0);  // the blocks over the cells of one layer
      for (int chunk = Height - 1; chunk >= 0; --chunk) {
        Dunmarl::ChunkCells cells({column % Columns * Spacing, chunk, column / Columns * Spacing},
                                  side);
        Engine::TerrainGenerator->Generate(cells, false);
        for (int y = side - 1; y >= 0; --y)
          for (int i = 0; i < side * side; ++i) {
            const int block = cells.GetVoxelSimple(i / side, y, i % side);
            if (block == ReachableQuests::Water && above[i] == 0) openWater += weight;
            if (block) blocks[Engine::GetVoxelType(block).VName] += weight;
            above[i] = block;
          }
      }
    }
  }
  /// Returns how many pieces of a resource the sample would drop on average if all of it were dug.
  float YieldOf(const ResourceSpawn& resource) const {
    float sum = 0;
    for (const Amount& source : resource.from)
      if (const auto found = blocks.find(source.name); found != blocks.end())
        sum += source.number * found->second;
    return sum;
  }
};

TEST_F(ReachableQuests, QuestsAskOnlyForWhatTheLandscapeHas) {
  for (const Quest& quest : quests.GetQuestList())  // unlocks every recipe
    PlayerQuests::get().SetQuestProgress(quest, quest.stepsNeeded);
  for (const auto& [landscape, title] : Dunmarl::Landscape::All()) {
    SCOPED_TRACE(landscape);
    EnterNew(landscape);
    const LandSurvey land;
    const bool hasWater = land.openWater > 1;  // single holes in the ice don't count
    EXPECT_EQ(QuestTargets::LandHas(QuestKind::Need::Water), hasWater) << land.openWater;
    EXPECT_EQ(QuestTargets::LandHas(QuestKind::Need::Chests),
              land.blocks.contains(Engine::GetVoxelType(Chest).VName));
    EXPECT_EQ(std::ranges::count(QuestTargets::Animals(), "Fish"), hasWater);

    std::set<int> resources;
    for (int id : QuestTargets::InReach(ParameterType::Resource)) resources.insert(id);
    for (int id : QuestTargets::InReach(ParameterType::Craftable)) {
      const Craftable& recipe = *crafting.GetCraftable(id);
      EXPECT_TRUE(hasWater || !recipe.IsOneOf({"Boat"})) << recipe.name;
      for (const Resource& ingredient : recipe.requiredResourcesToCraft)
        resources.insert(ingredient.id);
    }
    for (int id : resources) {
      constexpr float Enough = 0.2f;
      const ResourceSpawn& resource = *crafting.GetResourceDefinition(id);
      EXPECT_GT(land.YieldOf(resource), Enough) << resource.name;
    }
  }
}

TEST_F(ReachableQuests, QuestTypesFitTheLandscape) {
  setenv("LC_ALL", "en_GB.UTF-8", true);  // chatting needs English
  quests.worldsQuests.rules.kinds = QuestKinds::All();
  setenv("LC_ALL", "zh_CN.UTF-8", true);
  auto drawnIn = [&](const std::string& landscape) {
    EnterNew(landscape);
    std::set<QuestType> drawn;
    for (int i = 0; i < 1000; ++i) {
      const Quest oldest = quests.GetCurrentWorldQuests().at(0);
      drawn.insert(oldest.type);
      quests.worldsQuests.Replace(oldest);
    }
    return drawn;
  };
  const auto flat = drawnIn("flat"), islands = drawnIn("islands"), snow = drawnIn("snow");
  for (auto kind : {FindTreasureXTimes, SwimDistance, FishXTimes, UnlockSilverRod})
    EXPECT_TRUE(islands.contains(kind) && !flat.contains(kind)) << engine::NameOf(kind);
  for (auto kind : {SwimDistance, FishXTimes, CatchRareFish, CatchXFishesBeingOnBoat})
    EXPECT_FALSE(snow.contains(kind)) << engine::NameOf(kind);
  // Instruments need wood, and the dance floor needs colorant.
  EXPECT_TRUE(islands.contains(PlayInstrumentXTimes) && !flat.contains(PlayInstrumentXTimes));
  EXPECT_TRUE(flat.contains(DanceXTimes) && !snow.contains(DanceXTimes));
  EXPECT_TRUE(flat.contains(MountDistance));
  EXPECT_FALSE(islands.contains(MountDistance)) << "no horse lives there";
  for (auto kind : {ChatXTimes, TalkXTimes, DateXTimes})
    EXPECT_TRUE(flat.contains(kind)) << engine::NameOf(kind);

  EXPECT_TRUE(flat.contains(GetXLevel));

  PlayerData::get().playerItems.AddCraftable(0, 1);
  for (int level = 1; level < 20; ++level) Manager::Get<ProgressManager>().IncreaseLevel();
  const auto later = drawnIn("hills");
  EXPECT_FALSE(later.contains(UnlockSilverRod)) << "the player has it";
  EXPECT_FALSE(later.contains(GetXLevel)) << "the next level is hours away";
}

}  // namespace
