#pragma once

#include "engine/objects/Component.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioOutput.h"

// Plays one clip at a time, equally loud everywhere or from its object's place. It keeps its own time, so a
// clip that does not loop ends by itself, even if it is muted or there is no sound device.
class AudioSource final : public Component {
 public:
  static void Describe(Type<AudioSource>& type);

  Ref<AudioClip> Clip() const { return _clip; }
  void SetClip(const Ref<AudioClip>& clip);  // stops
  bool Loop() const { return _loop; }
  void SetLoop(bool loop) { _loop = loop; }
  float Volume() const { return _volume; }
  void SetVolume(float volume) { _volume = Clamp01(volume); }
  void SetPositional(bool positional) { _positional = positional; }

  void Play() { PlayDelayed(0); }  // from the beginning
  void PlayDelayed(float seconds);
  void Stop();
  bool Playing() const { return _playing; }  // also during the delay

  void OnFrame() override;
  void OnSwitchedOff() override { Stop(); }
  void OnPaused(bool paused) override { AudioOutput::SetPaused(_voice, paused); }

 private:
  void Sound();

  Ref<AudioClip> _clip;
  bool _loop = false;
  bool _positional = false;
  float _volume = 1;
  float _nearDistance = 10;  // closer than this, it gets no louder
  float _farDistance = 500;  // farther than this, it gets no quieter

  bool _playing = false;
  float _played = 0;  // seconds; below 0 during the delay
  bool _sounded = false;
  uint32_t _voice = 0;
};
