#pragma once

#include "engine/objects/Routine.h"
#include "game/cellar/EventManager.h"
#include "json/Type.h"

class AssetManager;
class AssetManifest;
class BaseApp;
class ExperimentManager;
class NetworkManager;
class NimbralNet;
class ProtoDBManager;
class QualitySettingsManager;
struct TransitionInfo;

// A step of the boot. When it has finished, it stays on the stack below the next one.
class Phase : public Tracked {
 public:
  enum class PhaseResponse : int32_t { Normal = 0, Finished = 1, Abort = 2 };

  // Works for all phases. For the phase list, a phase needs a static Json::Registered<PhaseX> in its .cpp.
  template <class T>
  static void Describe(Type<T>& type) {
    if constexpr (!std::is_same_v<T, Phase>) type.template Base<Phase>();
  }

  virtual void Setup(BaseApp& hostApp) = 0;
  virtual void Teardown(BaseApp& hostApp) = 0;
  virtual PhaseResponse Update(BaseApp& hostApp) = 0;
  virtual void OnApplicationPause(bool) {}
};

// The application without its features: core services, the stack of boot phases, timer tasks, and the order
// of the steps in a frame.
class BaseApp : public Tracked {
 public:
  static constexpr EventName<> SceneStopEventName{"SceneStopped"};  // the scene ends, with everything in it

  BaseApp();
  ~BaseApp() override;

  virtual std::string_view AppName() const = 0;

  void Setup();
  void Teardown();
  void Update();
  void LateUpdate();
  void Relaunch();  // tears everything down and sets it up again at the start of the next frame
  bool AppNeedsRestart() const;
  // Off while the game itself sends the player out, for example to pay. Then even a long pause has no effect.
  bool CheckBackgroundRelaunch = true;

  // --- boot phases
  void LoadPhaseList(const std::string& fileName);
  void PushNextPhaseInList();
  void PushPhase(std::unique_ptr<Phase> phase);
  void PopPhase();
  void PopAllPhases();
  Ref<Phase> GetActivePhase() const;
  bool IsInDeepestPhase() const;
  template <class T>
  void PopToPhase() {
    while (Ref<Phase> top = GetActivePhase()) {
      if (As<T>(top)) return;
      PopPhase();
    }
  }
  template <class T>
  bool DebugIsPhaseOnStack() const {
    return std::ranges::any_of(_phaseStack, [](const auto& phase) { return dynamic_cast<T*>(phase.get()); });
  }

  // --- timer tasks, in scaled seconds; no id is used twice
  int32_t AddTask(Action<> task, int64_t duration, bool repeating);
  int32_t AddTask(Action<> task, int64_t endTime);  // at that server time
  bool CancelTask(int32_t id);
  bool CancelTask(const Action<>& task);
  void CancelAllTasks();

  // --- versions of the server's content, kept in the preferences
  void LoadVersion(const std::string& versionName);
  void StoreVersion(const std::string& versionName);
  void SetVersion(const std::string& versionName, const std::string& version);
  std::optional<std::string> GetVersion(const std::string& versionName) const;
  bool IsCurrentVersion(const std::string& versionName) const;

  EventManager& GetEventManager() const;
  NetworkManager& GetNetworkManager() const;
  QualitySettingsManager& GetQualitySettingsManager() const;
  ProtoDBManager& GetProtoDB() const;
  NimbralNet& GetNimbralNet() const;
  ExperimentManager& GetExperimentManager() const;
  AssetManifest& GetAssetManifest() const;
  AssetManager& GetAssetManager() const;
  AssetManifest& GetDataManifest() const;
  AssetManager& GetDataManager() const;
  std::string_view GetPlatformName() const { return "Android"; }
  // The scene that is showing; empty until the first one has been loaded.
  const std::string& CurrentSceneID() const { return _currentSceneID; }

  void ApplyQualitySettingsToCurrentScene();
  void SetDeviceCanSleep(bool state);
  virtual void OverrideNextTransition(const TransitionInfo&) {}
  virtual void TriggerTransition(const TransitionInfo& transition) = 0;

 protected:
  virtual void OnPreSetup() {}
  virtual void OnSetup() {}
  virtual void OnTeardown() {}
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  virtual void OnRestart() {}
  virtual void OnPhaseFailed() {}

  void SetCurrentSceneID(std::string id) { _currentSceneID = std::move(id); }
  // Lets the phases run again after one of them has failed.
  void ClearPhaseFailure() { _phaseFailed = false; }

 private:
  struct TimerTask {
    int32_t id = 0;
    Action<> task;
    int64_t duration = 0;
    bool repeating = false;
    float time = 0;  // until it runs
  };

  bool IsActivePhase(const Ref<Phase>& phase) const { return phase && phase == GetActivePhase(); }
  void UpdatePhase(const Ref<Phase>& phase);
  void UpdateTimerTasks();
  int32_t AddTask(TimerTask task);
  bool CancelFirstTask(const std::function<bool(const TimerTask&)>& isMeant);

  struct Services;
  std::unique_ptr<Services> _services;

  std::vector<std::unique_ptr<Phase>> _phaseStack;
  std::vector<std::string> _phaseList;
  bool _phaseFailed = false;
  bool _appNeedsRestart = false;
  std::string _currentSceneID;

  std::vector<TimerTask> _timerTasks;
  int32_t _timerTaskId = 0;
  int32_t _timerTasksDropped = 0;  // how often the whole list was emptied

  std::map<std::string, std::string> _cachedVersions;
};
