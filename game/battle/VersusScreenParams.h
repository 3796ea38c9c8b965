#pragma once

#include "game/data/records/CampaignPrototype.h"
#include "game/ui/framework/flow/Screens.h"

// The battle that a team is picked for, on the screen before every battle (teams/VersusUIHub.h).
struct VersusScreenParams {
  static constexpr const char* UIKey = "versus";

  int32_t superteamIndex = -1;  // ignored: the screen opens with the team that was used last
  bool isBattle = false;        // if false, there is no button to fight
  bool isRevenge = false;
  std::string pvpBattleInstanceID = "";
  std::string scriptedBattleID = "";  // in the arena, the id of its event
  bool meetsHeroicCheck = false;      // the battle is on the heroic map of its chapter
  CampaignType campaignType = CampaignType::Normal;

  // For a battle of the story or of a live event.
  static VersusScreenParams GenerateParams(const std::string& scriptedBattleId);
  void Show() const;
  bool IsPvp() const { return !pvpBattleInstanceID.empty(); }

  // The form that is used in "ui://" addresses.
  Screens::Arguments ToQuery() const;
  static VersusScreenParams FromQuery(const Json::Value& query);
};
