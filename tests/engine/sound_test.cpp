/*
 * Plays generated tones and checks both the time that a source reports and the sound that comes
 * out. Tone writes a wave file and loads it, Source puts the sound on a new object, and Listen
 * runs the game and measures what was recorded. Tests that call Listen have to open the recorder
 * first, while the others run with no device at all. Measured levels are mostly compared with an
 * earlier measurement in the same test, not with fixed numbers.
 */
#include "engine/sound/sound.h"

#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>

#include "engine/sound/device.h"
#include "engine/sound/mixer.h"
#include "engine/sound/sound_file.h"
#include "engine/sound/sound_source.h"
#include "tests/engine/fixture.h"
#include "tests/folder.h"

using namespace engine;

namespace {

constexpr int Rate = 48000;

/// A temporary folder, which is deleted at the end of the program.
const std::filesystem::path& Folder() {
  struct Temporary {
    std::filesystem::path path = FreshFolder();
    Temporary() { std::filesystem::create_directory(path); }
    ~Temporary() { std::filesystem::remove_all(path); }
  };
  // Created by the first call, and destroyed when the program ends.
  static Temporary folder;
  return folder.path;
}

/// A sine wave of 440 Hz at half of full level.
std::shared_ptr<Sound> Tone(double seconds, int channels = 1) {
  // Gives each tone a file of its own, so a new tone doesn't overwrite the file of a sound that is
  // still in use.
  static int tones = 0;
  std::string file = Folder() / ("tone" + std::to_string(++tones) + ".wav");
  // Each sample has 2 bytes: one second of mono has 48000 frames and 96000 bytes.
  int frames = static_cast<int>(seconds * Rate), bytes = frames * channels * 2;
  std::ofstream out(file, std::ios::binary);
  // Writes the first bytes of the number in memory, which are the lowest ones on a little-endian
  // machine, as the wave format needs them.
  auto number = [&](std::uint32_t value, int size) {
    out.write(reinterpret_cast<const char*>(&value), size);
  };
  // The size counts what follows this field: 4 bytes for WAVE, 24 for the format chunk and 8 for
  // the head of the data chunk make 36, plus the samples.
  out << "RIFF", number(36 + bytes, 4);
  // The format chunk has 16 bytes: 1 for plain PCM, the channels, the frames per second, the bytes
  // per second, the bytes per frame, and the bits per sample.
  out << "WAVEfmt ", number(16, 4), number(1, 2), number(channels, 2), number(Rate, 4);
  number(Rate * channels * 2, 4), number(channels * 2, 2), number(16, 2);
  out << "data", number(bytes, 4);
  // The peak of 16384 is half of the 16-bit range. Negative samples wrap around to their two's
  // complement, whose two bytes are what the file needs.
  for (int i = 0; i < frames; ++i)
    for (int c = 0; c < channels; ++c)
      number(static_cast<std::uint16_t>(std::lround(16384 * std::sin(i * 440 * 2 * M_PI / Rate))),
             2);
  // Without closing, the last samples could still be in the buffer when the file is read.
  out.close();
  return Sound::FromFile(file);
}

/// Measurements of the recorded output.
struct Output {
  float left = 0, right = 0;  // the loudest sample of each channel
  double hertz = 0;           // the frequency of the louder channel
};

class SoundTest : public EngineTest {
 protected:
  SoundSource& Source(std::shared_ptr<Sound> clip) {
    auto& source = CreateObject("source").Add<SoundSource>();
    source.clip = std::move(clip);
    return source;
  }

