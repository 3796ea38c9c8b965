#include "game/bot/ProfilerData.h"

#include <sstream>

namespace {

void AddColumns(const Json::Value& value, std::string& line) {
  for (const Json::Value element : value.Elements()) AddColumns(element, line);
  if (value.IsArray() || value.IsNull()) return;
  std::ostringstream column;
  column.precision(7);
  value.IsString() ? column << value.Text() : column << value.AsFloat();
  if (!line.empty()) line += ',';
  line += column.str();
}

}  // namespace

std::string ProfilerData::ToCSV() const {
  std::string line;
  const Json::Value columns = ToJson();
  for (const auto& [name, value] : columns.Members()) AddColumns(value, line);
  return line;
}

Json::Value CharacterSmokeProfilerData::ToJson() const {
  return Json::Value::Object({{"name", name},
                              {"triangles", triangles},
                              {"vertices", vertices},
                              {"meshes", meshes},
                              {"materials", materials},
                              {"particleSystems", particleSystems}});
}

Json::Value EnvironmentSmokeProfilerData::ToJson() const {
  const Json::Value texts = warnings.empty() ? Json::Value() : Json::Value::Array();
  for (const std::string& warning : warnings) texts.Append(warning);
  return Json::Value::Object({{"name", name},
                              {"encounter", encounter},
                              {"triangles", triangles},
                              {"vertices", vertices},
                              {"meshes", meshes},
                              {"warnings", texts}});
}

Json::Value ChoreographySmokeProfilerData::ToJson() const {
  return Json::Value::Object(
      {{"name", name}, {"overdraw", overdraw}, {"peakParticleSystems", peakParticleSystems}});
}
