#include "game/ui/framework/UISoundManager.h"

#include "game/assets/AssetManager.h"
#include "game/assets/audio/SoundManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"

static const Managed<UISoundManager> sounds({.setUp = &UISoundManager::Setup,
                                             .loadData = &UISoundManager::ReloadData,
                                             .isLoaded = &UISoundManager::IsLoaded,
                                             .tearDown = &UISoundManager::Teardown});

UISoundManager& OstrelApp::GetUISoundManager() const {
  return sounds.Of(*this);
}

static constexpr const char* tableFile = "UISounds";

void UISoundManager::Setup(OstrelApp& app) {
  const auto play = [this](const std::string& uiEvent) { PlaySound(uiEvent); };
  _heard.On(app.GetEventManager(), PlayUISoundEventName, {this, play});
}

void UISoundManager::Teardown() {
  _persistentBundleCacheHandle.Release();
  _persistentBundleCacheHandle = {};
  _uiEventToSound.clear();
  _heard.End();
}

void UISoundManager::ReloadData() {
  App().GetDataManager().TextLoader()(tableFile, {this, &UISoundManager::OnDataLoaded});
}

void UISoundManager::OnDataLoaded(const DataFile& file) {
  const Json::Value table = ReadDataFile(file, "Unable to load UI sound file: ");
  if (table.IsNull()) return;
  _uiEventToSound.clear();
  for (const auto [uiEvent, track] : table.Members())
    _uiEventToSound[std::string(uiEvent)] = MusicManager::MusicTrack::Parse(track);
  _isLoaded = true;
}

void UISoundManager::PlaySound(const std::string& uiEvent, float delay, Action<> onDoneCallback) {
  const auto sound = _uiEventToSound.find(uiEvent);
  if (sound == _uiEventToSound.end() || sound->second.AssetName.empty()) return;
  const MusicManager::MusicTrack& track = sound->second;
  if (!_persistentBundleCacheHandle)
    _persistentBundleCacheHandle = App().GetAssetManager().LoadAssetAsync<AudioClip>(track.AssetName);
  App().GetSoundManager().PlaySound(track.AssetName, {}, false, track.VolumePercent, delay,
                                    std::move(onDoneCallback));
}

void UISoundManager::Play(const std::string& uiEvent) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) app->GetUISoundManager().PlaySound(uiEvent);
}
