// The blueprints of all buildings that players can craft.
#include "crafting/blueprints/blueprint_craftable_object.h"
#include "crafting/blueprints/blueprint_manager.h"
#include "crafting/crafting_manager.h"
#include "tests/worlds/play.h"
#include "voxel/behaviours/voxel_door_open_close.h"

namespace {
using namespace Play;
using Dunmarl::BlueprintData, Dunmarl::Engine, Dunmarl::Index;

/// Finds all cells of a building that a player can reach from outside on foot, without jumping.
class WalkableArea {
 public:
  // Searches from a corner outside the building and goes on from each new cell to its four
  // neighbours, until no cell is left to visit. Only a reference to the building is kept, so it
  // must outlive this object.
  explicit WalkableArea(const BlueprintData& building) : building_(building) {
    Visit({-1, 1, -1});
    while (!next_.empty()) {
      const Index at = next_.back();
      next_.pop_back();
      for (int side = 0; side < 4; ++side) {
        const Index next = at + Directions[side];
        // Stairs can only be left along their own direction, forwards or backwards, not over their
        // sides.
        if (IsStep(at) && Rotation(at) != side && Rotation(at) != (side + 2) % 4) continue;
        // Walking up stairs at height 1 leads to the neighbour at height 2. In other cases the
        // neighbour is tried at the same height and one below, which covers steps down.
        const bool up = IsStep(at) && Rotation(at) == side;
        Visit(up ? next + Up : next, side);
        if (!up) Visit(next - Up, side);
      }
    }
  }
  /// Whether the player can stand close enough to use this cell.
  bool CanUse(Index thing) const {
    // A lamp at height 3 can be used by a player who stands at height 1, in the same column or in
    // one next to it.
    for (int x = -1; x <= 1; ++x)
      for (int z = -1; z <= 1; ++z)
        for (int y = -2; y <= 1; ++y)
          if (reached_.contains(thing + Index(x, y, z))) return true;
    return false;
  }
  bool CanReach(Index position) const { return reached_.contains(position); }

 private:
  static constexpr Index Up{0, 1, 0};
  // The index is the rotation of a block. Opposite directions are two apart and those along one
  // axis are both even or both odd, which the checks of stairs rely on.
  static constexpr std::array<Index, 4> Directions{{{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}}};

  bool IsInside(Index at) const {
    return at.x >= 0 && at.y >= 0 && at.z >= 0 && at.x < building_.width &&
           at.y < building_.height && at.z < building_.depth;
  }
  // Cells outside the building count as type 0, because the search also walks around it.
  const Dunmarl::Voxel& Type(Index at) const {
    return Engine::GetVoxelType(IsInside(at) ? building_.voxelsArray[building_.At(at.x, at.y, at.z)]
                                             : 0);
  }
  // Only the lowest two bits are used, which gives an index from 0 to 3. The cell isn't checked
  // against the size, so callers ask IsStep first.
  int Rotation(Index at) const {
    return building_.rotationsArray[building_.At(at.x, at.y, at.z)] & 3;
  }
  // A player passes through blocks without a collider, and also through lamps, pictures, carpets
  // and doors. Height 0 is never free, as it is the floor.
  bool IsFree(Index at) const {
    const auto& type = Type(at);
    return at.y > 0 &&
           (type.VColliderType == Dunmarl::ColliderType::none || FixedTo(type) ||
            type.VName.ends_with("carpet") || type.Owner().Get<Dunmarl::VoxelDoorOpenClose>());
  }
  // The player stands higher on stairs, so the two cells above them must be free.
  bool IsStep(Index at) const {
    const std::string& name = Type(at).VName;
    return (name.ends_with("stairs") || name.ends_with("slope")) && IsFree(at + Up) &&
           IsFree(at + Up + Up);
  }
  // The player is two cells high. At height 1 the ground is taken for granted, so that he can also
  // walk outside; higher up he needs a block of full height below him.
  bool CanStand(Index at) const {
    return IsFree(at) && IsFree(at + Up) &&
           (at.y == 1 || Engine::Traits[Type(at - Up).index].solidHeight == 1);
  }
  /// Adds the cell if the player can stand there. Stairs can only be entered at their ends.
  void Visit(Index at, int side = -1) {
    // Two cells around the building are enough to walk to any side of it, and they keep the search
    // finite.
    constexpr int Margin = 2;
    if (at.x < -Margin || at.z < -Margin || at.x >= building_.width + Margin ||
        at.z >= building_.depth + Margin || at.y < 1 || at.y > building_.height)
      return;
    // Entering is allowed if the side and the rotation lie on the same axis, so both are even or
    // both are odd. The first cell has side -1 and never counts as stairs.
    const bool step = IsStep(at) && side >= 0 && Rotation(at) % 2 == side % 2;
    // Only a cell that wasn't reached before is put into the list, so each is visited once and the
    // search ends even if paths form a circle.
    if ((step || CanStand(at)) && reached_.insert(at).second) next_.push_back(at);
  }

