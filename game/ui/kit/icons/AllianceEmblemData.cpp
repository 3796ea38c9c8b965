#include "game/ui/kit/icons/AllianceEmblemData.h"

#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/AllianceConfigManager.h"

AllianceEmblemData::AllianceSingleEmblemData::AllianceSingleEmblemData() {
  const AllianceConfigManager& config = App().GetAllianceConfigManager();
  emblemImage = config.defaultEmblemImage;
  emblemColor = config.defaultEmblemColor;
}

AllianceEmblemData::AllianceEmblemData(const Json::Value& emblem)
    : isPredefined(emblem["isPredefined"].AsBoolean()) {
  const Json::Value icons = emblem["icons"], colors = emblem["colors"];
  for (int32_t i = 0; i <= static_cast<int32_t>(AllianceEmblemIconType::Mantle); ++i) {
    const auto type = static_cast<AllianceEmblemIconType>(i);
    if (i < icons.Size()) SetEmblemImage(type, icons[i].Text());
    if (i >= colors.Size()) continue;
    SetEmblemColor(type, {colors[i]["R"].AsFloat(), colors[i]["G"].AsFloat(), colors[i]["B"].AsFloat(), 1});
  }
}

Json::Value AllianceEmblemData::ConvertToJson() const {
  const Json::Value icons = Json::Value::Array(), colors = Json::Value::Array();
  for (const auto& [type, part] : _data) {
    icons.Append(part.emblemImage);
    colors.Append(Json::Value::Object(
        {{"R", part.emblemColor.r}, {"G", part.emblemColor.g}, {"B", part.emblemColor.b}}));
  }
  return Json::Value::Object({{"isPredefined", isPredefined}, {"icons", icons}, {"colors", colors}});
}

AllianceEmblemData::AllianceSingleEmblemData AllianceEmblemData::Part(AllianceEmblemIconType type,
                                                                      const std::string& what) const {
  if (const auto part = _data.find(type); part != _data.end()) return part->second;
  LoggingManager::LogWarning("Alliance Emblem " + what + " undefined for the type " +
                             std::string(Json::NameOf(type)));
  return {};
}
