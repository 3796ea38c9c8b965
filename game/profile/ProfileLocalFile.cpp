// Keeps a player in a file on the device.
#include <filesystem>

#include "engine/content/Asset.h"
#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "game/cellar/LoggingManager.h"
#include "game/profile/Profile.h"
#include "json/Parser.h"
#include "json/Writer.h"

bool Profile::WriteLocalProfileToDisk(const Json::Value& user) const {
  const bool written = WriteFile(LocalProfileFile, Json::Writer::Write(user, false), 0600);
  if (!written) LoggingManager::Log("Failed to write local profile! " + LocalProfileFile);
  return written;
}

std::optional<std::string> Profile::ReadLocalProfileFromDisk() const {
  std::error_code error;
  if (!std::filesystem::exists(LocalProfileFile, error)) {
    const Ref<TextAsset> packaged = Resources::Load<TextAsset>(DefaultProfileFile);
    return packaged ? std::optional<std::string>(packaged->Text()) : std::nullopt;
  }
  std::optional<std::string> text = ReadFile(LocalProfileFile);
  if (!text) LoggingManager::Log("Failed to read local profile! " + LocalProfileFile);
  return text;
}

bool Profile::LoadLocalProfileFromDisk() {
  const std::string text = ReadLocalProfileFromDisk().value_or("");
  if (text.empty()) return false;
  try {
    Load(Json::Parser::Parse(text));
    return true;
  } catch (const std::exception& exception) {
    LoggingManager::Log(std::string("Failed to parse local profile! ") + exception.what());
    return false;
  }
}

void Profile::DeleteLocalProfile() const {
  std::error_code error;
  std::filesystem::remove(LocalProfileFile, error);
}
