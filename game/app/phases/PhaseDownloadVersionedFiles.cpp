#include <filesystem>

#include "engine/base/Random.h"
#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/objects/Component.h"
#include "game/app/LoggingManager.h"
#include "game/app/OstrelApp.h"
#include "game/app/phases/WatchedDownload.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/common/Files.h"
#include "game/data/config/GlobalConfigManager.h"
#include "json/Parser.h"

namespace {

// A file that is kept as new as the server's. A small second file says which version it is: [17]
struct VersionedFileTask {
  std::string taskName, versionFile, dataFile, compiledFile;
  bool complete = false;

  const std::string& Payload() const { return compiledFile.empty() ? dataFile : compiledFile; }
};

// Brings all files of "Data/VersionedFiles" up to date at once.
class PhaseDownloadVersionedFiles final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  void ReadVersionFileConfig();
  Routine EnsureLatestVersionedFile(size_t index);

  OstrelApp* _app = nullptr;
  std::vector<VersionedFileTask> _tasks;
  bool _readable = true;
  bool _started = false;
  bool _failed = false;
  int32_t _reported = -1;  // complete tasks that the player was told of
};
const Json::Registered<PhaseDownloadVersionedFiles> registered;

// What the phase above has brought is read by whoever needs it.
class PhaseReadVersionedFiles final : public Phase {
 public:
  void Setup(BaseApp&) override {}
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhaseReadVersionedFiles> registeredReading;

std::optional<int64_t> ReadVersion(const std::string& text, const std::string& where) {
  try {
    const Json::Value version = Json::Parser::Parse(text);
    if (version.Size() > 0) return version[0].AsLong();
  } catch (const Json::ParseException& exception) {
    LoggingManager::Log("Parse exception trying to read " + where + ": " + exception.what());
  }
  return std::nullopt;
}

// The data comes first: a device that holds a version also holds what belongs to it.
bool WriteVersionedFile(const VersionedFileTask& task, std::string_view bytes, int64_t version) {
  const std::string folder = Device::DataFolder() + "/";
  return WriteFile(folder + task.Payload(), bytes) &&
         WriteFile(folder + task.versionFile, "[" + std::to_string(static_cast<uint32_t>(version)) + "]");
}

void PhaseDownloadVersionedFiles::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  ReadVersionFileConfig();
  _app->GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, "Updating game configs...");
}

void PhaseDownloadVersionedFiles::ReadVersionFileConfig() {
  const Ref<TextAsset> file = Resources::Load<TextAsset>(Files::versionedFilesConfig);
  try {
    for (const Json::Value task : Json::Parser::Parse(file->Text()).Elements()) {
      _tasks.push_back({task["taskName"].Text(), task["versionFile"].Text(), task["dataFile"].Text(),
                        task["compiledFile"].Text()});
    }
  } catch (const Json::ParseException& exception) {
    _readable = false;
    _app->HandleLoadingError(exception.what());
  }
  Resources::Unload(file);
}

Phase::PhaseResponse PhaseDownloadVersionedFiles::Update(BaseApp&) {
  if (!_readable) return PhaseResponse::Normal;  // the pop-up is the way out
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
  VersionedFileTask& task = _tasks[index];
  co_await NextFrame();
  const std::string base =
      _app->GetGlobalConfig().GetAssetURL(_app->GetQualitySettingsManager().GetPlayerType()) + "/";
  const std::string versionURL = base + task.versionFile;
  const std::string dataURL = base + task.Payload();
  std::string fresh;  // keeps caches on the way from answering
  if (dataURL.starts_with("http")) {
    fresh = "?t=" + std::to_string(Random::Range(0, std::numeric_limits<int32_t>::max()));
  }
  LoggingManager::Log("PhaseDownloadVersionedFiles: Getting latest versioned file from server (" +
                      versionURL + " -> " + dataURL + ")");
  // later: TrackingManager::GlobalTrack "versionfile", at the start and end of both downloads

  WatchedDownload versionDownload(versionURL + fresh, _app->GetEventManager());
  co_await versionDownload.Run();
  if (!versionDownload.Error().empty()) {
    LoggingManager::Log("Failed: " + versionURL + "\n" + task.Payload() + " " + versionDownload.Error());
    _app->HandleLoadingError(versionDownload.Error());
    _failed = true;
    co_return;
  }
  const std::optional<int64_t> serverVersion = ReadVersion(versionDownload.TakeBytes(), versionURL);
  if (!serverVersion) {
    LoggingManager::LogWarning("Unable to read server versioned file: " + versionURL);
    _failed = true;
    co_return;
  }
  co_await NextFrame();

  const std::string folder = Device::DataFolder() + "/";
  const std::optional<std::string> localFile = ReadFile(folder + task.versionFile);
  const std::optional<int64_t> localVersion =
      localFile ? ReadVersion(*localFile, task.versionFile) : std::nullopt;
  if (localVersion == serverVersion && std::filesystem::exists(folder + task.Payload())) {
    task.complete = true;
    co_return;
  }
  WatchedDownload download(dataURL + fresh, _app->GetEventManager());
  co_await download.Run();
  if (!download.Error().empty()) {
    LoggingManager::LogWarning("WWW download had an error when fetching file: " + task.Payload() + " " +
                               download.Error());
    _failed = true;
    co_return;
  }
  LoggingManager::Log("PhaseDownloadVersionedFiles: Updating " + task.Payload() + " to version (" +
                      std::to_string(*serverVersion) + ")");
  task.complete = WriteVersionedFile(task, download.TakeBytes(), *serverVersion);
  _failed |= !task.complete;
}

}  // namespace
