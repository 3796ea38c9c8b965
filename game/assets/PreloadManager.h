#pragma once

#include "engine/base/Action.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/Event.h"
#include "game/cellar/GenericPool.h"

class BaseApp;

// A few assets that are needed together. The task keeps them loaded until it is returned.
class PreloadTask : public Tracked {
 public:
  using Assets = std::vector<AssetHandle<Asset>>;

  // Calls back once, when the last asset has arrived, or at once if there is nothing to wait for.
  void Start(BaseApp& app, const std::vector<std::string>& assets, Action<const Assets&> complete);
  void End();
  bool Complete() const { return _complete; }
  const std::vector<std::string>& GetPending() const { return _pending; }

 private:
  void MarkAssetComplete(const std::string& name, const AssetHandle<Asset>& handle);
  void WarnOfLongWait();

  BaseApp* _app = nullptr;
  Assets _preloadedAssets;
  std::vector<std::string> _pending;
  Action<const Assets&> _preloadCompleteCallback;
  std::optional<int32_t> _warning;  // the timer task
  int32_t _run = 0;                 // assets that arrive for an earlier run are ignored
  bool _complete = true;
};

// Provides preload tasks, and takes them back.
class PreloadManager : public Tracked {
 public:
  // Preferences: the progress of preloading on this device (below zero means finished), and whether the
  // player has progressed far enough for the next part.
  static constexpr const char* LevelKey = "PreloadPhase";
  static constexpr const char* SeenMap2Key = "HasSeenMap2";
  static constexpr EventName<> StartEventName{"StartPreloading"};

  void Setup() {
    _taskPool.emplace([] { return std::make_unique<PreloadTask>(); });
  }
  void Teardown() { _taskPool.reset(); }

  std::unique_ptr<PreloadTask> GetTask(BaseApp& app, const std::vector<std::string>& assetNames,
                                       Action<const PreloadTask::Assets&> complete);
  // Releases the assets, and leaves the caller's task empty. An empty task is allowed.
  void DestroyTask(std::unique_ptr<PreloadTask>& task);

 private:
  std::optional<GenericPool<PreloadTask>> _taskPool;
};
