/*
 * Checks that a car's engine sound plays while it idles, rises in pitch with speed, is muted while
 * the clock stands still and ends when the driver leaves.
 */
#include "engine/sound/sound_source.h"
#include "tests/vehicles/driving.h"
#include "vehicles/moving_effects.h"

namespace {
struct EngineSounds : DrivingTest {};

TEST_F(EngineSounds, PitchRisesWithTheSpeedAndTheSoundIsMutedWhilePaused) {
  Start("vehicles/Car/Car", {0, 1.5f, -40});
  auto& sound = *vehicle->Owner().Get<engine::SoundSource>();
  EXPECT_TRUE(sound.IsPlaying()) << "it idles";
  const float idlePitch = sound.pitch;
  Go(3, 1);
  EXPECT_GT(sound.pitch, idlePitch + 0.2f);
  EXPECT_EQ(sound.volume, 1);
  engine::Clock::SetScale(0);
  // Frames still run at a time scale of 0, so the sound can react to the pause.
  Go(0.1f, 1);
  EXPECT_TRUE(sound.mute);
  engine::Clock::SetScale(1);
  Go(0.1f, 1);
  EXPECT_FALSE(sound.mute);
  vehicle->StopUsing();
  Go(0.1f, 0);
  EXPECT_FALSE(sound.IsPlaying());
}
}  // namespace
