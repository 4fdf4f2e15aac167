/*
 * Checks how an object tied to a block ends, and how its music joins in. Place puts a music block
 * and an object into the same cell, with the block's id as the object's parentVoxel. The tests
 * then let time pass and read the returned reference, which turns false once the object is
 * destroyed.
 */
#include "voxel/behaviours/persistent_object.h"

#include "engine/sound/sound_source.h"
#include "framework/managers/managers_container.h"
#include "framework/states/state.h"
#include "interactive/music_sync.h"
#include "tests/voxel/world.h"

namespace {
using engine::Object;

struct PersistentObjects : VoxelTest {
  static constexpr int Music = 7;

  PersistentObjects() { Dunmarl::ChunkManager::SpawnChunkFromServer({0, 0, 0}); }

  engine::Ref<Object> Place(int x) {
    Put(x, 1, 1, Music);
    Object& object = engine::CreateObject("music");
    object.SetPosition(Cell(x, 1, 1).Position());
    auto& persistent = object.Add<PersistentObject>();
    persistent.parentVoxel = Music;
    persistent.resetTimer = 0.5f;
    return object;
  }
};

TEST_F(PersistentObjects, AnObjectIsDestroyedSomeTimeAfterItsBlock) {
  auto object = Place(1);
  Pass(2);
  EXPECT_TRUE(object);
  // The countdown of 0.5 s starts here: after 0.4 s the object is still there, after 0.4 + 0.2 =
  // 0.6 s it is gone.
  Put(1, 1, 1, 0);
  Pass(0.4);
  EXPECT_TRUE(object);
  Pass(0.2);
  EXPECT_FALSE(object);
}

TEST_F(PersistentObjects, ASecondObjectAtTheSamePositionDestroysItself) {
  auto first = Place(1);
  Frame();
  auto second = Place(1);
  Pass(0.2);
  EXPECT_TRUE(first);
  EXPECT_FALSE(second);
}

TEST_F(PersistentObjects, NewMusicPlaysInTimeWithMusicNearby) {
  engine::Resources::MountContent();
  Object& services = engine::CreateObject("services");
  engine::CreateObject("screens", &services).Add<Common::Managers::StateMachineManager>();
  services.Add<Common::Managers::ManagersContainer>();
  auto play = [&](int x) -> engine::SoundSource& {
    auto object = Place(x);
    auto& source = object->Add<engine::SoundSource>();
    source.clip = engine::Load<engine::Sound>("Audio/play_music");
    source.Play();
    object->Add<MusicSync>();
    return source;
  };
  auto& first = play(0);
  Pass(3);
  // Both start 3 s after the first. The near one is 5 cells from it and takes over its time; the
  // far one, 15 cells away, begins at the start.
  auto& far = play(15);
  auto& near = play(5);
  Frame();
  EXPECT_NEAR(near.Time(), first.Time(), 0.05);
  EXPECT_LT(far.Time(), 1);
  EXPECT_FLOAT_EQ(near.volume, 0.6f);
}
}  // namespace
