#include "game/data/config/ColorManager.h"

#include "game/cellar/Fields.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/data/config/ConfigFile.h"

void ColorManager::Setup(const DataLoader& load) {
  _colors.clear();
  load(Files::textColorConfig, {this, &ColorManager::OnFileLoaded});
}

void ColorManager::OnFileLoaded(const DataFile& file) {
  if (!file.asset) return;
  const Json::Value root = ReadDataFile(file, "Unable to load data from source file " + file.name + ": ");
  for (const Json::Value color : root.Elements()) {
    auto config = std::make_shared<const ColorConfig>(ReadData<ColorConfig>(color));
    _colors.emplace(LowerCase(config->Name), std::move(config));  // the first color of a name counts
  }
}

std::shared_ptr<const ColorConfig> ColorManager::GetColorByName(const std::string& name) const {
  const auto color = _colors.find(LowerCase(name));
  if (color != _colors.end()) return color->second;
  LoggingManager::LogWarning("No color config found for name: " + name);
  return nullptr;
}
