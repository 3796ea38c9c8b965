#pragma once

#include "json/Value.h"

struct CharacterProfile;
struct EnvironmentProfile;

// One measurement of the test bot. In the bot's report, it becomes a line with a column for each of its
// members, in the same order.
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
  std::vector<std::string> warnings;  // one column each
  static EnvironmentSmokeProfilerData From(const EnvironmentProfile& profile);
  Json::Value ToJson() const override;
};

struct ChoreographySmokeProfilerData final : ProfilerData {
  std::string name;
  float overdraw = 0;  // the highest value
  int32_t peakParticleSystems = 0;
  Json::Value ToJson() const override;
};
