#include "game/data/config/ExperimentManager.h"

#include "engine/device/Preferences.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

// The game can do without the stored text. If it is unreadable, every experiment starts with its default.
Json::Value StoredAssignments() {
  try {
    return Json::Parser::Parse(Preferences::GetString(Files::experimentVariantDataSaveFile));
  } catch (const Json::ParseException& exception) {
    LoggingManager::LogWarning(std::string("ExperimentManager: the stored variants do not read: ") +
                               exception.what());
    return {};
  }
}

}  // namespace

void ExperimentManager::Setup(const Json::Value& configuration) {
  Load(configuration, StoredAssignments());
}

void ExperimentManager::Load(const Json::Value& configuration, const Json::Value& assignments) {
  _experiments.clear();
  for (const Json::Value entry : configuration.Elements()) {
    const int32_t variant = entry["DefaultVariant"].AsInt();
    _experiments.push_back({.Name = entry["ExperimentName"].Text(),
                            .Variants = entry["Variants"].AsInt(),
                            .DefaultVariant = variant,
                            .CurrentVariant = variant,
                            .Dynamic = false,
                            .Active = entry["Active"].AsBoolean()});
  }
  for (const auto& [name, variant] : assignments.Members()) {
    auto experiment = std::ranges::find(_experiments, name, &Experiment::Name);
    if (experiment == _experiments.end()) {
      experiment = _experiments.insert(experiment, {.Name = std::string(name)});
    }
    experiment->CurrentVariant = variant.AsInt();
  }
  Preferences::SetString(Files::experimentVariantDataSaveFile, Json::Writer::Write(assignments));
}

const ExperimentManager::Experiment* ExperimentManager::Find(std::string_view name) const {
  const auto isMeant = [&](const Experiment& experiment) {
    return experiment.Active && experiment.Name == name;
  };
  const auto experiment = std::ranges::find_if(_experiments, isMeant);
  return experiment == _experiments.end() ? nullptr : &*experiment;
}

int32_t ExperimentManager::GetCurrentVariantForExperiment(std::string_view name) const {
  const Experiment* experiment = Find(name);
  return experiment ? experiment->CurrentVariant : NO_EXPERIMENT_EXISTS;
}

int32_t ExperimentManager::GetNumVariantsForExperiment(std::string_view name) const {
  const Experiment* experiment = Find(name);
  return experiment ? experiment->Variants : NO_EXPERIMENT_EXISTS;
}

void ExperimentManager::WriteExperimentDataToJson(const Json::Value& object) const {
  for (const Experiment& experiment : _experiments) {
    object.SetItem("EV-" + experiment.Name, experiment.CurrentVariant);
  }
}
