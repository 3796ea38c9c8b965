#include "game/bot/SmokeTool.h"

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/content/FileSet.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/objects/Routine.h"
#include "game/assets/AssetManager.h"
#include "game/bot/BattleSmokeStates.h"
#include "game/bot/ChoreographyToolSmokeState.h"
#include "game/bot/ISmokeStrategy.h"
#include "game/bot/OtherSmokeStates.h"
#include "game/bot/ProfilerData.h"
#include "game/bot/SkyholmSmokeState.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/measure/ProfilerDataConverter.h"
#include "game/devtools/measure/ProfilerDataExporter.h"

namespace {

const Json::Registered<SmokeTool> registered;

constexpr float rest = 4;  // seconds, after each attempt of a command

bool IsDownloading() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  return app && app->GetAssetManager().IsSetup() && app->GetAssetManager().Downloading();
}

}  // namespace

std::string SmokeTool::_profilerDataDir;

void SmokeTool::OnCreated() {
  SetDataOutputDirectory(Device::DataFolder());
  CreateStates();
}

template <class... States>
void SmokeTool::CreateStates() {
  (_states.push_back(std::make_unique<States>(*this)), ...);
}

void SmokeTool::CreateStates() {
  CreateStates<SkyholmSmokeState, CampaignMapSmokeState, SuperTeamSmokeState, WaitForBattleStartSmokeState,
               BattleSmokeState, WaitForBattleEndSmokeState, BattleRewardsSmokeState, YearbookSmokeState,
               HeroProfileSmokeState, StoreSmokeState, MissionsSmokeState, WaitForSkyholmLoadSmokeState,
               ChoreographyToolSmokeState, UnknownSmokeState, HeroChallengeSmokeState, PvPSmokeState,
               ChatSmokeState>();
}

Ref<ISmokeToolState> SmokeTool::State(std::string_view typeName) const {
  const auto found = std::ranges::find(_states, typeName, [](const auto& state) { return state->Name(); });
  return found == _states.end() ? nullptr : found->get();
}

// --- a run

SmokeTool& SmokeTool::AddSmokeToolToObjectUsingStrategy(Object& host, ISmokeStrategy& strategy) {
  Object::Destroy(host.Get<SmokeTool>());
  SmokeTool& bot = host.Add<SmokeTool>();
  strategy.ProgramTool(bot);
  return bot;
}

void SmokeTool::BeginCommanding(ExecutionType execType, ErrorHandlingMode errorMode) {
  _looping = execType == ExecutionType::Continuous;
  _errorMode = AlwaysHalts ? ErrorHandlingMode::Halt : errorMode;
  _commandsToPerform.clear();
}

// Deletes the old result, so that a script that waits for the new one does not read it.
void SmokeTool::EndAndExecute() {
  std::error_code absent;
  std::filesystem::remove(ResultsFilePath(), absent);
  _readyToRun = true;
}

void SmokeTool::OnFrame() {
  if (std::exchange(_readyToRun, false)) Start(RunInstructions());
}

Routine SmokeTool::RunInstructions() {
  _succeeds = true;
  do {
    LoggingManager::Log("SmokeTool starting run: " + std::to_string(++_runCount));
    _state = State<WaitForSkyholmLoadSmokeState>();
    co_await RunCommands();
    co_await Seconds(rest);
  } while (_looping);
  End();
}

void SmokeTool::Stop() {
  StopAllRoutines();
  End();
}

void SmokeTool::End() {
  PersistProfilerData();
  Preferences::SetInt("ChoreographyEditorEnabled", 0);
  SignalSmokeEnd(_succeeds ? SmokeResult::Success : SmokeResult::Failure);
}

Routine SmokeTool::RunCommands() {
  for (_currentCmdIndx = 0; _currentCmdIndx < _commandsToPerform.size(); ++_currentCmdIndx) {
    while (IsDownloading()) co_await Seconds(rest);
    Status status = RunCommand();
    while (status == Status::InProgress) {
      co_await Seconds(rest);
      status = RunCommand();
    }
    if (status == Status::Failed && _errorMode == ErrorHandlingMode::Halt) {
      LoggingManager::LogError(Complaint());
      _succeeds = _looping = false;
      co_return;
    }
    if (status == Status::Failed) {
      LoggingManager::Log(Complaint());
      if (_failures++ == 0) _firstFailure = Standing();
    }
    ++_stepsDone;
    co_await Seconds(rest);
  }
}

// If a screen throws an exception, the command has failed.
SmokeTool::Status SmokeTool::RunCommand() {
  Status status = Status::Failed;
  Guarded([&] { status = _commandsToPerform.at(_currentCmdIndx).run(*_state); },
          [&] { return "the test bot's command " + Standing(); });
  return status;
}

std::string SmokeTool::Standing() const {
  if (_currentCmdIndx >= _commandsToPerform.size()) return "the end";
  return "\"" + _commandsToPerform[_currentCmdIndx].description +
         " \" from state: " + (_state ? _state->Name() : "none");
}

std::string SmokeTool::Failures() const {
  if (_failures == 0) return "";
  return "commands of the bot that failed: " + std::to_string(_failures) + ", the first " + _firstFailure;
}

std::string SmokeTool::Complaint() const {
  return "SmokeTool: Transition failed: cannot " + Standing();
}

// --- the bot's files

void SmokeTool::SetDataOutputDirectory(std::string path) {
  if (!path.empty()) _profilerDataDir = std::move(path);
}

void SmokeTool::AddProfilerData(std::shared_ptr<ProfilerData> profilerData) {
  _profilerData.push_back(std::move(profilerData));
}

void SmokeTool::AddProfilingInstrument(std::unique_ptr<HardwareStatsTool::Instrument> instrument) {
  _hwstats.AddInstrument(std::move(instrument));
}

void SmokeTool::CaptureHardwareStats() {
  if (_hwstats.Instruments().empty()) return;
  const size_t command = std::min(_currentCmdIndx, _commandsToPerform.size() - 1);
  _hwstats.RecordAppEvent(_commandsToPerform.at(command).description);
  _hwstats.RunInstrumentsOnce();
}

// The result is written last, so that the rest is complete when a script finds it. It is written even if the
// report fails.
void SmokeTool::PersistProfilerData() const {
  CSVProfilerDataConverter report;
  report.AddData("Content", _profilerData);
  if (!_hwstats.Instruments().empty()) report.AddData(_hwstats);
  PlainTextProfilerDataExporter exporter(ProfilerDataFilePath());
  exporter.AddData(report);
  Guarded([&] { exporter.Export(); }, [] { return "the test bot's report"; });
  LoggingManager::Log("Wrote Smoke Test profiler data to: " + ProfilerDataFilePath());
}

void SmokeTool::SignalSmokeEnd(SmokeResult result) {
  WriteFile(ResultsFilePath(), result == SmokeResult::Success ? "1" : "0");
  _result = result;
}
