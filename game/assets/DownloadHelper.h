#pragma once

#include "engine/objects/Component.h"

// Reads one text file, passes it to the callback, and then destroys its own object.
class DownloadHelper final : public Component {
 public:
  static void Describe(Type<DownloadHelper>& type) { type.Base<Component>(); }

  // If `filePath` is a web address, it is downloaded; the callback gets "" if that fails. A local file is
  // read before the call returns. If it is missing, this logs an error and does not call back.
  void DownloadFile(const std::string& filePath, Action<const std::string&> callback);

 private:
  Routine DownloadFileCoroutine(std::string filePath, Action<const std::string&> callback);
};
