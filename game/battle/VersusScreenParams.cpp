#include "game/battle/VersusScreenParams.h"

#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"
#include "json/Converter.h"

VersusScreenParams VersusScreenParams::GenerateParams(const std::string& scriptedBattleId) {
  VersusScreenParams params{.isBattle = true, .scriptedBattleID = scriptedBattleId};
  const auto place =
      Helpers::GetCampaignForScriptedBattle(App().GetProtoDB(), App().GetCampaignManager(), scriptedBattleId);
  if (!place) return params;
  params.campaignType = place->campaign->Type;
  params.meetsHeroicCheck =
      place->mapID == MapStateManager::GetHeroicMapId(*place->campaign, place->mapIndex);
  return params;
}

void VersusScreenParams::Show() const {
  TrackingManager::Current().TrackUINavigationEntered("game", "versus");
  Screens::Open(UIKey, UILayerEnums::DefaultScreenLayer, ToQuery());
}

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
