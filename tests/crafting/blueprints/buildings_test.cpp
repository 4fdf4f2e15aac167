// The buildings that players can make.
#include "crafting/blueprints/blueprint_craftable_object.h"
#include "crafting/blueprints/blueprint_manager.h"
#include "crafting/crafting_manager.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;

struct BuildingsTest : GameTest {
  static std::vector<const Craftable*> Recipes() {
    std::vector<const Craftable*> plans;
    for (const Craftable* recipe : Manager::Get<CraftingManager>().GetCraftableList())
      if (dynamic_cast<BlueprintCraftableObject*>(recipe->CustomItem())) plans.push_back(recipe);
    return plans;
  }
};

TEST_F(BuildingsTest, EachCanBeMadeAndHasItsPicture) {
  EXPECT_EQ(Recipes().size(), 16u);
  for (const Craftable* recipe : Recipes()) {
    SCOPED_TRACE(recipe->name);
    EXPECT_TRUE(recipe->sprite);
    EXPECT_EQ(recipe->recipeCategory, Craftable::RecipeCategory::BLUEPRINT);
    EXPECT_FALSE(recipe->requiredResourcesToCraft.empty());
    auto plan = Dunmarl::BlueprintDataFiles::ReadDataFromResources(recipe->name);
    ASSERT_TRUE(plan);
    EXPECT_LE(std::max({plan->width, plan->height, plan->depth}),
              recipe->name == "Castle" ? 32 : 16);
    std::set<int> x, y, z, blocks;
    plan->ForEachVoxel([&](std::uint16_t block, int atX, int atY, int atZ) {
      blocks.insert(block);
      if (block) x.insert(atX), y.insert(atY), z.insert(atZ);
    });
    EXPECT_FALSE(blocks.contains(Dunmarl::Engine::usefulIDs.waterBlockID));
    for (auto [used, size] : {std::pair(x, plan->width), {y, plan->height}, {z, plan->depth}})
      EXPECT_EQ(std::pair(*used.begin(), *used.rbegin()), std::pair(0, size - 1)) << "crop it";
  }
}

TEST_F(BuildingsTest, WhoFollowsTheMarkFinishesEach) {
  Do("go -8 100 -8");
  Cell(5, 100, 5);
  auto& plans = Manager::Get<BlueprintManager>();
  for (const Craftable* recipe : Recipes()) {
    PlacedBlueprintData data;
    data.dataName = recipe->name;
    data.position = {20, 110, 20};
    ASSERT_TRUE(plans.RegisterBlueprint(data));
    while (!plans.placedBlueprints().empty()) {
      const auto* next = plans.placedBlueprints()[0]->FindNext({20, 100, 20});
      ASSERT_TRUE(next && plans.FillVoxelInPosition(next->place)) << recipe->name;
    }
    Frame();
  }
}
}  // namespace
