#include "engine/sound/AudioOutput.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include "engine/base/Log.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/World.h"
#include "engine/sound/AudioClip.h"

namespace {

constexpr size_t MostVoices = 64;

struct Voice {
  ALuint source;
  ALuint buffer = 0;
  bool taken = false;
};

ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
std::vector<Voice> voices;
std::unordered_map<const AudioClip*, ALuint> buffers;

// The device's z axis points at the listener, the game's away from them.
void SetVector(ALuint source, ALenum what, Vec3 vector) {
  alSource3f(source, what, vector.x, vector.y, -vector.z);
}

ALint StateOf(ALuint source) {
  ALint state = AL_STOPPED;
  alGetSourcei(source, AL_SOURCE_STATE, &state);
  return state;
}

bool Sounding(ALuint source) {
  const ALint state = StateOf(source);
  return state == AL_PLAYING || state == AL_PAUSED;
}

Voice* FreeVoice() {
  for (Voice& voice : voices) {
    if (!voice.taken && !Sounding(voice.source)) return &voice;
  }
  if (voices.size() == MostVoices) return nullptr;
  ALuint source = 0;
  alGenSources(1, &source);
  if (alGetError() != AL_NO_ERROR) return nullptr;
  return &voices.emplace_back(Voice{source});
}

ALuint BufferOf(const AudioClip& clip) {
  ALuint& buffer = buffers[&clip];
  if (buffer == 0) {
    const AudioClip::Samples& samples = clip.Decoded();
    alGenBuffers(1, &buffer);
    alBufferData(buffer, samples.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data.data(),
                 static_cast<ALsizei>(samples.data.size() * sizeof(int16_t)), samples.rate);
  }
  return buffer;
}

Voice* Find(uint32_t source) {
  const auto found = std::ranges::find(voices, source, &Voice::source);
  return source == 0 || found == voices.end() ? nullptr : &*found;
}

// The listener is at the camera, once that has its place for the frame.
void MoveListener() {
  const Ref<Camera> camera = context ? Camera::Main() : nullptr;
  if (!camera) return;
  const Object& eyes = camera->Owner();
  const Vec3 position = eyes.Position(), forward = eyes.Forward(), up = eyes.Up();
  const float orientation[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
  alListener3f(AL_POSITION, position.x, position.y, -position.z);
  alListenerfv(AL_ORIENTATION, orientation);
}

}  // namespace

bool AudioOutput::Open() {
  if (context) return true;
  [[maybe_unused]] static const bool listed = (World::OnStep(Step::Layout, MoveListener), true);
  device = alcOpenDevice(nullptr);
  context = device ? alcCreateContext(device, nullptr) : nullptr;
  if (context && alcMakeContextCurrent(context)) return true;
  Log::Write("There is no sound device; the game plays in silence.");
  Close();
  return false;
}

void AudioOutput::Close() {
  for (const Voice& voice : voices) alDeleteSources(1, &voice.source);
  for (const auto& [clip, buffer] : buffers) alDeleteBuffers(1, &buffer);
  voices.clear();
  buffers.clear();
  alcMakeContextCurrent(nullptr);
  if (context) alcDestroyContext(context);
  if (device) alcCloseDevice(device);
  context = nullptr;
  device = nullptr;
}

bool AudioOutput::IsOpen() {
  return context != nullptr;
}

uint32_t AudioOutput::Start(const AudioClip& clip, const Sound& sound) {
  Voice* voice = context ? FreeVoice() : nullptr;
  if (!voice) return 0;
  voice->taken = true;
  voice->buffer = BufferOf(clip);
  alSourcei(voice->source, AL_BUFFER, static_cast<ALint>(voice->buffer));
  alSourcei(voice->source, AL_SOURCE_RELATIVE, !sound.place);
  alSourcei(voice->source, AL_SOURCE_SPATIALIZE_SOFT, sound.place ? AL_TRUE : AL_AUTO_SOFT);
  alSourcef(voice->source, AL_REFERENCE_DISTANCE, sound.nearDistance);
  alSourcef(voice->source, AL_MAX_DISTANCE, sound.farDistance);
  Adjust(voice->source, sound);
  alSourcePlay(voice->source);
  return voice->source;
}

void AudioOutput::Adjust(uint32_t source, const Sound& sound) {
  if (!Find(source)) return;
  alSourcef(source, AL_GAIN, sound.volume);
  alSourcei(source, AL_LOOPING, sound.loop);
  SetVector(source, AL_POSITION, sound.place.value_or(Vec3(0)));
}

void AudioOutput::SetPaused(uint32_t source, bool paused) {
  if (!Find(source) || !Sounding(source)) return;
  paused ? alSourcePause(source) : alSourcePlay(source);
}

void AudioOutput::Stop(uint32_t source) {
  Voice* voice = Find(source);
  if (!voice) return;
  voice->taken = false;
  // A sound that stops abruptly clicks, so it plays on silently to its end, unless it is paused.
  alSourcef(source, AL_GAIN, 0);
  alSourcei(source, AL_LOOPING, AL_FALSE);
  if (StateOf(source) == AL_PAUSED) alSourceStop(source);
}

void AudioOutput::Release(uint32_t source) {
  if (Voice* voice = Find(source)) voice->taken = false;
}

void AudioOutput::Forget(const AudioClip& clip) {
  const auto known = buffers.find(&clip);
  if (known == buffers.end()) return;
  for (Voice& voice : voices) {
    if (voice.buffer != known->second) continue;
    alSourceStop(voice.source);
    alSourcei(voice.source, AL_BUFFER, 0);
    voice.buffer = 0;
  }
  alDeleteBuffers(1, &known->second);
  buffers.erase(known);
}
