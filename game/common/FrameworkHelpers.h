#pragma once

#include "engine/objects/Object.h"

struct FrameworkHelpers {
  static constexpr const char* PredeliveredBundlesStr = "PredeliveredBundles";

  static std::optional<std::string> GetNullableLowercasedString(const std::optional<std::string>& input);

  // Destroys every child, first to last; each is handed to the callback before.
  static void ClearChildrenUnderRootObject(Object& host,
                                           const std::function<void(Object&)>& onPreDestroy = {});

  // The address of a bundle that came with the package, if it did.
  static std::optional<std::string> CheckStreamingAssetsForBundle(std::string_view assetPath);

  // The first file of exactly that name in the folder or below it.
  static std::optional<std::string> FindFile(const std::string& startDir, std::string_view filename);
};
