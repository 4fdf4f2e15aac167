/*
 * Checks the text forms of chunks and regions, and the way changed blocks reach the stored worlds
 * and come back. The cells of a chunk are run-length encoded into a text, a region joins the texts
 * of 1000 chunks, and a save puts the regions into the folders of the world. SavedWorld changes
 * one block, saves over several frames or at once, and starts the world again to see what was
 * kept.
 */
#include <chrono>
#include <thread>

#include "common/core/conversions.h"
#include "engine/core/utf.h"
#include "tests/voxel/world.h"
#include "voxel/store/chunk_data_files.h"
#include "voxel/store/chunk_text.h"

using namespace Dunmarl;

namespace {
struct Cells {
  std::vector<std::uint16_t> ids = std::vector<std::uint16_t>(4096);
  std::vector<std::uint8_t> rotations = std::vector<std::uint8_t>(4096);

  std::u16string Text() const { return engine::Utf::To16(CompressData(ids, rotations)); }
  void Read(const std::u16string& text) { DecompressData(engine::Utf::To8(text), ids, rotations); }
};
}  // namespace

TEST(ChunkText, IsRunLengthEncoded) {
  Cells cells;
  // Pairs of run length and value, first for the ids and then for the rotations.
  EXPECT_EQ(cells.Text(), std::u16string({4096, 0, 4096, 0}));
  std::fill_n(cells.ids.begin(), 256, 5);
  EXPECT_EQ(cells.Text(), std::u16string({256, 5, 3840, 0, 4096, 0}));
  cells.ids[0] = 54000;
  cells.rotations[4095] = 3;
  Cells copy;
  copy.Read(cells.Text());
  EXPECT_EQ(copy.ids, cells.ids);
  EXPECT_EQ(copy.rotations, cells.rotations);
}

TEST(ChunkText, MissingCellsAndInvalidBlockIdsBecomeEmptyCells) {
  Cells cells;
  std::ranges::fill(cells.ids, 9);
  std::ranges::fill(cells.rotations, 1);
  // Only the first 100 ids are given; the other 3996 and the rotations must not keep their old
  // values.
  cells.Read({100, 7});
  EXPECT_EQ(cells.ids[99], 7);
  EXPECT_EQ(cells.ids[100], 0);
  EXPECT_EQ(cells.rotations[0], 0);
  cells.ids = std::vector<std::uint16_t>(4096, 65535);
  EXPECT_EQ(cells.Text(), std::u16string({4096, 0, 4096, 0}));
}

TEST(ChunkText, RandomTextsAreDecodedSafely) {
  Cells cells;
  for (int round = 0; round < 3000; ++round) {
    std::string text(engine::Random::Range(0, 60), ' ');
    for (char& byte : text) byte = char(engine::Random::Range(0, 256));
    DecompressData(text, cells.ids, cells.rotations);
    for (auto id : cells.ids) ASSERT_LT(id, FirstForbiddenId);
    Region::FromText(text);
    // Random bytes are rarely valid Base64, so this encoded copy is what reaches the splitting
    // into slots.
    auto region = Region::FromText(ToBase64(text));
    ASSERT_EQ(region->slots.size(), std::size_t(Region::SlotCount));
  }
}

TEST(Region, EachChunkHasASlotInItsRegion) {
  // Slots follow x + 10y + 100z modulo 1000, where a negative n counts as -n - 1: (10, 10, 10)
  // gives 1110 and so 110, and x = -11 gives 10.
  struct {
    Index chunk, region;
    int slot;
  } cases[] = {{{-1, 0, 0}, {-1, 0, 0}, 0},   {{-10, 0, 0}, {-1, 0, 0}, 9},
               {{-11, 0, 0}, {-2, 0, 0}, 10}, {{12, 0, 0}, {1, 0, 0}, 12},
               {{2, 1, 0}, {0, 0, 0}, 12},    {{9, 9, 9}, {0, 0, 0}, 999},
               {{10, 10, 10}, {1, 1, 1}, 110}};
  for (const auto& test : cases) {
    EXPECT_EQ(Region::GetParentRegion(test.chunk), test.region);
    EXPECT_EQ(Region::GetChunkRegionIndex(test.chunk), test.slot) << test.chunk.ToString();
  }
}

TEST(Region, ATextWithTooFewOrTooManySlotsCanBeRead) {
  Region region;
  // 999 separators of 3 bytes are 2997 bytes, which Base64 turns into 3996 characters.
  EXPECT_EQ(region.ToText().size(), 3996u);
  region.slots[0] = std::string("a\0b", 3);
  region.slots[999] = "z";
  EXPECT_EQ(Region::FromText(region.ToText())->slots, region.slots);
  EXPECT_EQ(Region::FromText(ToBase64("a\xEF\xBF\xBF"
                                      "b"))
                ->slots[1],
            "b");
  std::string more = *FromBase64(region.ToText()) + "\xEF\xBF\xBFmore";
  EXPECT_EQ(Region::FromText(ToBase64(more))->slots, region.slots);
}

