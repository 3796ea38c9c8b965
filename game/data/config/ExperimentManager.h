#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

class Profile;

// The experiments that the game branches on, and the variant that this player is in. The global configuration
// names them; the server assigns the variants, which are remembered for the first frames of the next run.
class ExperimentManager : public Tracked {
 public:
  static constexpr int32_t NO_EXPERIMENT_EXISTS = -1;

  void Setup(const Json::Value& configuration);
  void Load(const Json::Value& configuration, const Json::Value& assignments);
  void Teardown() { _experiments.clear(); }

  // NO_EXPERIMENT_EXISTS for one that is absent or not active.
  int32_t GetCurrentVariantForExperiment(std::string_view name) const;

  // Has the server assign a variant of an experiment that nobody has planned. A failure answers nothing
  // (profile/ProfileFeatures.cpp).
  void RequestCurrentVariantForExperimentDynamic(Profile& profile, const std::string& name,
                                                 int32_t variantCount, Action<int32_t> callback);

  // --- nobody asks these yet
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
    bool Dynamic = true;  // known from an assignment only
    bool Active = true;
  };

  const Experiment* Find(std::string_view name) const;

  std::vector<Experiment> _experiments;
};
