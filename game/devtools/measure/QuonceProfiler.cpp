#include "game/devtools/measure/QuonceProfiler.h"

#include "engine/base/Clock.h"
#include "engine/device/Device.h"
#include "engine/web/WebRequest.h"
#include "game/cellar/FileUtils.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "json/Writer.h"

namespace {

constexpr size_t maxTaxonomyCount = 5;

}  // namespace

void QuonceProfiler::Setup(const std::string& host, const std::string& port, const std::string& basePath,
                           const std::string& appPath) {
  quoncesUrl = host.empty() ? "" : FileUtils::MakeFilePath({"http://", host + ":" + port, basePath, appPath});
}

void QuonceProfiler::StartProfileSession(const std::string& profileName) {
  if (sessionData.contains(profileName))
    LoggingManager::LogWarning("Profile [" + profileName + "] already started.");
  sessionData[profileName].clear();
  AddIfRunning(profileName, SessionLogType::Start);
}

void QuonceProfiler::PauseProfileSessionIfRunning(const std::string& profileName) {
  AddIfRunning(profileName, SessionLogType::Pause);
}

void QuonceProfiler::ResumeProfileSessionIfRunning(const std::string& profileName) {
  AddIfRunning(profileName, SessionLogType::Resume);
}

void QuonceProfiler::LogProfileSessionIfRunning(const std::string& profileName,
                                                std::vector<std::string> taxonomy) {
  AddIfRunning(profileName, SessionLogType::Log, std::move(taxonomy));
}

void QuonceProfiler::AddIfRunning(const std::string& profileName, SessionLogType type,
                                  std::vector<std::string> taxonomy) {
  const auto session = sessionData.find(profileName);
  if (session == sessionData.end()) return;
  if (taxonomy.size() > maxTaxonomyCount) taxonomy.resize(maxTaxonomyCount);
  session->second.push_back({type, std::move(taxonomy), static_cast<float>(Clock::SinceStart())});
}

// From here on, the name can be used again.
void QuonceProfiler::StopProfileSessionIfRunning(const std::string& profileName) {
  AddIfRunning(profileName, SessionLogType::Stop);
  const auto session = sessionData.extract(profileName);
  if (session.empty() || quoncesUrl.empty()) return;
  const std::string url = FileUtils::MakeFilePath({quoncesUrl, WebRequest::Escape(profileName), "/"});
  App().CoroutineRunner().Start(PostSessionToQUONCES(std::move(session.mapped()), url));
}

Routine QuonceProfiler::PostSessionToQUONCES(Session session, std::string url) {
  const float elapsed = session.back().Timestamp - session.front().Timestamp;
  const Json::Value data =
      Json::Value::Object({{"time_elapsed", elapsed}, {"platform_type", Device::Platform()}});
  const Json::Value logs = Json::Value::Array();
  for (const SessionEntry& entry : session) {
    const Json::Value taxonomy = Json::Value::Array();
    for (const std::string& word : entry.Taxonomy) taxonomy.Append(word);
    logs.Append(Json::Value::Object({{"log_time", entry.Timestamp},
                                     {"log_type", static_cast<int32_t>(entry.Type)},
                                     {"taxonomy", taxonomy}}));
  }
  WebRequest request(url);
  request.SetForm({{"session_data", Json::Writer::Write(data, false)},
                   {"session_logs", Json::Writer::Write(logs, false)}});
  request.Send();
  while (!request.Done()) co_await NextFrame();
  if (!request.Error().empty()) {
    LoggingManager::LogWarning("QuonceProfiler encountered an error when contacting server: " +
                               request.Error());
  }
}
