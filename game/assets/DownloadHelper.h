#pragma once

#include "engine/objects/Component.h"

// Reads one text, hands it on, and destroys its object.
class DownloadHelper final : public Component {
 public:
  static void Describe(Type<DownloadHelper>& type) { type.Base<Component>(); }

  // An address is fetched, and gives "" when that fails. A path is read inside the call; a missing file is an
  // error in the log, and nobody is called.
  void DownloadFile(const std::string& filePath, Action<const std::string&> callback);

 private:
  Routine DownloadFileCoroutine(std::string filePath, Action<const std::string&> callback);
};
