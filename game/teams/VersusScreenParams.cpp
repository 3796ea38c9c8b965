#include "game/teams/VersusScreenParams.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"
#include "json/Converter.h"

Screens::Arguments VersusScreenParams::ToQuery() const {
  const auto word = [](bool flag) { return flag ? "True" : "False"; };
  return {{"superteamIndex", std::to_string(superteamIndex)},
          {"isBattle", word(isBattle)},
          {"isRevenge", word(isRevenge)},
          {"pvpBattleInstanceID", pvpBattleInstanceID},
          {"scriptedBattleID", scriptedBattleID},
          {"campaignType", std::string(Json::NameOf(campaignType))},
          {"meetsHeroicCheck", word(meetsHeroicCheck)}};
}

VersusScreenParams VersusScreenParams::FromQuery(const Json::Value& query) {
  Profile& player = App().GetProfile();
  const auto& heroes = player.CharacterManager().OwnedCharacters();
  return {.superteamIndex = player.SuperteamManager().GetLastUsedOrFirstValidSuperteam(heroes),
          .isBattle = query["isBattle"].AsBoolean(),
          .isRevenge = query["isRevenge"].AsBoolean(),
          .pvpBattleInstanceID = query["pvpBattleInstanceID"].Text(),
          .scriptedBattleID = query["scriptedBattleID"].Text(),
          .meetsHeroicCheck = query["meetsHeroicCheck"].AsBoolean(),
          .campaignType = Json::Converter::AsEnum<CampaignType>(query["campaignType"])};
}
