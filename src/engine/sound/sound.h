// Sounds as resources: a sound is decoded in the background when it is first played.
#pragma once

#include "engine/core/resources.h"

namespace engine {

class Sound : public Resource {
 public:
  static constexpr std::string_view Extensions = ".ogg .wav";
  /// Creates a sound from the file's header; null if it can't be read. The samples are decoded when
  /// the sound is first played.
  static std::shared_ptr<Sound> FromFile(const std::string& file);

  /// The duration in seconds, at pitch 1.
  double Length() const { return length_; }
  int Channels() const { return channels_; }

  /// The OpenAL buffer with the samples on the open device. Until it is ready this returns 0; the
  /// first call starts the decoding.
  unsigned Buffer();

 private:
  struct Samples;
  std::string file_;
  double length_ = 0;
  int channels_ = 0;
  std::shared_ptr<Samples> samples_;
};

}  // namespace engine
