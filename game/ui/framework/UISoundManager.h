#pragma once

#include "engine/sound/AudioClip.h"
#include "game/assets/AssetHandle.h"
#include "game/assets/audio/MusicManager.h"
#include "game/cellar/Listening.h"

class OstrelApp;

// Sounds of the user interface go by what happens ("button.click", "PopUp"); a table says what is heard then.
class UISoundManager final : public Tracked {
 public:
  static constexpr EventName<std::string> PlayUISoundEventName{"PlayUISound"};

  void Setup(OstrelApp& app);
  void Teardown();
  void ReloadData();
  bool IsLoaded() const { return _isLoaded; }

  // What is not in the table, or has no clip, is silent and never done.
  void PlaySound(const std::string& uiEvent, float delay = 0, Action<> onDoneCallback = {});
  // The application's, if there is one.
  static void Play(const std::string& uiEvent);

 private:
  void OnDataLoaded(const DataFile& file);

  std::map<std::string, MusicManager::MusicTrack, std::less<>> _uiEventToSound;
  bool _isLoaded = false;
  // The first one that is played, with its bundle, stays in memory.
  AssetHandle<AudioClip> _persistentBundleCacheHandle;
  Listening _heard;
};
