// Decodes sound files.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

/// One or two channels of 16-bit samples, interleaved.
struct SoundData {
  int channels = 0;
  int rate = 0;             // the sample rate, in Hz
  std::int64_t frames = 0;  // the length; a frame holds one sample for each channel
  std::vector<std::int16_t> samples;

  double Seconds() const { return rate ? static_cast<double>(frames) / rate : 0; }
};

enum class SoundPart { Head, Whole };
/// Decodes a .wav or Ogg Vorbis file. `Head` skips the samples where the format allows it. If the
/// file can't be read, this logs it and returns data with 0 channels.
SoundData ReadSoundFile(const std::string& file, SoundPart part);

}  // namespace engine
