#pragma once

#include "engine/sound/AudioClip.h"
#include "game/assets/AssetHandle.h"
#include "game/assets/audio/MusicManager.h"
#include "game/cellar/Listening.h"

class OstrelApp;

// Plays sounds for events of the user interface, such as "button.click". A table assigns the sounds.
class UISoundManager final : public Tracked {
 public:
  static constexpr EventName<std::string> PlayUISoundEventName{"PlayUISound"};

  void Setup(OstrelApp& app);
  void Teardown();
  void ReloadData();
  bool IsLoaded() const { return _isLoaded; }

  // If the event is not in the table or has no clip, nothing plays, and the callback never runs.
  void PlaySound(const std::string& uiEvent, float delay = 0, Action<> onDoneCallback = {});
  // Uses the application's manager, if there is one.
  static void Play(const std::string& uiEvent);

 private:
  void OnDataLoaded(const DataFile& file);

  std::map<std::string, MusicManager::MusicTrack, std::less<>> _uiEventToSound;
  bool _isLoaded = false;
  // Keeps the first clip that is played in memory, together with its bundle.
  AssetHandle<AudioClip> _persistentBundleCacheHandle;
  Listening _heard;
};