/// A world in which the player has changed the block at (3, 3, 3).
class SavedWorld : public VoxelTest {
 protected:
  SavedWorld() {
    Enter({0, 0, 0});
    Change(5);
  }
  void Change(int block) {
    Put(3, 3, 3, block);
    Frame();
  }
  int Changed() { return Cell(3, 3, 3).GetVoxel(); }
  void Reload() {
    StartWorld();
    Enter({0, 0, 0});
  }
  void Save() {
    Engine::SaveWorld();
    // Gives up after 5000 frames, so that a save that never ends can't hang the test.
    for (int i = 0; ChunkDataFiles::SavingChunks && i < 5000; ++i) {
      Frame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the save runs on another thread
    }
  }
};

TEST_F(SavedWorld, ChangesAreLoadedAfterASave) {
  Save();
  Reload();
  EXPECT_EQ(Changed(), 5);
  EXPECT_EQ(folders.worlds["first"].size(), 1u);
  Change(1);
  Engine::SaveWorldInstant();
  Reload();
  EXPECT_EQ(Changed(), 1);
}

TEST_F(SavedWorld, UnsavedChangesSurviveUnloadingTheChunk) {
  // Far enough away that the chunk at the origin is unloaded, without a save in between.
  Enter({20, 0, 0});
  EXPECT_FALSE(ChunkAt(0, 0, 0));
  Enter({0, 0, 0});
  EXPECT_EQ(Changed(), 5);
}

TEST_F(SavedWorld, AnUnchangedChunkIsNotStored) {
  Save();
  EXPECT_TRUE(ChunkDataFiles::GetChunkData({2, 0, 0}).empty());
  EXPECT_FALSE(ChunkDataFiles::GetChunkData({0, 0, 0}).empty());
}

TEST_F(SavedWorld, AnInterruptedSaveKeepsThePreviousSaveAndAllowsAnother) {
  Save();
  auto stored = folders.worlds;
  Change(1);
  Engine::SaveWorld();
  EXPECT_TRUE(ChunkDataFiles::SavingChunks);
  // Ends the save before it has changed the stored world; SavingChunks must be cleared with it.
  Engine::StopAllTimedRoutines();
  EXPECT_FALSE(ChunkDataFiles::SavingChunks);
  EXPECT_EQ(folders.worlds, stored);
  Save();
  EXPECT_NE(folders.worlds, stored);
}

TEST_F(SavedWorld, ChangesMadeDuringASaveAreStoredByTheNextOne) {
  Engine::SaveWorld();
  Put(3, 3, 3, 1);
  Engine::SaveWorldInstant();  // finishes before the first save
  auto stored = folders.worlds;
  // Lets the first save run out; its older text must not overwrite the newer one.
  for (int i = 0; i < 20; ++i) Frame();
  EXPECT_EQ(folders.worlds, stored);
  Reload();
  EXPECT_EQ(Changed(), 1);
}

TEST_F(SavedWorld, ChoosingAnotherWorldDoesntRedirectTheSavesOfTheLoadedWorld) {
  folders.seeds["second"] = 77;
  Engine::SaveWorld();
  folders.current = "second";
  // The save started above and the next one still belong to the first world, which stays loaded
  // until the reload.
  Engine::SetWorldName("second");
  for (int i = 0; i < 20; ++i) Frame();
  Change(1);
  Engine::SaveWorldInstant();
  EXPECT_TRUE(folders.worlds["second"].empty());
  EXPECT_EQ(folders.seeds["second"], 77);
  Engine::ResetWorld();
  Reload();
  EXPECT_EQ(Changed(), 0);
  EXPECT_EQ(Engine::WorldSeed(), 77);
  folders.current = "first";
  Reload();
  EXPECT_EQ(Changed(), 1);
}

TEST_F(SavedWorld, ADamagedRegionIsBackedUp) {
  Save();
  folders.worlds["first"]["0,0,0"] = "?";
  Reload();
  EXPECT_EQ(Changed(), 0);
  Change(5);
  // The unreadable text is kept under another key when the region is written anew.
  Save();
  EXPECT_EQ(folders.worlds["first"]["0,0,0.damaged"], "?");
  Reload();
  EXPECT_EQ(Changed(), 5);
}

TEST_F(SavedWorld, ANewSeedIsStoredAtOnce) {
  Engine::ResetWorld();
  // With no seed stored, the first call draws one, and the second must return the same.
  folders.seeds.clear();
  int seed = Engine::WorldSeed();
  EXPECT_EQ(folders.seeds["first"], seed);
  EXPECT_EQ(Engine::WorldSeed(), seed);
}

TEST_F(SavedWorld, OpenDoorsAreStoredClosed) {
  VoxelInfo door = Cell(4, 4, 4);
  door.chunk->SetVoxel(door.index, 5, true, 1);
  EXPECT_FALSE(door.chunk->OpenDoor(door.rawIndex()));
  // Turns the door while it is open; the save must still write its closed rotation, 1.
  door.chunk->SetRotation(door.rawIndex(), 2);
  Save();
  Reload();
  EXPECT_EQ(Cell(4, 4, 4).GetVoxelRotation(), 1);

  door = Cell(4, 4, 4);
  door.chunk->OpenDoor(door.rawIndex());
  door.chunk->SetVoxel(door.index, 25, true, 3);  // replaces the open door by another block
  Save();
  Reload();
  EXPECT_EQ(Cell(4, 4, 4).GetVoxelRotation(), 3);
}
