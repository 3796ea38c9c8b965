#pragma once

#include "game/render/vfx/VFXBase.h"

class AudioClip;

// The sound of an effect, anywhere in its layout. It plays when the effect starts, at the effect's place.
//
//   {"class": "SFXBase", "clipAssetName": "hit_blade", "delay": 0.05, "volume": 0.8}
class SFXBase final : public Component {
 public:
  struct SoundId : std::string {
    static std::string_view What() { return "sound"; }
  };
  static void Describe(Type<SFXBase>& type);

  VFXType type = VFXType::None;  // where it plays without `useVFXTargetType`
  Ref<AudioClip> clip;
  SoundId clipAssetName;  // used if there is no clip
  bool looping = false;
  bool playOnStart = false;  // in its first frame, even without an effect
  bool stopOnEnd = false;
  bool is3DSound = true;
  bool playOnSelf = false;
  bool useVFXTargetType = true;
  float delay = 0;
  float volume = 1;

  void OnEffectStarted(Ref<VFXBase> effect);
  void OnEffectDestroyed();
  void Stop();

  void OnFirstFrame() override;

 private:
  // Outlives the component while the sound is still being loaded.
  struct Playing {
    std::string name;
    int32_t channel;
    bool stopped = false;
    void StopChannel() const;
  };

  template <class F>
  void PlayBy(F play);
  void Play();
  void PlayOn(const Ref<Object>& target);
  void PlayAt(Vec3 point);

  std::shared_ptr<Playing> _playing;
};
