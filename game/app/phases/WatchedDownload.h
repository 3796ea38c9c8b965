#pragma once

#include "engine/objects/Routine.h"
#include "engine/web/WebRequest.h"
#include "game/cellar/EventManager.h"

// Downloads a file that the boot waits for. If no data arrives for a while, this reports a poor connection.
// The fifth time, it gives up.
//
//   WatchedDownload download(url, events);
//   co_await download.Run();
//   if (download.Error().empty()) Use(download.TakeBytes());
class WatchedDownload {
 public:
  WatchedDownload(const std::string& url, EventManager& events);

  Routine Run();
  const std::string& Error() const { return _error; }  // "" when all is well
  std::string TakeBytes() { return _request.TakeBody(); }

 private:
  WebRequest _request;
  EventManager& _events;
  std::string _error;
};
