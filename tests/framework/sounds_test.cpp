/*
 * Tests the path of a sound from its name in the game to the sources that play it, and the music
 * next to it. ClipsManager finds the clip, a Sound carries it together with volume and pan,
 * SoundsManager plays it on a reusable source, and MixersManager adds the mixer group. Music has
 * its own source, with fades, pauses and moods. Time passes only through Pass, so cooldowns and
 * fades can be checked at exact moments.
 */
#include "common/scene/camera_handle.h"
#include "engine/sound/device.h"
#include "engine/sound/sound_source.h"
#include "framework/audio/animation_sounds.h"
#include "framework/audio/clips_manager.h"
#include "framework/audio/mixers_manager.h"
#include "framework/audio/music_manager.h"
#include "framework/audio/sounds_manager.h"
#include "tests/framework/services.h"

namespace {
using namespace Common::Managers;
using Common::Managers::Audio::Sound;
using engine::SoundSource;
using Gameplay::Audio::ClipsManager;
using Gameplay::Audio::GameSound;
using Gameplay::Audio::MixersManager;
using Gameplay::Audio::MusicManager;

struct Sounds : ServicesTest {
  Sounds() {
    engine::Resources::MountContent();
    Add<SoundsManager>().mixer = engine::Load<engine::Mixer>("Audio/Mixers/Mixer");
    Add<ClipsManager>();
    Add<MixersManager>();
    auto piece = [](const char* name, const char* mood) {
      return MusicManager::Piece{engine::Load<engine::Sound>(name), {mood}};
    };
    auto& music = Add<MusicManager>();
    // One piece per mood, so the mood alone decides which piece is chosen.
    music.pieces = {piece("Audio/title_music", "title"), piece("Audio/play_music", "day"),
                    piece("Audio/night_music", "night")};
    music.mood = "title";
    Start();
  }

