#include "game/devtools/measure/ProfilerDataExporter.h"

#include "engine/content/FileSet.h"
#include "engine/web/WebRequest.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"

std::vector<std::string> IProfilerDataExporter::Texts() const {
  std::vector<std::string> texts;
  for (const IProfilerDataConverter* data : _data) texts.push_back(data->Convert());
  return texts;
}

void PlainTextProfilerDataExporter::Export() {
  std::string all;
  for (const std::string& text : Texts()) all += text + "\n";
  WriteFile(_filePath, all);
}

void NetEndpointProfilerDataExporter::Export() {
  App().CoroutineRunner().Start(Send(_remoteServer, Texts()));
}

Routine NetEndpointProfilerDataExporter::Send(std::string remoteServer, std::vector<std::string> texts) {
  for (const std::string& text : texts) {
    WebRequest request(remoteServer);
    request.SetForm({{"profiler_data_json", text}});
    request.Send();
    while (!request.Done()) co_await NextFrame();
    if (!request.Error().empty())
      LoggingManager::LogWarning("SmokeTool: Error sending profiler data: " + request.Error());
  }
}
