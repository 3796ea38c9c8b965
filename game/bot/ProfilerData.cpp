#include "game/bot/ProfilerData.h"

#include "game/devtools/measure/Profiling.h"

namespace {

void AddColumns(const Json::Value& value, std::string& line) {
  for (const Json::Value element : value.Elements()) AddColumns(element, line);
  if (!value.IsArray() && !value.IsNull()) line += "," + value.Text();
}

}  // namespace

std::string ProfilerData::ToCSV() const {
  std::string line;
  const Json::Value columns = ToJson();
  for (const auto& [name, value] : columns.Members()) AddColumns(value, line);
  return line.substr(1);
}

CharacterSmokeProfilerData CharacterSmokeProfilerData::From(const CharacterProfile& profile) {
  CharacterSmokeProfilerData data;
  data.name = profile.name;
  data.triangles = profile.TotalTriangleCount();
  data.vertices = profile.vertexCount;
  data.meshes = profile.meshCount;
  data.materials = static_cast<int32_t>(profile.materials.size());
  data.particleSystems = static_cast<int32_t>(profile.particleSystems.size());
  return data;
}

EnvironmentSmokeProfilerData EnvironmentSmokeProfilerData::From(const EnvironmentProfile& profile) {
  EnvironmentSmokeProfilerData data;
  data.name = profile.name;
  data.encounter = profile.encounter;
  data.triangles = profile.triangleCount;
  data.vertices = profile.vertexCount;
  data.meshes = static_cast<int32_t>(profile.meshes.size());
  data.warnings = profile.warnings;
  return data;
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
