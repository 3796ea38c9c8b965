#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

class Profile;

// The game's experiments, and the variant that this player gets in each. The global configuration lists them;
// the server assigns the variants, which are stored for the first frames of the next run.
class ExperimentManager : public Tracked {
 public:
  static constexpr int32_t NO_EXPERIMENT_EXISTS = -1;

  void Setup(const Json::Value& configuration);
  void Load(const Json::Value& configuration, const Json::Value& assignments);
  void Teardown() { _experiments.clear(); }

  // NO_EXPERIMENT_EXISTS if there is no such experiment, or if it is not active.
  int32_t GetCurrentVariantForExperiment(std::string_view name) const;

  // Has the server assign a variant of an experiment that is not in the configuration. After a failure, the
  // callback does not run (profile/ProfileFeatures.cpp).
  void RequestCurrentVariantForExperimentDynamic(Profile& profile, const std::string& name,
                                                 int32_t variantCount, Action<int32_t> callback);

  // --- used only by tests so far
  int32_t GetNumVariantsForExperiment(std::string_view name) const;
  int32_t GetNumExperiments() const { return static_cast<int32_t>(_experiments.size()); }
  // Adds a member "EV-name" for each experiment.
  void WriteExperimentDataToJson(const Json::Value& object) const;

 private:
  struct Experiment {
    std::string Name;
    int32_t Variants = -1;
    int32_t DefaultVariant = 0;
    int32_t CurrentVariant = 0;
    bool Dynamic = true;  // not in the configuration, only assigned by the server
    bool Active = true;
  };

  const Experiment* Find(std::string_view name) const;

  std::vector<Experiment> _experiments;
};