  /// Runs the game for some time, records the mixed output, and measures its last 0.2 seconds.
  Output Listen(double seconds = 0.3) {
    std::vector<float> samples;
    // The steps of 0.02 don't add up exactly. The small margin prevents a 16th frame when 15 of
    // them end just below 0.3.
    for (double time = 0; time < seconds - 1e-9; time += 0.02) {
      Loop::Frame(0.02);
      // Finishes background work before recording, so that the samples don't depend on the timing
      // of other threads.
      SoundDevice::FinishBackground();
      auto more = SoundDevice::Record(0.02);
      samples.insert(samples.end(), more.begin(), more.end());
    }
    // Keeps the last 0.2 seconds, which are 9600 frames or 19200 samples in stereo. What came
    // before may still contain the change from the previous settings. A shorter recording is kept
    // whole.
    samples.erase(samples.begin(),
                  samples.end() - std::min<std::size_t>(samples.size(), Rate / 5 * 2));
    Output output;
    for (std::size_t i = 0; i < samples.size(); i += 2) {
      output.left = std::max(output.left, std::abs(samples[i]));
      output.right = std::max(output.right, std::abs(samples[i + 1]));
    }
    int side = output.right > output.left, rises = 0;
    // Samples of the two channels alternate, so a step of 2 stays in one channel. Each period
    // crosses zero upwards once: 440 Hz gives 88 rises in 0.2 seconds. One rise more or less
    // changes the result by 5 Hz, which is the tolerance of the tests.
    for (std::size_t i = side; i + 2 < samples.size(); i += 2)
      rises += samples[i] < 0 && samples[i + 2] >= 0;
    output.hertz = rises / 0.2;
    return output;
  }
};

TEST_F(SoundTest, PlaybackAdvancesWithoutASoundDevice) {
  struct Case {
    float pitch, timeScale;
    bool loop;
    double seconds, time;
    bool playing;
  };
  // At a pitch of 2, 0.25 seconds play 0.5 seconds of the clip. A time scale of 0 doesn't stop the
  // sound. After 1.1 seconds the clip of one second has ended and is back at 0, while a looping
  // one is at 0.5 after 2.5 seconds. A pitch of 0 stands still but still counts as playing.
  for (const Case& c : {Case{1, 1, false, 0.5, 0.5, true}, Case{2, 1, false, 0.25, 0.5, true},
                        Case{1, 0, false, 0.5, 0.5, true}, Case{1, 1, false, 1.1, 0, false},
                        Case{1, 1, true, 2.5, 0.5, true}, Case{0, 1, false, 3, 0, true}}) {
    auto& source = Source(Tone(1));
    Clock::SetScale(c.timeScale);
    source.loop = c.loop;
    source.pitch = c.pitch;
    source.Play();
    Loop::Run(c.seconds, 0.05);
    EXPECT_NEAR(source.Time(), c.time, 1e-6) << "pitch " << c.pitch << ", " << c.seconds << " s";
    EXPECT_EQ(source.IsPlaying(), c.playing) << "pitch " << c.pitch << ", " << c.seconds << " s";
  }
}

TEST_F(SoundTest, SourcesCanPauseSeekAndStop) {
  auto& source = Source(Tone(1));
  source.SetTime(0.2);
  source.Play();
  Loop::Run(0.2, 0.05);
  source.Pause();
  Loop::Run(5, 0.05);
  // A paused source still counts as playing, and the 5 seconds don't move it on from 0.2 + 0.2.
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_NEAR(source.Time(), 0.4, 1e-6);

  source.SetTime(0.7);
  source.Unpause();
  Loop::Run(0.1, 0.05);
  EXPECT_NEAR(source.Time(), 0.8, 1e-6);

  source.Stop();
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  // Stop has rewound the clip, so Play starts at the beginning and not at 0.8.
  EXPECT_EQ(source.Time(), 0);
  source.Owner().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, SoundsPauseWhileTheWindowHasNoFocus) {
  auto& source = Source(Tone(1));
  source.Play();
  Loop::Run(0.5, 0.05);
  Loop::Pause(true);
  Loop::Run(5, 0.05);
  EXPECT_NEAR(source.Time(), 0.5, 1e-6);
  Loop::Pause(false);
  Loop::Run(0.25, 0.05);
  EXPECT_NEAR(source.Time(), 0.75, 1e-6);
}

TEST_F(SoundTest, PitchAndPanChangeTheOutput) {
  SoundDevice::OpenRecorder(Rate);
  for (int channels : {1, 2}) {
    auto& source = Source(Tone(5, channels));
    source.loop = true;
    source.Play();
    Output middle = Listen();
    EXPECT_GT(middle.left, 0.2);
    EXPECT_NEAR(middle.left, middle.right, 0.01);
    EXPECT_NEAR(middle.hertz, 440, 5);

    source.pan = -0.5;
    source.pitch = 1.5;
    Output left = Listen();
    // Half way to the left, the right channel is weaker but not silent. The pitch of 1.5 turns 440
    // Hz into 660.
    EXPECT_GT(left.left, 1.5 * left.right);
    EXPECT_GT(left.right, 0.05);
    EXPECT_NEAR(left.hertz, 660, 5);

    source.pan = 1;
    Output right = Listen();
    EXPECT_GT(right.right, 0.4);
    EXPECT_LT(right.left, 0.01);
    // Otherwise the looping mono tone would be mixed into the measurements of the stereo one.
    source.Stop();
  }
}

TEST_F(SoundTest, MixerLevelsChangeTheSoundsOfTheirGroup) {
  auto mixer = std::make_shared<Mixer>();
  mixer->groups = {"Master", "UI", "Music"};
  mixer->levels = {{"mainVolume", "Master", LevelKind::Decibels, 0},
                   {"masterPitch", "Master", LevelKind::Pitch, 1},
                   {"musicVolume", "Music", LevelKind::Decibels, 0}};
  Mixer::Use(mixer);
  SoundDevice::OpenRecorder(Rate);
  auto& source = Source(Tone(5));
  source.loop = true;
  source.group = "Music";
  source.Play();
  float full = Listen().left;

  mixer->SetLevel("musicVolume", -6);
  // A change of -6 decibels multiplies the level by about 0.501, so half is close enough for the
  // tolerance.
  EXPECT_NEAR(Listen().left, full / 2, 0.01);
  mixer->SetLevel("mainVolume", -6);
  // The level of Master applies to Music as well, and the two halves multiply to a quarter.
  EXPECT_NEAR(Listen().left, full / 4, 0.01);
  source.group = "UI";
  // UI has no level of its own, so only the half from Master remains. The group can change while
  // the source plays.
  EXPECT_NEAR(Listen().left, full / 2, 0.01);
  mixer->SetLevel("mainVolume", -80);
  // By calculation, -80 decibels would leave a ten-thousandth of the level. The mixer has to treat
  // it as complete silence.
  EXPECT_EQ(Listen().left, 0);
  mixer->SetLevel("mainVolume", 0);
  mixer->SetLevel("masterPitch", 0.5);
  EXPECT_NEAR(Listen().hertz, 220, 5);

  Listener::SetVolume(0);
  EXPECT_EQ(Listen().left, 0);
  // The volume of the listener is shared by all sources, so it has to be set back before the next
  // measurements.
  Listener::SetVolume(1);
  source.mute = true;
  EXPECT_EQ(Listen().left, 0);
  source.mute = false;
  EXPECT_NEAR(Listen().left, full, 0.01);
}

TEST_F(SoundTest, MixersAreReadFromXml) {
  // The stream is a temporary object, so the file is written and closed at the end of this
  // statement, before it is loaded.
  std::ofstream(Folder() / "mixer.xml") << R"(<Mixer groups="Master, UI">
      <levels name="mainVolume" group="Master" value="-6"/></Mixer>)";
  Resources::Mount(Folder());
  auto mixer = Load<Mixer>("mixer");
  ASSERT_TRUE(mixer);
  EXPECT_TRUE(mixer->HasGroup("UI"));
  EXPECT_EQ(mixer->Level("mainVolume"), -6);
  EXPECT_NEAR(mixer->Gain("UI"), 0.5, 0.01);
}