  // Makes a new Sound on each call. Cooldowns still hold between calls, because they belong to the
  // clip and not to the Sound.
  Sound SoundOf(GameSound sound) {
    Sound made;
    made.clip = Manager::Get<ClipsManager>().GetClipFor(sound);
    return made;
  }
  bool IsPlaying(GameSound sound) {
    return Manager::Get<SoundsManager>().IsPlayingClip(SoundOf(sound).clip);
  }
};

TEST_F(Sounds, EveryGameSoundHasItsClip) {
  // Clips are loaded during Start, so one missing file would already have left its message in the
  // log.
  EXPECT_EQ(log.find("Couldn't load clip"), std::string::npos) << log;
  EXPECT_EQ(SoundOf(GameSound::JUMP).clip->path, "Audio/jump");
  auto& clips = Manager::Get<ClipsManager>();
  EXPECT_TRUE(clips.GetClipFor("coin_bump"));
  EXPECT_FALSE(clips.GetClipFor("no_such"));
  EXPECT_NE(log.find("Can't find sound no_such"), std::string::npos);
}

TEST_F(Sounds, EachClipHasACooldownOfItsOwn) {
  auto playing = [] {
    return std::ranges::count_if(Manager::Get<SoundsManager>().Owner().GetAll<SoundSource>(),
                                 &SoundSource::IsPlaying);
  };
  // The second JUMP falls into the cooldown of the first, which leaves two sources playing.
  for (auto sound : {GameSound::PLAYER_DIE, GameSound::JUMP, GameSound::JUMP})
    SoundOf(sound).Play();
  EXPECT_TRUE(IsPlaying(GameSound::PLAYER_DIE));
  EXPECT_TRUE(IsPlaying(GameSound::JUMP)) << "another clip may start in the same frame";
  EXPECT_EQ(playing(), 2) << "the same clip may not";
  // Long enough for the cooldown to end, so the clip may start again.
  Pass(1.1);
  SoundOf(GameSound::JUMP).Play();
  EXPECT_TRUE(IsPlaying(GameSound::JUMP));
  Pass(5);
  EXPECT_FALSE(IsPlaying(GameSound::JUMP));
  MixersManager::Play(GameSound::BUTTON_CLICK);
  auto sources = Manager::Get<SoundsManager>().Owner().GetAll<SoundSource>();
  // Four sounds have started by now, yet two sources are enough because finished ones are taken
  // again. The button's click reuses the first and moves it to the "UI" group.
  EXPECT_LE(sources.size(), 2u) << "sources are used again";
  EXPECT_EQ(sources[0]->group, "UI");
}

TEST_F(Sounds, SoundsWithoutAPositionAreEquallyLoudOnBothSides) {
  engine::SoundDevice::OpenRecorder(48000);
  // A short cooldown.
  Manager::Get<SoundsManager>().interval = 0.01f;
  for (auto sound : {GameSound::BUTTON_CLICK, GameSound::JUMP, GameSound::BLOCK_PLACE}) {
    MixersManager::Play(sound);
    EXPECT_TRUE(IsPlaying(sound));
    Pass(0.05);
  }
  float left = 0, right = 0;
  for (int frame = 0; frame < 20; ++frame) {
    engine::SoundDevice::FinishBackground();
    Pass(1.0 / 60);
    auto heard = engine::SoundDevice::Record(1.0 / 60);
    // Samples of the two sides alternate: even indices are left, odd ones right. The loudest
    // sample of each side is kept over 20 frames, a third of a second.
    for (std::size_t i = 0; i < heard.size(); i += 2) {
      left = std::max(left, std::abs(heard[i]));
      right = std::max(right, std::abs(heard[i + 1]));
    }
  }
  // Silence would also be equal on both sides, so something must be heard first. The sides may
  // then differ by 5%.
  EXPECT_GT(left, 0.01);
  EXPECT_NEAR(left, right, left / 20);
}

TEST_F(Sounds, VolumeAndPanDependOnThePosition) {
  auto& eye = engine::CreateObject("eye");
  eye.Add<engine::Camera>();
  auto& drum = engine::CreateObject("drum");
  drum.SetPosition({0, 0, 75});
  Sound sound = SoundOf(GameSound::HIT_DIRT);
  sound.volumeFrom = Sound::EVolumeFrom::POSITION;
  sound.panStereoFrom = Sound::EPanStereoFrom::POSITION;
  // The camera has no CameraHandle yet and doesn't count as the main one. Playing then logs a
  // message and keeps full volume.
  sound.Play(&drum);
  EXPECT_NE(log.find("There's no main camera"), std::string::npos);
  EXPECT_EQ(sound.volume, 1);

  eye.Add<CameraHandle>();
  sound.Play(&drum);
  // At a distance of 75 straight ahead, the volume is half and the pan is central.
  EXPECT_FLOAT_EQ(sound.volume, 0.5f);
  EXPECT_NEAR(sound.panStereo, 0, 0.001);
  // About 209 away, which is out of hearing, and to the left, hence the negative pan.
  drum.SetPosition({-60, 0, 200});
  sound.Play(&drum);
  EXPECT_EQ(sound.volume, 0);
  EXPECT_LT(sound.panStereo, -0.1f);
}

TEST_F(Sounds, MusicFadesInAndOutEvenInAPause) {
  auto& music = Manager::Get<MusicManager>();
  auto& source = *music.Owner().Get<SoundSource>();
  Pass(1);
  EXPECT_FALSE(music.IsPlaying());
  engine::Clock::SetScale(0);
  music.Play();
  Pass(1.25);
  // Half of the full 0.234 after 1.25 seconds, so the fade takes 2.5 seconds. The checks after
  // 2.75 seconds and, for fading out, after 2.6 lie just behind its end.
  EXPECT_NEAR(source.volume, 0.117f, 0.002f);
  Pass(1.5);
  EXPECT_FLOAT_EQ(source.volume, 0.234f);
  EXPECT_TRUE(music.IsPlaying());
  music.Stop();
  Pass(2.6);
  EXPECT_FALSE(music.IsPlaying());
}

TEST_F(Sounds, MusicPausesAfterAPieceAndTheNextOneFitsTheMood) {
  auto& music = Manager::Get<MusicManager>();
  auto& source = *music.Owner().Get<SoundSource>();
  music.Play();
  Pass(1);
  const auto first = source.clip;
  EXPECT_EQ(first->path, "Audio/title_music");
  music.mood = "night";
  // One second has already passed, so this stops two seconds before the piece ends.
  Pass(first->Length() - 3);
  EXPECT_TRUE(music.IsPlaying()) << "a new mood doesn't interrupt the current piece";
  EXPECT_EQ(source.clip, first);
  // The silence lasts between quiet.x and quiet.y seconds. With 10 and 20, for example, this check
  // would come 8 seconds after the end, before the next piece can start, and the last one after
  // 23, when it must have started.
  Pass(music.quiet.x);
  EXPECT_FALSE(music.IsPlaying());
  Pass(music.quiet.y - music.quiet.x + 5);
  EXPECT_TRUE(music.IsPlaying());
  EXPECT_EQ(source.clip->path, "Audio/night_music");
}

TEST_F(Sounds, MutingTheMainVolumeSilencesTheMusic) {
  auto& mixers = Manager::Get<MixersManager>();
  mixers.SwapMainMute();
  EXPECT_TRUE(mixers.MainMuted());
  // Muting the main volume works through the mixer: the gain that reaches the music group is 0,
  // while the music itself isn't stopped.
  EXPECT_EQ(engine::Mixer::InUse()->Gain("Music"), 0);
  mixers.SwapMainMute();
  EXPECT_FALSE(mixers.MainMuted());
}
}  // namespace
