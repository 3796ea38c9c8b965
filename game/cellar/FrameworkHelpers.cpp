#include "game/cellar/FrameworkHelpers.h"

#include <filesystem>

#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "game/cellar/Fields.h"
#include "game/cellar/FileUtils.h"

std::optional<std::string> FrameworkHelpers::GetNullableLowercasedString(
    const std::optional<std::string>& input) {
  return input ? std::optional(LowerCase(*input)) : std::nullopt;
}

void FrameworkHelpers::ClearChildrenUnderRootObject(Object& host,
                                                    const std::function<void(Object&)>& onPreDestroy) {
  // A child stays in the list until its destruction is complete.
  std::vector<Ref<Object>> children;
  for (const std::unique_ptr<Object>& child : host.Children()) children.emplace_back(child.get());
  for (const Ref<Object>& child : children) {
    if (child && onPreDestroy) onPreDestroy(*child);
    Object::Destroy(child);
  }
}

std::optional<std::string> FrameworkHelpers::CheckStreamingAssetsForBundle(std::string_view assetPath) {
  const std::string folder =
      FileUtils::MakeFilePath({Resources::Package(), "StreamingAssets", PredeliveredBundlesStr});
  if (!Folder(folder).Has(std::string(assetPath))) return std::nullopt;  // the name comes from the server
  return "file://" + FileUtils::UrlEscape(FileUtils::MakeFilePath({folder, assetPath}));
}

void FrameworkHelpers::SetHasRunAtLeastOnce(bool hasRun) {
  const std::filesystem::path flag =
      FileUtils::MakeFilePath({Resources::Package(), RUN_AT_LEAST_ONCE_FLAG_FILE});
  if (!hasRun) {
    std::filesystem::remove(flag);
    return;
  }
  WriteFile(flag, "true");
}

std::optional<std::string> FrameworkHelpers::FindFile(const std::string& startDir,
                                                      std::string_view filename) {
  std::error_code error;
  std::vector<std::string> folders;
  for (const auto& entry : std::filesystem::directory_iterator(startDir, error)) {
    if (entry.is_directory(error) && !entry.is_symlink(error))
      folders.push_back(entry.path());
    else if (entry.path().filename() == filename)
      return entry.path();
  }
  for (const std::string& folder : folders) {
    if (std::optional<std::string> found = FindFile(folder, filename)) return found;
  }
  return std::nullopt;
}