TEST_F(SoundTest, OneShotSoundsPlayTogetherWithTheClip) {
  SoundDevice::OpenRecorder(Rate);
  auto& source = Source(Tone(1));
  source.Play();
  float clipAlone = Listen().left;
  source.PlayOneShot(Tone(1), 0.5);
  EXPECT_GT(
      Listen().left,
      clipAlone * 1.1);  // less than the sum, since the peaks of the two waves needn't coincide
  // Now 0.3 + 0.3 + 0.6 = 1.2 seconds have passed. The clip ended after 1, but the one-shot
  // started at 0.3 and lasts until 1.3.
  Listen(0.6);
  EXPECT_TRUE(source.IsPlaying());  // the clip has ended, but the one-shot still plays
  EXPECT_EQ(source.Time(), 0);
  source.Stop();
  EXPECT_EQ(Listen().left, 0);
}

TEST_F(SoundTest, OnlyTheLoudestSoundsAreAudibleAndAllKeepTheirTime) {
  SoundDevice::OpenRecorder(Rate);
  auto tone = Tone(10);
  auto& quiet = Source(tone);
  quiet.volume = 0.01;
  quiet.Play();
  float alone = Listen().left;
  std::vector<SoundSource*> crowd;
  for (int i = 0; i < 100; ++i) {
    crowd.push_back(&Source(tone));
    crowd.back()->volume = 0.02;
    crowd.back()->Play();
  }
  auto& loud = Source(tone);
  loud.Play();
  // The loud source has 100 times the volume of the quiet one, so this leaves a wide margin.
  EXPECT_GT(Listen().left, 50 * alone);
  // Two calls of Listen make 0.6 seconds. The quiet source has kept its time among a hundred
  // louder ones.
  EXPECT_NEAR(quiet.Time(), 0.6, 1e-6);
  for (auto* source : crowd) source->Stop();
  loud.Stop();
  // With the others stopped, the quiet source is heard again at its old level.
  EXPECT_NEAR(Listen().left, alone, alone / 100);
}

