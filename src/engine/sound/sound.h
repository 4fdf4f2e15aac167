// Sounds as resources: a sound is decoded in the background when it is first played.
#pragma once

#include "engine/core/resources.h"

namespace engine {

class Sound : public Resource {
 public:
  static constexpr std::string_view Extensions = ".ogg .wav";
  /// Reads only the head of the file.
  static std::shared_ptr<Sound> FromFile(const std::string& file);

  /// In seconds, at pitch 1.
  double Length() const { return length_; }
  int Channels() const { return channels_; }

  /// The samples in the memory of the open sound device (an OpenAL buffer). 0 as long as they
  /// are not there, which starts their decoding.
  unsigned Buffer();

 private:
  struct Samples;
  std::string file_;
  double length_ = 0;
  int channels_ = 0;
  std::shared_ptr<Samples> samples_;
};

}  // namespace engine