 public:
  /// Returns the direction of the block that a lamp or picture is fixed to; null for other blocks.
  static const Index* FixedTo(const Dunmarl::Voxel& type, int rotation = 0) {
    const std::string& name = type.VName;
    if (name == "Chandelier" || name == "Paper lantern") return &Up;
    const bool onWall =
        name == "Wall lamp" || name == "Painting" || name == "Clock" || name == "Mirror";
    // The pointer refers to a static table and stays valid. The rotation must be from 0 to 3.
    return onWall ? &Directions[rotation] : nullptr;
  }

 private:
  const BlueprintData& building_;
  std::set<Index> reached_;
  std::vector<Index> next_;
};

struct BuildingBlueprints : GameTest {
  // A recipe belongs to a building if its custom item is a blueprint. The cast gives null for
  // other items.
  static std::vector<const Craftable*> Recipes() {
    std::vector<const Craftable*> plans;
    for (const Craftable* recipe : Manager::Get<CraftingManager>().GetCraftableList())
      if (dynamic_cast<BlueprintCraftableObject*>(recipe->CustomItem())) plans.push_back(recipe);
    return plans;
  }
};

TEST_F(BuildingBlueprints, EveryBuildingHasARecipeAPictureAndABlueprintWithoutEmptyEdges) {
  // This number must change together with the list of buildings.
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
    // The sets collect the coordinates of all blocks that aren't empty, separately for each axis.
    std::set<int> x, y, z, blocks;
    plan->ForEachVoxel([&](std::uint16_t block, int atX, int atY, int atZ) {
      blocks.insert(block);
      if (block) x.insert(atX), y.insert(atY), z.insert(atZ);
    });
    EXPECT_FALSE(blocks.contains(Dunmarl::Engine::usefulIDs.waterBlockID));
    // A set is sorted, so its ends are the lowest and highest coordinates in use. A plan of width
    // 5 must have blocks at 0 and at 4, or it has an empty edge.
    for (auto [used, size] : {std::pair(x, plan->width), {y, plan->height}, {z, plan->depth}})
      EXPECT_EQ(std::pair(*used.begin(), *used.rbegin()), std::pair(0, size - 1)) << "crop it";
  }
}

TEST_F(BuildingBlueprints, AllDoorsAndFurnitureCanBeReachedOnFoot) {
  for (const Craftable* recipe : Recipes()) {
    SCOPED_TRACE(recipe->name);
    auto plan = Dunmarl::BlueprintDataFiles::ReadDataFromResources(recipe->name);
    const WalkableArea area(*plan);
    plan->ForEachVoxel([&](std::uint16_t block, int x, int y, int z) {
      const Index at{x, y, z};
      const auto& type = Engine::GetVoxelType(block);
      const bool isFurniture = type.blockCategory == Dunmarl::Category::furniture;
      // Furniture needs only a place to stand nearby, while a door must itself be a cell that the
      // player walks through.
      EXPECT_TRUE(!isFurniture || area.CanUse(at)) << type.VName << at.ToString();
      const bool isDoor = type.Owner().Get<Dunmarl::VoxelDoorOpenClose>();
      EXPECT_TRUE(!isDoor || area.CanReach(at)) << type.VName << at.ToString();
      const int turn = plan->rotationsArray[plan->At(x, y, z)] & 3;
      if (const Index* direction = WalkableArea::FixedTo(type, turn)) {
        // The neighbour in the direction of the fixing must be a block with a collider: the one
        // above for a chandelier, the one that the rotation points to for a painting.
        const Index there = at + *direction;
        const auto held = plan->voxelsArray[plan->At(there.x, there.y, there.z)];
        EXPECT_EQ(Engine::Traits[held].collider == Dunmarl::ColliderType::none, false)
            << type.VName << at.ToString() << " hangs on nothing";
      }
    });
  }
}

TEST_F(BuildingBlueprints, PlacingTheHighlightedBlocksFinishesEveryBuilding) {
  Do("go -8 100 -8");
  Cell(5, 100, 5);
  auto& plans = Manager::Get<BlueprintManager>();
  for (const Craftable* recipe : Recipes()) {
    PlacedBlueprintData data;
    data.dataName = recipe->name;
    data.position = {20, 110, 20};
    ASSERT_TRUE(plans.RegisterBlueprint(data));
    // A plan leaves the list when its last block is placed, which ends this loop.
    for (int block = 0; !plans.placedBlueprints().empty(); ++block) {
      // Stops a plan that never gets finished. A building may need at most 10,000 blocks.
      ASSERT_LT(block, 10'000) << recipe->name;
      // The block is asked for from the same point below the plan each time, so the order of
      // building doesn't depend on where the player is.
      const auto* next = plans.placedBlueprints()[0]->FindNext({20, 100, 20});
      ASSERT_TRUE(next && plans.FillVoxelInPosition(next->position)) << recipe->name;
    }
    Frame();
  }
}
}  // namespace
