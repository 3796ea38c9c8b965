#include "game/combat/sim/BattleResultData.h"

int32_t BattleResultData::CombatRating() const {
  constexpr int32_t maxBattleRating = 3;
  return std::max(maxBattleRating - NumberOfDeath, 1);
}

int32_t BattleResultData::AttackerTotalBonusPoints() const {
  int32_t points = 0;
  for (int32_t i = 0; i < std::min<int32_t>(std::ssize(AttackerVictoryPointBonusList), CombatRating()); ++i) {
    points += AttackerVictoryPointBonusList[i];
  }
  return points;
}

int32_t BattleResultData::GetNumAliveCharacters(const CharacterStatusMap& characters) {
  return static_cast<int32_t>(
      std::ranges::count_if(characters, [](const auto& entry) { return !entry.second.IsDead(); }));
}

Json::Builder BattleResultData::Store() const {
  const auto save = [](const CharacterStatusData& status) { return status.Save(); };
  Json::Builder json;
  json["outpostId"] = "notused";
  json["conquered"] = Conquered;
  json["attackCharacterStatus"] = Json::Builder::Build(AttackerCharacterStatus, save);
  json["defendCharacterStatus"] = Json::Builder::Build(DefenderCharacterStatus, save);
  json["stayAndConquer"] = StayAndConquer;
  json["battleReplayData"] = BattleReplayData;
  json["deathNumber"] = NumberOfDeath;
  json["AttackerName"] = AttackerName;
  json["DefenderName"] = DefenderName;
  json["AttackerLevel"] = AttackerLevel;
  json["DefenderLevel"] = DefenderLevel;
  json["AttackerVictoryPointCount"] = AttackerVictoryPointCount;
  json["DefenderVictoryPointCount"] = DefenderVictoryPointCount;
  json["AttackerVictoryPointGain"] = AttackerVictoryPointGain;
  json["AttackerCharacterBonusPointGain"] = AttackerCharacterBonusPointGain;
  json["DefenderVictoryPointGain"] = DefenderVictoryPointGain;
  json["AttackerPowerScore"] = AttackerPowerScore;
  json["DefenderPowerScore"] = DefenderPowerScore;
  json["NewLeagueName"] = NewLeagueName;
  return json;
}

std::string BattleResultData::ToString() const {
  return std::string("[BattleResultData: IsPVP=") + (IsPVP ? "True" : "False") +
         ", MatchmakingBand=" + MatchmakingBand + ", CampaignId=" + CampaignId + ", NodeId=" + NodeId +
         ", MapId=" + MapId + ", AttackerSuperTeamID=" + std::to_string(AttackerSuperTeamID) +
         ", ScriptedBattleID=" + ScriptedBattleID + ", BattleID=" + BattleID +
         ", NumberOfDeath=" + std::to_string(NumberOfDeath) + ", AttackerName=" + AttackerName +
         ", DefenderName=" + DefenderName + ", AttackerLevel=" + std::to_string(AttackerLevel) +
         ", DefenderLevel=" + std::to_string(DefenderLevel) + ",]";
}
