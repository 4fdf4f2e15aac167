#include "engine/sound/sound.h"

#include <AL/al.h>

#include <atomic>

#include "engine/sound/device.h"
#include "engine/sound/sound_file.h"

namespace engine {

/// The OpenAL buffer of a sound. The Sound and the decoding job on the background thread share it.
struct Sound::Samples {
  std::atomic<int> device = 0;  // the id of the device that `buffer` belongs to
  ALuint buffer = 0;
  int requestedDevice = 0;  // the device for which decoding was last started

  ~Samples() {
    if (device && device == SoundDevice::Current()) alDeleteBuffers(1, &buffer);
  }
};

std::shared_ptr<Sound> Sound::FromFile(const std::string& file) {
  SoundData head = ReadSoundFile(file, SoundPart::Head);
  if (!head.channels) return nullptr;
  auto sound = std::make_shared<Sound>();
  sound->file_ = file;
  sound->length_ = head.Seconds();
  sound->channels_ = head.channels;
  sound->samples_ = std::make_shared<Samples>();
  return sound;
}

unsigned Sound::Buffer() {
  int device = SoundDevice::Current();
  if (!device) return 0;
  if (samples_->device == device) return samples_->buffer;
  if (samples_->requestedDevice == device) return 0;
  samples_->requestedDevice = device;
  SoundDevice::InBackground([device, file = file_, samples = samples_] {
    SoundData sound = ReadSoundFile(file, SoundPart::Whole);
    if (!sound.channels) return;
    alGenBuffers(1, &samples->buffer);
    alBufferData(samples->buffer, sound.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16,
                 sound.samples.data(),
                 static_cast<ALsizei>(sound.samples.size() * sizeof(std::int16_t)), sound.rate);
    samples->device = device;
  });
  return 0;
}

}  // namespace engine
