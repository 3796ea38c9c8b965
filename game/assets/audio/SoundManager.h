#pragma once

#include "engine/sound/AudioSource.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/DataLoader.h"

class AssetManager;
class OptionsManager;

// Plays sounds on a fixed number of channels: without a position, at a position, or on a moving object. Clips
// that are given by name are loaded first; `soundLoaded` then gets the channel.
class SoundManager : public Tracked {
 public:
  static constexpr int32_t InvalidSoundChannel = -1;  // no sound is playing
  static constexpr int32_t Num3DSoundChannels = 32;
  static constexpr int32_t Num2DSoundChannels = 8;

  // `speaker` is the object that gets the channels without a position.
  void Setup(Object& speaker, AssetManager& assets, DataLoader data, OptionsManager& options);
  void Teardown();
  void ReloadData();
  void OnUpdate();

  // `onDone` runs one clip length after the clip has been loaded, even if the sound was stopped.
  void PlaySound(const std::string& clip, Action<int32_t> soundLoaded = {}, bool loop = false,
                 float volume = 1, float delay = 0, Action<> onDone = {});
  int32_t PlaySound(const Ref<AudioClip>& clip, bool loop = false, float volume = 1, float delay = 0);
  void PlaySoundAt(const std::string& clip, Vec3 position, Action<int32_t> soundLoaded = {},
                   bool loop = false, float volume = 1, float delay = 0);
  int32_t PlaySoundAt(const Ref<AudioClip>& clip, Vec3 position, bool loop = false, float volume = 1,
                      float delay = 0);
  void PlaySoundOn(const std::string& clip, const Ref<Object>& target, Action<int32_t> soundLoaded = {},
                   bool loop = false, float volume = 1, float delay = 0);
  int32_t PlaySoundOn(const Ref<AudioClip>& clip, const Ref<Object>& target, bool loop = false,
                      float volume = 1, float delay = 0);

  void StopChannel(int32_t channel);
  void StopAllChannels();
  bool IsChannelPlayingSound(int32_t channel, std::string_view clipName) const;
  int32_t GetNumChannelsSoundPlayingOn(std::string_view clipName) const;

  // The player's settings. Sounds keep the volume with which they started.
  bool SoundEnabled() const;
  void SetSoundEnabled(bool enabled);
  float SoundVolume() const;  // 0 while sounds are turned off
  void SetSoundVolume(float volume);

 private:
  struct SoundChannel {
    Ref<AudioSource> audioSource;
    Ref<Object> audioObject;  // only for channels with a position
    Ref<Object> target;
    AssetHandle<AudioClip> assetHandle;
    float timePlaying = 0;  // below 0 during the delay

    bool InUse() const { return static_cast<bool>(audioSource->Clip()); }
    bool Plays(std::string_view clipName) const;
    void Stop();
    void Free();
  };
  struct SoundDoneCB {
    float timeLeft;
    Action<> cb;
  };
  using Start = std::function<int32_t(const Ref<AudioClip>&)>;

  void OnDataLoaded(const DataFile& file);
  void Load(const std::string& clip, Start start, Action<int32_t> soundLoaded, Action<> onDone);
  void CleanChannelsForSound(std::string_view clipName);
  SoundChannel* FindFreeChannel(bool positional);
  int32_t Play(SoundChannel& channel, const Ref<AudioClip>& clip, bool loop, float volume, float delay);

  AssetManager* _assets = nullptr;
  DataLoader _data;
  OptionsManager* _options = nullptr;
  float _soundVolume = 1;  // until the player chooses
  bool _soundEnabled = true;
  bool _isConfigured = false;  // do not read the options before: they keep the first default they get
  bool _wasSoundEnabled = true;
  std::vector<SoundChannel> _channels;  // those with a position first
  std::vector<SoundDoneCB> _doneCallbacks;
};
