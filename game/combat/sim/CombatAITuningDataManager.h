#pragma once

#include "game/cellar/DataLoader.h"
#include "game/cellar/Fields.h"

// When the profile-driven AI does not use a move. Chances and healths are percentages. Each rule applies only
// to the profiles on its list.
struct CombatAITuning {
  Within<0, 100> PercentChanceToCancelTauntWhenAlone;
  Within<0, 100> PercentChanceToCancelTauntWhenAnotherTauntActive;
  std::vector<AIProfileId> TauntFilterProfileID;
  Within<0, 100> AverageTeamPercentHealthBelowWhichAiHeals;
  Within<0, 100> LowestTeammatePercentHealthBelowWhichAiHeals;
  std::vector<AIProfileId> HealFilterProfileID;
  Within<0, 100> PercentChanceToCancelInvisibilityWhenAlone;
  std::vector<AIProfileId> InvisibilityFilterProfileID;

  static void Describe(Type<CombatAITuning>& type);
};

class CombatAITuningDataManager : public Tracked {
 public:
  // If the data cannot be read, the tuning stays as it was.
  void ReloadData(const DataLoader& load, bool isTextFile = true);
  const CombatAITuning& Tuning() const { return _tuning; }

 private:
  void OnLoaded(const DataFile& file, bool isTextFile);

  CombatAITuning _tuning;
};
