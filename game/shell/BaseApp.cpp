#include "game/shell/BaseApp.h"

#include "engine/base/Bin.h"
#include "engine/base/Clock.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/drawing/Camera.h"
#include "game/assets/AssetManager.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/data/config/ExperimentManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/net/session/NetworkManager.h"
#include "json/Parser.h"

struct BaseApp::Services {
  EventManager eventManager;
  NetworkManager networkManager;
  ProtoDBManager protoDB;
  NimbralNet nimbralNet;
  ExperimentManager experiments;
  AssetManifest assetManifest, dataManifest;
  AssetManager assetManager, dataManager;
  QualitySettingsManager qualitySettings;
};

BaseApp::BaseApp() : _services(std::make_unique<Services>()) {
  GetQualitySettingsManager().SetLastPlayerType(GetQualitySettingsManager().GetPlayerType());
}
BaseApp::~BaseApp() = default;

EventManager& BaseApp::GetEventManager() const {
  return _services->eventManager;
}
ProtoDBManager& BaseApp::GetProtoDB() const {
  return _services->protoDB;
}
ExperimentManager& BaseApp::GetExperimentManager() const {
  return _services->experiments;
}
NetworkManager& BaseApp::GetNetworkManager() const {
  return _services->networkManager;
}
NimbralNet& BaseApp::GetNimbralNet() const {
  return _services->nimbralNet;
}
AssetManifest& BaseApp::GetAssetManifest() const {
  return _services->assetManifest;
}
AssetManager& BaseApp::GetAssetManager() const {
  return _services->assetManager;
}
AssetManifest& BaseApp::GetDataManifest() const {
  return _services->dataManifest;
}
AssetManager& BaseApp::GetDataManager() const {
  return _services->dataManager;
}
QualitySettingsManager& BaseApp::GetQualitySettingsManager() const {
  return _services->qualitySettings;
}

// --- life cycle

void BaseApp::Setup() {
  _cachedVersions.clear();
  Guarded([&] { GetNimbralNet().Setup(); }, [] { return "the set-up of the online services"; });
  OnPreSetup();
  Guarded([&] { GetEventManager().Setup(this); }, [] { return "the set-up of the event manager"; });
  Guarded([&] { GetNetworkManager().Setup(*this); }, [] { return "the set-up of the network manager"; });
  Guarded([&] { GetQualitySettingsManager().Setup(GetEventManager()); },
          [] { return "the set-up of the quality settings"; });
  OnSetup();
}

void BaseApp::Teardown() {
  _cachedVersions.clear();
  CancelAllTasks();
  PopAllPhases();
  OnTeardown();
  Guarded([&] { GetNetworkManager().Teardown(); }, [] { return "the teardown of the network manager"; });
  Guarded([&] { GetNimbralNet().Teardown(); }, [] { return "the teardown of the online services"; });
  Guarded([&] { GetQualitySettingsManager().Teardown(); },
          [] { return "the teardown of the quality settings"; });
  Guarded([&] { GetEventManager().Teardown(this); }, [] { return "the teardown of the event manager"; });
  _currentSceneID.clear();
}

void BaseApp::Relaunch() {
  _appNeedsRestart = true;
}
bool BaseApp::AppNeedsRestart() const {
  return _appNeedsRestart;
}

void BaseApp::Update() {
  if (std::exchange(_appNeedsRestart, false)) OnRestart();
  // A phase that an event pushes is not updated before the next frame.
  const Ref<Phase> activePhase = GetActivePhase();
  Guarded([&] { GetEventManager().Update(this); }, [] { return "the event manager"; });
  GetNimbralNet().Update(Clock::UnscaledFrameTime());
  GetNetworkManager().Update();
  if (IsActivePhase(activePhase) && !_phaseFailed) UpdatePhase(activePhase);
  UpdateTimerTasks();
  GetAssetManager().Update();
  GetDataManager().Update();
  OnUpdate();
}

void BaseApp::LateUpdate() {
  OnLateUpdate();
}

// --- boot phases

void BaseApp::UpdatePhase(const Ref<Phase>& phase) {
  try {
    const Phase::PhaseResponse response = phase->Update(*this);
    if (!IsActivePhase(phase)) return;  // it has been popped meanwhile
    if (response == Phase::PhaseResponse::Finished) PushNextPhaseInList();
    if (response == Phase::PhaseResponse::Abort) {
      OnPhaseFailed();
      _phaseFailed = true;
      PopPhase();
    }
  } catch (...) {
    const std::string name = Json::ClassName(typeid(*phase));
    LoggingManager::LogError("Exception thrown by active phase.Update(): " + name);
    Log::CurrentException(name);
  }
}

void BaseApp::LoadPhaseList(const std::string& fileName) {
  const Ref<TextAsset> file = Resources::Load<TextAsset>(fileName);
  if (!file) {
    const std::string problem = "Unable to load text asset file [" + fileName + "] from resources";
    LoggingManager::LogError(problem);
    throw std::runtime_error(problem);
  }
  _phaseList.clear();
  for (const Json::Value name : Json::Parser::Parse(file->Text()).Elements())
    _phaseList.push_back(name.Text());
  Resources::Unload(file);
}

