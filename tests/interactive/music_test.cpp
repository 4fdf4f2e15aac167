/*
 * Plays a gramophone block in a running world and follows its sound source from the start of the
 * music to its end. Background music must stay hushed for just that long.
 */
#include "engine/sound/sound_source.h"
#include "framework/audio/music_manager.h"
#include "interactive/music_sync.h"
#include "player/player.h"
#include "tests/worlds/play.h"

namespace {
constexpr int Gramophone = 469, SilentGramophone = 481;

struct Gramophones : Play::GameTest {
  static engine::SoundSource* Music() {
    const auto* music = engine::FindFirst<MusicSync>();
    return music ? music->Owner().Get<engine::SoundSource>() : nullptr;
  }
};

TEST_F(Gramophones, TheMusicGoesOnWhenAChunkIsRebuiltAndEndsWhenSwitchedOff) {
  const auto feet = Player::get()->Feet();
  const int x = engine::RoundToInt(feet.x) + 2, y = engine::RoundToInt(feet.y) + 1,
            z = engine::RoundToInt(feet.z);
  auto& backgroundMusic = Play::Manager::Get<Gameplay::Audio::MusicManager>();
  Play::Put(x, y, z, Gramophone);
  Play::Pass(2);
  ASSERT_TRUE(Music() && Music()->IsPlaying());
  EXPECT_GT(Music()->volume, 0.3f);
  EXPECT_TRUE(backgroundMusic.hushed);
  const double heard = Music()->Time();

  // The new block above changes the chunk, which is then built again. With 2 seconds heard so far,
  // music that goes on stands near 3 now, while restarted music would stand near 1.
  Play::Put(x, y + 1, z, 5);
  Play::Pass(1);
  EXPECT_EQ(engine::FindAll<MusicSync>().size(), 1);
  EXPECT_NEAR(Music()->Time(), heard + 1, 0.2);

  Play::Put(x, y, z, SilentGramophone);
  Play::Pass(0.2);
  EXPECT_FALSE(Music());
  EXPECT_FALSE(backgroundMusic.hushed);
}
}  // namespace
