/*
 * Decodes sound files into interleaved 16-bit samples, with the decoder chosen by the file's
 * ending. An Ogg Vorbis file tells its length without being decoded, so a request for the head
 * returns early there, while a WAV file is loaded and converted in full either way. Failures end
 * in the same empty result with 0 channels, which callers test for.
 */
#include "engine/sound/sound_file.h"

#include <SDL2/SDL_audio.h>
#include <SDL2/SDL_error.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>

#include "engine/core/log.h"

namespace engine {

namespace {
/// Logs the reason, and returns data with 0 channels.
SoundData Unreadable(const std::string& file, const char* reason) {
  Log::Error("The sound ", file, " can't be read: ", reason);
  return {};
}

SoundData ReadOgg(const std::string& file, SoundPart part) {
  OggVorbis_File ogg;
  if (ov_fopen(file.c_str(), &ogg)) return Unreadable(file, "it is no Ogg Vorbis file");
  // Closes the file on each return below, including the early ones. It is declared after the open
  // succeeded, so a failed open clears nothing.
  struct Closed {
    OggVorbis_File& ogg;
    ~Closed() { ov_clear(&ogg); }
  } closed{ogg};

  const vorbis_info& info = *ov_info(&ogg, -1);
  SoundData sound{info.channels, static_cast<int>(info.rate), ov_pcm_total(&ogg, -1), {}};
  if (info.channels > 2) return Unreadable(file, "it has more than two channels");
  if (sound.frames <= 0) return Unreadable(file, "it is cut off or empty");
  if (part == SoundPart::Head) return sound;

  // Damaged parts stay silent, so that the rest plays at the right time.
  sound.samples.resize(sound.frames * sound.channels);
  auto* at = reinterpret_cast<char*>(sound.samples.data());
  auto* end = reinterpret_cast<char*>(sound.samples.data() + sound.samples.size());
  while (at < end) {
    int stream;
    // One call may deliver far fewer bytes than asked for, hence the loop. The limit keeps the
    // size within an int and within what is left of the buffer.
    long read = ov_read(&ogg, at, static_cast<int>(std::min<std::ptrdiff_t>(end - at, 1 << 16)), 0,
                        sizeof(std::int16_t), 1, &stream);
    if (read == 0) break;
    if (read > 0) at += read;
  }
  return sound;
}

SoundData ReadWav(const std::string& file) {
  SDL_AudioSpec format;
  Uint8* bytes;
  Uint32 size;
  if (!SDL_LoadWAV(file.c_str(), &format, &bytes, &size)) return Unreadable(file, SDL_GetError());
  // SDL mixes files with more channels down to two, whereas `ReadOgg` refuses them. The sample
  // rate stays as it is.
  int channels = std::min<int>(format.channels, 2);
  SDL_AudioStream* stream =
      SDL_NewAudioStream(format.format, format.channels, format.freq, AUDIO_S16SYS,
                         static_cast<Uint8>(channels), format.freq);
  SoundData sound{channels, format.freq, 0, {}};
  // Both calls return 0 on success. The flush makes the converter hand out the last samples it
  // holds back.
  if (stream && !SDL_AudioStreamPut(stream, bytes, static_cast<int>(size)) &&
      !SDL_AudioStreamFlush(stream)) {
    // The stream counts in bytes: 1000 available bytes are 500 samples, or 250 stereo frames.
    sound.samples.resize(SDL_AudioStreamAvailable(stream) / sizeof(std::int16_t));
    SDL_AudioStreamGet(stream, sound.samples.data(),
                       static_cast<int>(sound.samples.size() * sizeof(std::int16_t)));
    sound.frames = static_cast<std::int64_t>(sound.samples.size()) / channels;
  }
  SDL_FreeAudioStream(stream);
  SDL_FreeWAV(bytes);
  // `frames` is also still 0 if the conversion failed, so that case is reported here too.
  return sound.frames ? sound : Unreadable(file, "it is empty");
}
}  // namespace

SoundData ReadSoundFile(const std::string& file, SoundPart part) {
  return file.ends_with(".wav") ? ReadWav(file) : ReadOgg(file, part);
}

}  // namespace engine
