#include "game/assets/PreloadManager.h"

#include "game/assets/AssetManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/shell/BaseApp.h"

namespace {

constexpr int64_t secondsUntilWarning = 45;

}  // namespace

void PreloadTask::Start(BaseApp& app, const std::vector<std::string>& assets,
                        Action<const Assets&> complete) {
  if (!_complete) LoggingManager::LogError("Trying to start a PreloadTask that had not previously completed");
  _app = &app;
  _complete = assets.empty();
  if (_complete) return complete(_preloadedAssets);

  _preloadCompleteCallback = std::move(complete);
  _pending = assets;
  _warning = app.AddTask({this, &PreloadTask::WarnOfLongWait}, secondsUntilWarning, false);
  const int32_t run = ++_run;
  for (const std::string& name : assets) {
    // The handle of an unknown asset has no name, so keep the name here.
    const auto loaded = [this, run, name](const AssetHandle<Asset>& handle) {
      if (run == _run) MarkAssetComplete(name, handle);
    };
    app.GetAssetManager().LoadAssetAsync<Asset>(name, {this, loaded});
  }
}

void PreloadTask::MarkAssetComplete(const std::string& name, const AssetHandle<Asset>& handle) {
  const auto pending = std::ranges::find(_pending, name);
  if (pending != _pending.end()) _pending.erase(pending);
  _preloadedAssets.push_back(handle);
  if (!_pending.empty()) return;
  _complete = true;
  if (_warning) _app->CancelTask(*std::exchange(_warning, std::nullopt));
  std::exchange(_preloadCompleteCallback, nullptr)(_preloadedAssets);
}

void PreloadTask::WarnOfLongWait() {
  _warning.reset();
  std::string names;
  for (const std::string& name : _pending) names += (names.empty() ? "" : ", ") + name;
  LoggingManager::LogWarning("Preload task has detected long wait for asset download: " + names);
}

void PreloadTask::End() {
  for (AssetHandle<Asset>& handle : _preloadedAssets) handle.Release();
  _preloadedAssets.clear();
  _pending.clear();
  _preloadCompleteCallback = nullptr;
  if (_warning) _app->CancelTask(*std::exchange(_warning, std::nullopt));
  _complete = true;
  ++_run;
}

std::unique_ptr<PreloadTask> PreloadManager::GetTask(BaseApp& app, const std::vector<std::string>& assetNames,
                                                     Action<const PreloadTask::Assets&> complete) {
  std::unique_ptr<PreloadTask> task = _taskPool.value().GetObject();
  task->Start(app, assetNames, std::move(complete));
  return task;
}

void PreloadManager::DestroyTask(std::unique_ptr<PreloadTask>& task) {
  if (!task) return;
  if (!task->Complete()) LoggingManager::LogError("Returning an incomplete task to the pool");
  task->End();
  if (_taskPool) _taskPool->PutObject(std::move(task));
  task.reset();
}
