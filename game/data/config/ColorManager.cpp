#include "game/data/config/ColorManager.h"

#include "game/app/LoggingManager.h"
#include "game/common/Files.h"
#include "game/data/config/ConfigFile.h"
#include "game/data/records/Fields.h"

void Json::FieldOf<IntRGBColor>::Read(IntRGBColor& color, const Value& value, Reading& reading) {
  if (!value.IsObject())
    return reading.Problem("a color such as {\"R\": 255, \"G\": 128, \"B\": 0} is expected");
  const std::pair<const char*, float&> channels[] = {
      {"R", color.r}, {"G", color.g}, {"B", color.b}, {"A", color.a}};
  for (const auto& [name, channel] : channels) {
    if (value[name].IsNull()) continue;
    int32_t byte = 0;
    FieldOf<int32_t>::Read(byte, value[name], reading);
    channel = static_cast<float>(byte) / 255;
  }
}

Json::Value Json::FieldOf<IntRGBColor>::Write(const IntRGBColor& color) {
  const auto byte = [](float channel) { return static_cast<int32_t>(std::lround(channel * 255)); };
  return Value::Object(
      {{"R", byte(color.r)}, {"G", byte(color.g)}, {"B", byte(color.b)}, {"A", byte(color.a)}});
}

void ColorConfig::Describe(Type<ColorConfig>& type) {
  JSON_FIELDS(ColorConfig, Name, Gradient, MainColor, SubColor);
}

void ColorManager::Setup(const DataLoader& load) {
  _colors.clear();
  load(Files::textColorConfig, {this, &ColorManager::OnFileLoaded});
}

void ColorManager::OnFileLoaded(const DataFile& file) {
  if (!file.asset) return;
  const Json::Value root = ReadDataFile(file, "Unable to load data from source file " + file.name + ": ");
  for (const Json::Value color : root.Elements()) {
    auto config = std::make_shared<const ColorConfig>(ReadData<ColorConfig>(color));
    _colors.emplace(LowerCase(config->Name), std::move(config));  // the first of a name counts
  }
}

std::shared_ptr<const ColorConfig> ColorManager::GetColorByName(const std::string& name) const {
  const auto color = _colors.find(LowerCase(name));
  if (color != _colors.end()) return color->second;
  LoggingManager::LogWarning("No color config found for name: " + name);
  return nullptr;
}
