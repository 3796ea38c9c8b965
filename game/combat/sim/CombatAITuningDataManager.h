#pragma once

#include "game/cellar/DataLoader.h"
#include "json/Type.h"

// When the profile-driven AI holds a move back. Chances and healths in percent; each rule is for the profiles
// on its list.
struct CombatAITuning {
  int32_t PercentChanceToCancelTauntWhenAlone = 0;
  int32_t PercentChanceToCancelTauntWhenAnotherTauntActive = 0;
  std::vector<std::string> TauntFilterProfileID;
  int32_t AverageTeamPercentHealthBelowWhichAiHeals = 0;
  int32_t LowestTeammatePercentHealthBelowWhichAiHeals = 0;
  std::vector<std::string> HealFilterProfileID;
  int32_t PercentChanceToCancelInvisibilityWhenAlone = 0;
  std::vector<std::string> InvisibilityFilterProfileID;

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
