#include "game/assets/audio/SoundManager.h"

#include "engine/base/Clock.h"
#include "engine/objects/Object.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/OptionsManager.h"
#include "game/data/config/ConfigFile.h"
#include "json/Converter.h"

namespace {

constexpr size_t maxSameSounds = 1;  // that continue when the same sound starts again

}  // namespace

void SoundManager::Setup(Object& speaker, AssetManager& assets, DataLoader data, OptionsManager& options) {
  _assets = &assets;
  _data = std::move(data);
  _options = &options;
  for (int32_t i = 0; i < Num3DSoundChannels; ++i) {
    const Ref<Object> object = Object::Create("Sound");
    object->KeepOnLoad();
    AudioSource& source = object->Add<AudioSource>();
    source.SetPositional(true);
    _channels.push_back({.audioSource = &source, .audioObject = object});
  }
  for (int32_t i = 0; i < Num2DSoundChannels; ++i)
    _channels.push_back({.audioSource = &speaker.Add<AudioSource>()});
}

void SoundManager::Teardown() {
  for (SoundChannel& channel : _channels) {
    channel.assetHandle.Release();
    if (channel.audioObject) {
      Object::Destroy(channel.audioObject);
    } else {
      Object::Destroy(Ref<Component>(channel.audioSource));
    }
  }
  _channels.clear();
  _doneCallbacks.clear();
  _assets = nullptr;
  _options = nullptr;
}

void SoundManager::ReloadData() {
  _data(Files::audioConfigFile, {this, &SoundManager::OnDataLoaded});
}

void SoundManager::OnDataLoaded(const DataFile& file) {
  ReadConfigFile(file, [this](const Json::Value& config) {
    _soundVolume = Json::Converter::AsFloat(config["soundVolume"], _soundVolume);
    _soundEnabled = Json::Converter::AsBoolean(config["soundEnabled"], _soundEnabled);
  });
  _isConfigured = true;
}

// --- settings

bool SoundManager::SoundEnabled() const {
  return _options && _options->GetBool(OptionsManager::SoundKey, _soundEnabled);
}
void SoundManager::SetSoundEnabled(bool enabled) {
  if (_options) _options->SetBool(OptionsManager::SoundKey, enabled);
}
float SoundManager::SoundVolume() const {
  return SoundEnabled() ? _options->GetFloat(OptionsManager::SoundVolumeKey, _soundVolume) : 0;
}
void SoundManager::SetSoundVolume(float volume) {
  if (_options) _options->SetFloat(OptionsManager::SoundVolumeKey, Clamp01(volume));
}

// --- by name

void SoundManager::PlaySound(const std::string& clip, Action<int32_t> soundLoaded, bool loop, float volume,
                             float delay, Action<> onDone) {
  const auto start = [=, this](const Ref<AudioClip>& loaded) {
    return PlaySound(loaded, loop, volume, delay);
  };
  Load(clip, start, std::move(soundLoaded), std::move(onDone));
}

void SoundManager::PlaySoundAt(const std::string& clip, Vec3 position, Action<int32_t> soundLoaded, bool loop,
                               float volume, float delay) {
  const auto start = [=, this](const Ref<AudioClip>& loaded) {
    return PlaySoundAt(loaded, position, loop, volume, delay);
  };
  Load(clip, start, std::move(soundLoaded), {});
}

void SoundManager::PlaySoundOn(const std::string& clip, const Ref<Object>& target,
                               Action<int32_t> soundLoaded, bool loop, float volume, float delay) {
  const auto start = [=, this](const Ref<AudioClip>& loaded) {
    return PlaySoundOn(loaded, target, loop, volume, delay);
  };
  Load(clip, start, std::move(soundLoaded), {});
}

void SoundManager::Load(const std::string& clip, Start start, Action<int32_t> soundLoaded, Action<> onDone) {
  if (!_assets || !_assets->IsSetup()) return;
  const Action<AssetHandle<AudioClip>> loaded(this, [=, this](const AssetHandle<AudioClip>& handle) {
    if (!handle.IsLoaded() || !_assets) return;
    if (onDone) _doneCallbacks.push_back({handle.Asset()->Length(), onDone});
    const int32_t channel = start(handle.Asset());
    if (channel != InvalidSoundChannel) _channels[channel].assetHandle = handle;
    soundLoaded(channel);
  });
  _assets->LoadAssetAsync<AudioClip>(clip, loaded);
}

// --- on a channel

int32_t SoundManager::PlaySound(const Ref<AudioClip>& clip, bool loop, float volume, float delay) {
  if (!clip) return InvalidSoundChannel;
  CleanChannelsForSound(clip->Name());
  SoundChannel* channel = FindFreeChannel(false);
  return channel ? Play(*channel, clip, loop, volume, delay) : InvalidSoundChannel;
}

