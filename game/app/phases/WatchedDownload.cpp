#include "game/app/phases/WatchedDownload.h"

#include "engine/base/Clock.h"
#include "engine/base/Math.h"
#include "game/net/session/NetworkManager.h"

namespace {

constexpr double secondsWithoutProgress = 15;
constexpr int stallsAllowed = 5;

}  // namespace

WatchedDownload::WatchedDownload(const std::string& url, EventManager& events)
    : _request(url), _events(events) {
  _request.SetHeader("Cache-Control", "no-cache");
  _request.SetHeader("Pragma", "no-cache");
}

Routine WatchedDownload::Run() {
  _request.Send();
  double lastProgressAt = Clock::Time();
  float lastProgress = 0;
  int stalls = 0;
  while (!_request.Done()) {
    const float progress = _request.DownloadProgress();
    if (!Near(progress, lastProgress)) lastProgressAt = Clock::Time();
    lastProgress = progress;
    if (Clock::Time() - lastProgressAt > secondsWithoutProgress) {
      _events.TriggerEvent(NetworkManager::PoorNetworkConditionEventName);
      lastProgressAt = Clock::Time();
      if (++stalls == stallsAllowed) {
        _error = "Request timeout";
        _request.Abort();
        co_return;
      }
    }
    co_await NextFrame();
  }
  _error = _request.Error();
}
