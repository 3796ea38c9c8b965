#pragma once

#include "json/Value.h"

struct CharacterProfile;
struct EnvironmentProfile;

// One thing that the test bot has measured. Its members, in their order, are the columns of a line in the
// bot's report.
struct ProfilerData {
  virtual ~ProfilerData() = default;
  virtual Json::Value ToJson() const = 0;
  std::string ToCSV() const;
};

struct CharacterSmokeProfilerData final : ProfilerData {
  std::string name;
  int32_t triangles = 0, vertices = 0, meshes = 0, materials = 0, particleSystems = 0;
  static CharacterSmokeProfilerData From(const CharacterProfile& profile);
  Json::Value ToJson() const override;
};

struct EnvironmentSmokeProfilerData final : ProfilerData {
  std::string name, encounter;
  int32_t triangles = 0, vertices = 0, meshes = 0;
  std::vector<std::string> warnings;  // a column each
  static EnvironmentSmokeProfilerData From(const EnvironmentProfile& profile);
  Json::Value ToJson() const override;
};

struct ChoreographySmokeProfilerData final : ProfilerData {
  std::string name;
  float overdraw = 0;  // at its worst
  int32_t peakParticleSystems = 0;
  Json::Value ToJson() const override;
};
