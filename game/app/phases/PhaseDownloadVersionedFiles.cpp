#include "engine/base/Random.h"
#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/objects/Component.h"
#include "game/analytics/TrackingManager.h"
#include "game/app/phases/WatchedDownload.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "json/Compiler.h"
#include "json/Parser.h"
#include "json/VersionedFiles.h"

namespace {

// Updates all files of "Data/VersionedFiles" at the same time.
class PhaseDownloadVersionedFiles final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  void ReadVersionFileConfig();
  Routine EnsureLatestVersionedFile(size_t index);
  Routine Fetch(size_t index);  // marks the task complete if all goes well

  OstrelApp* _app = nullptr;
  std::vector<VersionedFileTask> _tasks;
  bool _readable = true;
  bool _started = false;
  bool _failed = false;
  int32_t _reported = -1;  // the number of complete tasks that the player was last told
};
const Json::Registered<PhaseDownloadVersionedFiles> registered;

// Does nothing: the code that needs the files of the phase above reads them itself.
class PhaseReadVersionedFiles final : public Phase {
 public:
  void Setup(BaseApp&) override {}
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhaseReadVersionedFiles> registeredReading;

constexpr int64_t noVersion = -1;

int64_t ReadVersion(const std::string& text, const std::string& where) {
  try {
    const Json::Value version = Json::Parser::Parse(text);
    if (version.Size() > 0) return version[0].AsLong();
  } catch (const Json::ParseException& exception) {
    LoggingManager::Log("Parse exception trying to read " + where + ": " + exception.what());
  }
  return noVersion;
}

// Makes the address unique, so that no cache on the way answers the request.
std::string CacheBuster(const std::string& url) {
  if (!url.starts_with("http")) return "";
  return "?t=" + std::to_string(Random::Range(0, std::numeric_limits<int32_t>::max()));
}

bool Opens(const VersionedFileTask& task) {
  try {
    std::string bytes = ReadFile(Device::DataFolder() + "/" + task.PayloadName()).value_or("");
    const bool isText = task.compiledFile.empty();
    return !(isText ? Json::Parser::Parse(bytes) : Json::Compiler::Parse(std::move(bytes))).IsNull();
  } catch (const std::exception& exception) {
    LoggingManager::Log("PhaseDownloadVersionedFiles: " + std::string(exception.what()));
    return false;
  }
}

bool IsOnDevice(const VersionedFileTask& task, int64_t serverVersion) {
  const std::string folder = Device::DataFolder() + "/";
  const std::optional<std::string> file = ReadFile(folder + task.versionFile);
  const int64_t version = file ? ReadVersion(*file, folder + task.versionFile) : noVersion;
  LoggingManager::Log("PhaseDownloadVersionedFiles: " + task.PayloadName() + " Local version (" +
                      std::to_string(version) + ") Server version (" + std::to_string(serverVersion) + ")");
  return version == serverVersion && Opens(task);
}

bool Save(const VersionedFileTask& task, std::string_view bytes, int64_t version) {
  LoggingManager::Log("PhaseDownloadVersionedFiles: Updating " + task.PayloadName() + " to version (" +
                      std::to_string(version) + ")");
  try {
    VersionedFiles::WriteVersionedFile(Device::DataFolder(), task.versionFile, task.PayloadName(), bytes,
                                       static_cast<uint32_t>(version));
    return true;
  } catch (const std::exception& exception) {
    LoggingManager::LogWarning("Failed to save " + task.PayloadName() + ": " + exception.what());
    return false;
  }
}

void PhaseDownloadVersionedFiles::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  ReadVersionFileConfig();
  _app->GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, "Updating game configs...");
}

void PhaseDownloadVersionedFiles::ReadVersionFileConfig() {
  const Ref<TextAsset> file = Resources::Load<TextAsset>(Files::versionedFilesConfig);
  try {
    _tasks = VersionedFiles::ReadVersionFileConfig(Json::Parser::Parse(file->Text()));
  } catch (const Json::ParseException& exception) {
    _readable = false;
    _app->HandleLoadingError(exception.what());
  }
  Resources::Unload(file);
}

Phase::PhaseResponse PhaseDownloadVersionedFiles::Update(BaseApp&) {
  if (!_readable) return PhaseResponse::Normal;  // the pop-up offers a way out
  if (!std::exchange(_started, true)) {
    for (size_t i = 0; i < _tasks.size(); ++i)
      _app->CoroutineRunner().Start(EnsureLatestVersionedFile(i), this);
  }
  const auto complete = static_cast<int32_t>(std::ranges::count(_tasks, true, &VersionedFileTask::complete));
  const auto all = static_cast<int32_t>(_tasks.size());
  if (complete != _reported) {
    _reported = complete;
    const int32_t percent = all == 0 ? 100 : complete * 100 / all;
    _app->GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName,
                                       "Updating game configs... " + std::to_string(percent) + "%");
  }
  if (_failed) return PhaseResponse::Abort;
  return complete == all ? PhaseResponse::Finished : PhaseResponse::Normal;
}

Routine PhaseDownloadVersionedFiles::EnsureLatestVersionedFile(size_t index) {
  co_await NextFrame();
  co_await Fetch(index);
  if (!_tasks[index].complete) _failed = true;
}

void TrackDownload(const VersionedFileTask& task, const char* moment, size_t value) {
  TrackingManager::Current().GlobalTrack("versionfile", static_cast<int32_t>(value), moment, task.taskName);
}

Routine PhaseDownloadVersionedFiles::Fetch(size_t index) {
  VersionedFileTask& task = _tasks[index];
  const std::string base =
      _app->GetGlobalConfig().GetAssetURL(_app->GetQualitySettingsManager().GetPlayerType()) + "/";
  const std::string versionURL = base + task.versionFile, dataURL = base + task.PayloadName();
  const std::string fresh = CacheBuster(dataURL);
  LoggingManager::Log("PhaseDownloadVersionedFiles: Getting latest versioned file from server (" +
                      versionURL + " -> " + dataURL + ")");

  TrackDownload(task, "start", 1);
  WatchedDownload versionFile(versionURL + fresh, _app->GetEventManager());
  co_await versionFile.Run();
  if (!versionFile.Error().empty()) {
    LoggingManager::Log("Failed: " + versionURL + fresh + "\n" + task.PayloadName() + " " +
                        versionFile.Error());
    _app->HandleLoadingError(versionFile.Error());
    co_return;
  }
  const std::string versionText = versionFile.TakeBytes();
  const int64_t version = ReadVersion(versionText, versionURL);
  if (version == noVersion) {
    LoggingManager::LogWarning("Unable to read server versioned file: " + versionURL);
    co_return;
  }
  TrackDownload(task, "end", versionText.size());
  co_await NextFrame();
  task.complete = IsOnDevice(task, version);
  if (task.complete) co_return;

  TrackDownload(task, "start", 1);
  WatchedDownload payload(dataURL + fresh, _app->GetEventManager());
  co_await payload.Run();
  if (payload.Error().empty()) {
    const std::string bytes = payload.TakeBytes();
    task.complete = Save(task, bytes, version);
    if (task.complete) TrackDownload(task, "end", bytes.size());
  } else {
    LoggingManager::LogWarning("WWW download had an error when fetching file: " + task.PayloadName() + " " +
                               payload.Error());
  }
}

}  // namespace
