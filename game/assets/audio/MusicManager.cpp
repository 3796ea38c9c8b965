#include "game/assets/audio/MusicManager.h"

#include "engine/base/Clock.h"
#include "engine/objects/Object.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/OptionsManager.h"
#include "game/data/config/ConfigFile.h"
#include "json/Converter.h"

MusicManager::MusicTrack MusicManager::MusicTrack::Parse(const Json::Value& track) {
  return {track["AssetName"].Text(), track["VolumePercent"].AsFloat(), track["NextTrackName"].Text()};
}

void MusicManager::Setup(Object& speaker, AssetManager& assets, DataLoader data, OptionsManager& options) {
  _assets = &assets;
  _data = std::move(data);
  _options = &options;
  for (PlayState& channel : _playStates) channel = {.audioSource = &speaker.Add<AudioSource>()};
}

void MusicManager::Teardown() {
  for (PlayState& channel : _playStates) {
    channel.assetHandle.Release();
    Object::Destroy(Ref<Component>(channel.audioSource));
    channel = {};
  }
  _musicTracks.clear();
  _assets = nullptr;
  _options = nullptr;
}

void MusicManager::ReloadData() {
  _data(Files::audioConfigFile, {this, &MusicManager::OnDataLoaded});
}

void MusicManager::OnDataLoaded(const DataFile& file) {
  ReadConfigFile(file, [this](const Json::Value& config) {
    _musicVolume = Json::Converter::AsFloat(config["musicVolume"], _musicVolume);
    _musicEnabled = Json::Converter::AsBoolean(config["musicEnabled"], _musicEnabled);
    const Json::Value tracks = config["musicTracks"];
    if (!tracks.IsEmpty())
      _musicTracks = Json::Converter::AsObjectDictionary<MusicTrack>(tracks, &MusicTrack::Parse);
  });
  _isConfigured = true;
}

// --- settings

bool MusicManager::MusicEnabled() const {
  return _options && _options->GetBool(OptionsManager::MusicKey, _musicEnabled);
}
void MusicManager::SetMusicEnabled(bool enabled) {
  if (_options) _options->SetBool(OptionsManager::MusicKey, enabled);
}
float MusicManager::MusicVolume() const {
  return MusicEnabled() ? _options->GetFloat(OptionsManager::MusicVolumeKey, _musicVolume) : 0;
}
void MusicManager::SetMusicVolume(float volume) {
  if (_options) _options->SetFloat(OptionsManager::MusicVolumeKey, Clamp01(volume));
}

// --- playing

void MusicManager::PlayTrackIfKnown(const std::string& name, float fadeLength) {
  if (HasMusicTrack(name)) PlayMusic(GetMusicTrack(name), true, fadeLength, true);
}

void MusicManager::PlayMusic(const MusicTrack& track, bool fade, float fadeLength, bool loop) {
  PlayMusic(track.AssetName, fade, fadeLength, track.VolumePercent, loop, track.NextTrackName);
}

void MusicManager::PlayMusic(const std::string& audioClipName, bool fade, float fadeLength,
                             float volumePercent, bool loop, const std::string& nextClipName) {
  if (!_assets || !_assets->IsSetup()) return;
  _currentVolumePercent = Clamp01(volumePercent);
  _musicPlaying = true;
  _currentFadeDuration = std::max(0.1f, fadeLength);
  const Action<AssetHandle<AudioClip>> loaded(
      this, [=, this, request = ++_lastRequest](const AssetHandle<AudioClip>& handle) {
        // Ignore a clip that arrives after a later one has started.
        if (!handle.IsLoaded() || !_assets || request < _begunRequest) return;
        _begunRequest = request;
        OnSoundLoaded(handle, fade, loop, nextClipName);
      });
  _assets->LoadAssetAsync<AudioClip>(audioClipName, loaded);
}

void MusicManager::OnSoundLoaded(const AssetHandle<AudioClip>& handle, bool fade, bool loop,
                                 const std::string& nextClipName) {
  PlayState& current = Current();
  // If this clip is already playing, it continues.
  if (fade && current.audioSource->Playing() && current.audioSource->Clip() == handle.Asset()) {
    current.fadeState = FadeState::FadeIn;
    return;
  }
  _currentChannel = (_currentChannel + 1) % _playStates.size();
  PlayState& next = Current();
  next.Free();
  if (fade) {
    current.fadeState = FadeState::FadeOut;
    next.fadeState = FadeState::FadeIn;
    next.audioSource->SetVolume(0);
  } else {
    current.Free();
    next.fadeState = FadeState::None;
    next.audioSource->SetVolume(MusicVolume() * _currentVolumePercent);
  }
  next.assetHandle = handle;
  next.nextClipName = nextClipName;
  next.audioSource->SetClip(handle.Asset());
  next.audioSource->SetLoop(loop);
  next.audioSource->Play();
}

void MusicManager::PlayState::Free() {
  fadeState = FadeState::None;
  audioSource->SetVolume(0);
  audioSource->SetClip(nullptr);
  assetHandle.Release();
}

void MusicManager::FlushChannels() {
  for (PlayState& channel : _playStates) {
    if (channel.audioSource && !channel.audioSource->Playing()) channel.Free();
  }
}

void MusicManager::OnUpdate() {
  if (!_isConfigured || !_options || !_options->IsSetup()) return;
  if (MusicEnabled() != _musicPlaying) {
    _musicPlaying = MusicEnabled();
    Current().fadeState = _musicPlaying ? FadeState::FadeIn : FadeState::FadeOut;
    _currentFadeDuration = 0.5f;
  }
  for (PlayState& channel : _playStates) Fade(channel, Clock::FrameTime() / _currentFadeDuration);

  PlayState& current = Current();
  if (_musicPlaying && !current.audioSource->Playing() && !current.nextClipName.empty()) {
    PlayMusic(std::exchange(current.nextClipName, ""), true, 0.3f, _currentVolumePercent, true);
  }
}

void MusicManager::Fade(PlayState& channel, float step) {
  AudioSource& source = *channel.audioSource;
  if (channel.fadeState == FadeState::FadeOut) {
    source.SetVolume(source.Volume() - step);
    if (source.Volume() >= 0.01f) return;
    channel.fadeState = FadeState::None;
    source.Stop();
    source.SetVolume(0);
    if (&channel != &Current()) channel.Free();
  } else if (channel.fadeState == FadeState::FadeIn) {
    if (!source.Playing()) source.Play();
    // The clip is silent until it has been decoded, so do not fade in yet.
    if (AudioOutput::IsOpen() && source.Clip() && !source.Clip()->Ready()) return;
    const float target = MusicVolume() * _currentVolumePercent;
    source.SetVolume(std::min(source.Volume() + step, target));
    if (source.Volume() >= target) channel.fadeState = FadeState::None;
  }
}
