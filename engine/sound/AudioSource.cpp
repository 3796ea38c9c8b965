#include "engine/sound/AudioSource.h"

#include "engine/base/Clock.h"
#include "engine/objects/Object.h"

static const Json::Registered<AudioSource> registered;

void AudioSource::Describe(Type<AudioSource>& type) {
  type.Base<Component>();
  type.Field("loop", &AudioSource::_loop);
  type.Field("positional", &AudioSource::_positional);
  type.Field("volume", &AudioSource::_volume);
  type.Field("nearDistance", &AudioSource::_nearDistance);
  type.Field("farDistance", &AudioSource::_farDistance);
}

void AudioSource::SetClip(const Ref<AudioClip>& clip) {
  Stop();
  _clip = clip;
}

void AudioSource::PlayDelayed(float seconds) {
  Stop();
  if (!_clip || !On()) return;
  _playing = true;
  _played = -std::max(seconds, 0.0f);
  Sound();
}

void AudioSource::Stop() {
  AudioOutput::Stop(_voice);
  _voice = 0;
  _playing = false;
  _sounded = false;
}

void AudioSource::OnFrame() {
  if (!_playing) return;
  if (!_clip) return Stop();
  _played += Clock::UnscaledFrameTime();
  if (_played < _clip->Length() || _loop) return Sound();
  // The device may be a little late, so let it play to the end.
  AudioOutput::Release(_voice);
  _voice = 0;
  Stop();
}

// Starts the device's voice once the delay is over and the clip is ready, then keeps it up to date.
void AudioSource::Sound() {
  if (_played < 0) return;
  AudioOutput::Sound sound{
      .volume = _volume, .loop = _loop, .nearDistance = _nearDistance, .farDistance = _farDistance};
  if (_positional) sound.place = Owner().Position();
  if (_voice) return AudioOutput::Adjust(_voice, sound);
  if (_sounded || !AudioOutput::IsOpen() || !_clip->Ready()) return;
  _sounded = true;
  _voice = AudioOutput::Start(*_clip, sound);
}
