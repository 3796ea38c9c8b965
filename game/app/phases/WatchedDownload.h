#pragma once

#include "engine/objects/Routine.h"
#include "engine/web/WebRequest.h"
#include "game/cellar/EventManager.h"

// One file that the boot waits for. When nothing comes for a while, the poor connection is reported; the
// fifth time the download is given up.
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
