#include "game/assets/DownloadHelper.h"

#include "engine/content/FileSet.h"
#include "engine/objects/Object.h"
#include "engine/web/WebRequest.h"
#include "game/cellar/LoggingManager.h"
#include "json/Text.h"

void DownloadHelper::DownloadFile(const std::string& filePath, Action<const std::string&> callback) {
  Start(DownloadFileCoroutine(filePath, std::move(callback)));
}

Routine DownloadHelper::DownloadFileCoroutine(std::string filePath, Action<const std::string&> callback) {
  std::optional<std::string> bytes;
  if (filePath.find("://") == filePath.npos) {
    bytes = ReadFile(filePath);
  } else {
    WebRequest request(filePath);
    request.Send();
    while (!request.Done()) co_await NextFrame();
    bytes = request.Error().empty() ? request.TakeBody() : "";
  }
  if (bytes)
    Guarded([&] { callback(Json::DecodeFile(std::move(*bytes))); },
            [&] { return "the text of " + filePath; });
  else
    LoggingManager::LogError("Could not find file: " + filePath);
  Object::Destroy(&Owner());
}