void BaseApp::PushNextPhaseInList() {
  // The application itself pushes the first phase, so each entry's place in the list is also its depth.
  const std::string& name = _phaseList.at(_phaseStack.size());
  std::unique_ptr<Phase> phase = Json::Create<Phase>(name);
  if (!phase) throw std::runtime_error("There is no boot phase " + name);
  PushPhase(std::move(phase));
}

void BaseApp::PushPhase(std::unique_ptr<Phase> phase) {
  _phaseStack.push_back(std::move(phase));
  _phaseStack.back()->Setup(*this);
}

void BaseApp::PopPhase() {
  if (_phaseStack.empty()) return;
  std::unique_ptr<Phase> phase = std::move(_phaseStack.back());
  _phaseStack.pop_back();
  Phase& popped = *phase;
  Bin::Add(std::move(phase));  // the phase itself may have called this
  popped.Teardown(*this);
}

void BaseApp::PopAllPhases() {
  while (!_phaseStack.empty()) PopPhase();
}

Ref<Phase> BaseApp::GetActivePhase() const {
  return _phaseStack.empty() ? nullptr : _phaseStack.back().get();
}

bool BaseApp::IsInDeepestPhase() const {
  return _phaseStack.size() == _phaseList.size();
}

// --- timer tasks

void BaseApp::UpdateTimerTasks() {
  const int32_t dropped = _timerTasksDropped;
  size_t count = _timerTasks.size();  // tasks that are added now wait for the next frame
  for (size_t i = 0; i < count;) {
    TimerTask& timer = _timerTasks[i];
    timer.time -= Clock::FrameTime();
    if (timer.time > 0) {
      ++i;
      continue;
    }
    // Updated before the task runs: otherwise one that throws would cut short every frame from now on.
    if (timer.repeating) timer.time = static_cast<float>(timer.duration);
    const Action<> task = timer.repeating ? timer.task : std::exchange(timer.task, nullptr);
    task();
    if (dropped != _timerTasksDropped) return;
    if (_timerTasks[i].repeating) {
      ++i;
    } else {
      _timerTasks.erase(_timerTasks.begin() + static_cast<ptrdiff_t>(i));
      --count;
    }
  }
}

int32_t BaseApp::AddTask(TimerTask task) {
  task.id = _timerTaskId++;
  _timerTasks.push_back(std::move(task));
  return _timerTasks.back().id;
}

int32_t BaseApp::AddTask(Action<> task, int64_t duration, bool repeating) {
  return AddTask({.task = std::move(task),
                  .duration = duration,
                  .repeating = repeating,
                  .time = static_cast<float>(duration)});
}

int32_t BaseApp::AddTask(Action<> task, int64_t endTime) {
  const int64_t left = endTime - GetNetworkManager().CurrentServerTimeUtc();
  return AddTask({.task = std::move(task), .time = static_cast<float>(left)});
}

bool BaseApp::CancelFirstTask(const std::function<bool(const TimerTask&)>& isMeant) {
  const auto task = std::ranges::find_if(_timerTasks, isMeant);
  if (task == _timerTasks.end()) return false;
  // The next pass removes it from the list. That pass may be running right now.
  *task = {.id = std::numeric_limits<int32_t>::min(), .time = -1};
  return true;
}

bool BaseApp::CancelTask(int32_t id) {
  return CancelFirstTask([id](const TimerTask& task) { return task.id == id; });
}

bool BaseApp::CancelTask(const Action<>& action) {
  return CancelFirstTask([&action](const TimerTask& task) { return task.task == action; });
}

void BaseApp::CancelAllTasks() {
  _timerTasks.clear();
  ++_timerTasksDropped;
}

// --- versions

void BaseApp::LoadVersion(const std::string& versionName) {
  _cachedVersions[versionName] = Preferences::GetString(versionName);
}

void BaseApp::StoreVersion(const std::string& versionName) {
  Preferences::SetString(versionName, GetVersion(versionName).value_or(""));
}

void BaseApp::SetVersion(const std::string& versionName, const std::string& version) {
  _cachedVersions[versionName] = version;
}

std::optional<std::string> BaseApp::GetVersion(const std::string& versionName) const {
  const auto version = _cachedVersions.find(versionName);
  return version == _cachedVersions.end() ? std::nullopt : std::optional(version->second);
}

bool BaseApp::IsCurrentVersion(const std::string& versionName) const {
  return GetVersion(versionName) == Preferences::GetString(versionName);
}

// --- the device

void BaseApp::ApplyQualitySettingsToCurrentScene() {
  const Ref<IQualitySettings> settings(&GetQualitySettingsManager());
  for (Camera* camera : Camera::All()) camera->Owner().Send("OnQualitySettingsChanged", settings);
}

void BaseApp::SetDeviceCanSleep(bool state) {
  Device::SetCanSleep(state);
}
