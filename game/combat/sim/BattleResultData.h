#pragma once

#include "game/combat/sim/CharacterStatusData.h"
#include "game/data/records/Reward.h"

// How a battle ended. The simulation says who won and who is left, and the server's reply fills in the rest.
class BattleResultData : public RewardContainer {
 public:
  std::string Kind;        // a BattleKind's name
  bool Conquered = false;  // the attackers won
  bool IsPVP = false;
  bool IsSurvivalMode = false;
  bool StayAndConquer = false;
  std::string MatchmakingBand;
  std::string CampaignId;
  std::string NodeId;
  std::string MapId;
  int32_t AttackerSuperTeamID = 0;
  int32_t Attempts = 0;
  CharacterStatusMap AttackerCharacterStatus;
  CharacterStatusMap DefenderCharacterStatus;
  std::string BattleReplayData;
  std::string ScriptedBattleID;
  std::string BattleID;
  int32_t NumberOfDeath = 0;          // attackers that died at least once
  bool NoBlowHurtsDefenders = false;  // a defender who is left cannot be hurt

  // --- between two players
  std::string AttackerName, DefenderName;
  int32_t AttackerLevel = 0, DefenderLevel = 0;
  std::string AttackerLeaderProtoId, DefenderLeaderProtoId;
  int32_t AttackerLeaderRank = 0, DefenderLeaderRank = 0;
  int32_t AttackerLeaderPrestigeCount = 0, DefenderLeaderPrestigeCount = 0;
  int32_t AttackerVictoryPointCount = 0, DefenderVictoryPointCount = 0;
  int32_t AttackerVictoryPointGain = 0, DefenderVictoryPointGain = 0;
  int32_t AttackerCharacterBonusPointGain = 0;
  int32_t AttackerPowerScore = 0, DefenderPowerScore = 0;
  std::vector<int32_t> AttackerVictoryPointBonusList;  // what each star is worth
  std::string NewLeagueName;

  int32_t CombatRating() const;  // 1 to 3 stars
  int32_t AttackerTotalBonusPoints() const;
  static int32_t GetNumAliveCharacters(const CharacterStatusMap& characters);

  Json::Builder Store() const;  // in the form that the server expects
  std::string ToString() const;
};
