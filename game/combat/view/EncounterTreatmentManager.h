#pragma once

#include "engine/base/Action.h"

class Profile;
class ScriptedBattlePrototype;

// What the design of a battle adds to its waves: a boss's name and entrance, and the cutscenes that are only
// shown the first time. A battle without a design has none of them.
class EncounterTreatmentManager {
 public:
  static constexpr const char* BossAnnounceTitleString = "tf_stageBoss";
  using Design = std::shared_ptr<const ScriptedBattlePrototype>;

  bool UseIntroCamera = true;

  void SetupBeforeBattle(Profile& profile, Design battleProto);
  void SetupWithoutCutscenes(Design battleProto);

  // --- by the number of the wave, from 0
  bool hasBossAnnouncement(int32_t encounterNumber) const { return !BossName(encounterNumber).empty(); }
  Action<> getBossAnnouncement(int32_t encounterNumber) const;
  std::string BossName(int32_t encounterNumber) const;  // the id of a text
  bool hasIntroCamera(int32_t encounterNumber) const { return !getIntroCamera(encounterNumber).empty(); }
  std::string getIntroCamera(int32_t encounterNumber) const;  // a choreography for the boss to play

  // --- empty if there is none, or if the battle has been won before
  std::string CutsceneFor(int32_t encounterNumber, bool battleComplete, bool victory) const;
  std::string ReturnToMapCutscene() const;

 private:
  bool HasWave(int32_t encounterNumber) const;

  Design _design;
  bool _playsCutscenes = false;
};