int32_t SoundManager::PlaySoundAt(const Ref<AudioClip>& clip, Vec3 position, bool loop, float volume,
                                  float delay) {
  if (!clip) return InvalidSoundChannel;
  CleanChannelsForSound(clip->Name());
  SoundChannel* channel = FindFreeChannel(true);
  if (!channel) return InvalidSoundChannel;
  channel->target = nullptr;
  channel->audioObject->SetPosition(position);
  return Play(*channel, clip, loop, volume, delay);
}

int32_t SoundManager::PlaySoundOn(const Ref<AudioClip>& clip, const Ref<Object>& target, bool loop,
                                  float volume, float delay) {
  if (!target) return InvalidSoundChannel;
  const int32_t channel = PlaySoundAt(clip, target->Position(), loop, volume, delay);
  if (channel != InvalidSoundChannel) _channels[channel].target = target;
  return channel;
}

// Searches the channels with a position from the front, and the others from the back.
SoundManager::SoundChannel* SoundManager::FindFreeChannel(bool positional) {
  for (size_t i = 0; i < _channels.size(); ++i) {
    SoundChannel& channel = _channels[positional ? i : _channels.size() - 1 - i];
    if (positional != static_cast<bool>(channel.audioObject)) return nullptr;
    if (!channel.InUse()) return &channel;
  }
  return nullptr;
}

int32_t SoundManager::Play(SoundChannel& channel, const Ref<AudioClip>& clip, bool loop, float volume,
                           float delay) {
  channel.assetHandle = {};
  channel.timePlaying = -delay;
  channel.audioSource->SetClip(clip);
  channel.audioSource->SetLoop(loop);
  channel.audioSource->SetVolume(SoundVolume() * volume);
  channel.audioSource->PlayDelayed(delay);
  return static_cast<int32_t>(&channel - _channels.data());
}

// Keeps the sound that has been playing for the longest time.
void SoundManager::CleanChannelsForSound(std::string_view clipName) {
  std::vector<SoundChannel*> same;
  for (SoundChannel& channel : _channels) {
    if (channel.Plays(clipName)) same.push_back(&channel);
  }
  std::ranges::sort(same, std::greater(), &SoundChannel::timePlaying);
  for (size_t i = maxSameSounds; i < same.size(); ++i) same[i]->Free();
}

bool SoundManager::SoundChannel::Plays(std::string_view clipName) const {
  return audioSource->Playing() && InUse() && audioSource->Clip()->Name() == clipName;
}

void SoundManager::SoundChannel::Stop() {
  if (!InUse()) return;
  audioSource->Stop();
  audioSource->SetLoop(false);
  timePlaying += audioSource->Clip()->Length();  // counts as finished
  target = nullptr;
}

void SoundManager::SoundChannel::Free() {
  audioSource->Stop();
  audioSource->SetClip(nullptr);
  assetHandle.Release();
  target = nullptr;
}

void SoundManager::StopChannel(int32_t channel) {
  if (channel >= 0 && channel < std::ssize(_channels)) _channels[channel].Stop();
}

void SoundManager::StopAllChannels() {
  for (SoundChannel& channel : _channels) channel.Free();
}

bool SoundManager::IsChannelPlayingSound(int32_t channel, std::string_view clipName) const {
  return channel >= 0 && channel < std::ssize(_channels) && _channels[channel].Plays(clipName);
}

int32_t SoundManager::GetNumChannelsSoundPlayingOn(std::string_view clipName) const {
  const auto plays = [clipName](const SoundChannel& channel) { return channel.Plays(clipName); };
  return static_cast<int32_t>(std::ranges::count_if(_channels, plays));
}

void SoundManager::OnUpdate() {
  if (_isConfigured && SoundEnabled() != _wasSoundEnabled) {
    _wasSoundEnabled = !_wasSoundEnabled;
    if (!_wasSoundEnabled) StopAllChannels();
  }
  for (SoundChannel& channel : _channels) {
    if (!channel.InUse()) continue;
    channel.timePlaying += Clock::FrameTime();
    if (channel.target) channel.audioObject->SetPosition(channel.target->Position());
    const bool over = channel.timePlaying > channel.audioSource->Clip()->Length();
    if (over && !channel.audioSource->Loop()) channel.Free();
  }
  std::vector<Action<>> due;
  std::erase_if(_doneCallbacks, [&due](SoundDoneCB& done) {
    done.timeLeft -= Clock::FrameTime();
    if (done.timeLeft < 0) due.push_back(done.cb);
    return done.timeLeft < 0;
  });
  for (const Action<>& callback : due) callback();
}