TEST_F(SoundTest, SoundsContinueOnANewDevice) {
  SoundDevice::OpenRecorder(Rate);
  auto& source = Source(Tone(2));
  source.Play();
  EXPECT_GT(Listen().left, 0.2);
  SoundDevice::Close();
  Loop::Run(0.3, 0.05);
  // The source moves on with the game loop while there is no device, and the new recorder picks it
  // up at that place.
  EXPECT_NEAR(source.Time(), 0.6, 1e-6);
  SoundDevice::OpenRecorder(Rate);
  EXPECT_GT(Listen().left, 0.2);
  EXPECT_NEAR(source.Time(), 0.9, 1e-6);
}

TEST_F(SoundTest, AllSoundFilesOfTheGameAreCompleteAndLoudEnough) {
  Resources::Mount(TestFolder + "/../content");
  auto files = Resources::List("Audio", Sound::Extensions);
  EXPECT_FALSE(files.empty());
  for (const auto& found : files) {
    auto sound = Load<Sound>(found.path);
    ASSERT_TRUE(sound) << found.path;
    // Reads all samples from the file itself, to compare them with the length that the loaded
    // sound reports.
    SoundData data = ReadSoundFile(found.file, SoundPart::Whole);
    auto loudest = *std::max_element(data.samples.begin(), data.samples.end());
    EXPECT_EQ(data.samples.size(), data.frames * data.channels) << found.path;
    EXPECT_NEAR(sound->Length(), data.Seconds(), 1e-6) << found.path;
    EXPECT_GT(loudest, 1000) << found.path << " is too quiet";
    // A peak at the largest 16-bit value suggests that the wave was cut off there.
    EXPECT_LT(loudest, 32767) << found.path << " is clipped";
  }
}

TEST_F(SoundTest, UnreadableSoundFilesAreReported) {
  for (const char* name : {"broken.ogg", "broken.wav"}) {
    std::ofstream(Folder() / name) << "this is no sound";
    // The log must hold only the report about this file.
    log.clear();
    EXPECT_FALSE(Sound::FromFile(Folder() / name));
    EXPECT_NE(log.find(name), log.npos) << log;
  }
}

}  // namespace
