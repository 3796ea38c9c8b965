#pragma once

#include "engine/sound/AudioSource.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/DataLoader.h"
#include "json/OrderedMap.h"

class AssetManager;
class OptionsManager;

// Plays one piece of music at a time. Several sources let one piece fade in while others fade out.
class MusicManager : public Tracked {
 public:
  static constexpr const char* LoadingTrack = "backgroundMusicAssetLoading";

  struct MusicTrack {
    std::string AssetName;
    float VolumePercent = 1;    // 0 to 1, of the music's volume
    std::string NextTrackName;  // the clip (not a track) that follows this one

    static MusicTrack Parse(const Json::Value& track);
  };

  // `speaker` is the object that gets the audio sources.
  void Setup(Object& speaker, AssetManager& assets, DataLoader data, OptionsManager& options);
  void Teardown();
  void ReloadData();
  void OnUpdate();

  bool HasMusicTrack(const std::string& name) const { return _musicTracks.contains(name); }
  const MusicTrack& GetMusicTrack(const std::string& name) const { return _musicTracks.at(name); }
  void PlayMusic(const MusicTrack& track, bool fade, float fadeLength, bool loop);
  void PlayMusic(const std::string& audioClipName, bool fade, float fadeLength, float volumePercent,
                 bool loop, const std::string& nextClipName = "");
  void PlayTrackIfKnown(const std::string& name, float fadeLength = 3);  // fades it in, and repeats it
  void FlushChannels();  // releases the clips of silent sources

  // The player's settings.
  bool MusicEnabled() const;
  void SetMusicEnabled(bool enabled);
  float MusicVolume() const;  // 0 while the music is turned off
  void SetMusicVolume(float volume);

 private:
  enum class FadeState { None, FadeOut, FadeIn };
  struct PlayState {
    Ref<AudioSource> audioSource;
    AssetHandle<AudioClip> assetHandle;
    FadeState fadeState = FadeState::None;
    std::string nextClipName;

    void Free();
  };

  void OnDataLoaded(const DataFile& file);
  void OnSoundLoaded(const AssetHandle<AudioClip>& handle, bool fade, bool loop,
                     const std::string& nextClipName);
  void Fade(PlayState& channel, float step);
  PlayState& Current() { return _playStates[_currentChannel]; }

  AssetManager* _assets = nullptr;
  DataLoader _data;
  OptionsManager* _options = nullptr;
  float _musicVolume = 1;  // until the player chooses
  bool _musicEnabled = true;
  bool _isConfigured = false;  // do not read the options before: they keep the first default they get
  Json::OrderedMap<MusicTrack> _musicTracks;

  std::array<PlayState, 3> _playStates;
  size_t _currentChannel = 0;
  int32_t _lastRequest = 0, _begunRequest = 0;
  float _currentFadeDuration = 2;
  float _currentVolumePercent = 1;
  bool _musicPlaying = false;  // whether the music was on at the last update
};
