#pragma once

#include "engine/objects/Object.h"

struct FrameworkHelpers {
  static constexpr const char* PredeliveredBundlesStr = "PredeliveredBundles";
  static constexpr const char* RUN_AT_LEAST_ONCE_FLAG_FILE =
      "../Library/RunAtLeastOnce.txt";  // from the package

  static std::optional<std::string> GetNullableLowercasedString(const std::optional<std::string>& input);

  // Destroys every child, first to last; each is handed to the callback before.
  static void ClearChildrenUnderRootObject(Object& host,
                                           const std::function<void(Object&)>& onPreDestroy = {});

  // The address of a bundle that came with the package, if it did.
  static std::optional<std::string> CheckStreamingAssetsForBundle(std::string_view assetPath);

  // Files have no checksum of this kind: "" for each.
  static std::string GetChecksum(const std::string& /*file*/) { return ""; }

  // A mark for tools, which they find beside the package. The game does not look at it: whoever asks is
  // running.
  static void SetHasRunAtLeastOnce(bool hasRun);  // throws if the mark cannot be changed
  static bool HasRunAtLeastOnce() { return true; }

  // The first file of exactly that name in the folder or below it.
  static std::optional<std::string> FindFile(const std::string& startDir, std::string_view filename);
};
