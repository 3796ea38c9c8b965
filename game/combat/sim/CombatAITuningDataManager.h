#pragma once

#include "game/cellar/DataLoader.h"
#include "game/cellar/Fields.h"

// When the profile-driven AI holds a move back. Chances and healths in percent; each rule is for the profiles
// on its list.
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
  // What cannot be read leaves the tuning as it was.
  void ReloadData(const DataLoader& load, bool isTextFile = true);
  const CombatAITuning& Tuning() const { return _tuning; }

 private:
  void OnLoaded(const DataFile& file, bool isTextFile);

  CombatAITuning _tuning;
};
