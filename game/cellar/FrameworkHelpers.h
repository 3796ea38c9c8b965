#pragma once

#include "engine/objects/Object.h"

struct FrameworkHelpers {
  static constexpr const char* PredeliveredBundlesStr = "PredeliveredBundles";
  // Relative to the package.
  static constexpr const char* RUN_AT_LEAST_ONCE_FLAG_FILE = "../Library/RunAtLeastOnce.txt";

  static std::optional<std::string> GetNullableLowercasedString(const std::optional<std::string>& input);

  // Destroys all children, first to last. The callback gets each child before that happens.
  static void ClearChildrenUnderRootObject(Object& host,
                                           const std::function<void(Object&)>& onPreDestroy = {});

  // The address of this bundle, if it came with the package.
  static std::optional<std::string> CheckStreamingAssetsForBundle(std::string_view assetPath);

  // Always "", since files have no checksum of this kind.
  static std::string GetChecksum(const std::string& /*file*/) { return ""; }

  // For tools: a marker file beside the package. The game does not read it, because it is running anyway.
  static void SetHasRunAtLeastOnce(bool hasRun);  // throws if the mark cannot be changed
  static bool HasRunAtLeastOnce() { return true; }

  // The first file of exactly that name in the folder or below it.
  static std::optional<std::string> FindFile(const std::string& startDir, std::string_view filename);
};
