#include "server/Campaigns.h"

#include "server/Feature.h"
#include "server/LiveEvents.h"

namespace {

constexpr int deepestRequirement = 16;

// A chapter names a map set, or a map directly.
std::string MapOf(const Content& content, const Json::Value& chapter, bool heroic) {
  const Json::Value set = content.Record("Mapset", chapter["MapID"].View());
  if (set.IsNull()) return heroic ? "" : chapter["MapID"].Text();
  return set[heroic ? "HardMapId" : "NormalMapId"].Text();
}

bool IsNodeWon(const Player& player, const Json::Value& node) {
  for (const Json::Value battle : node["Battles"].Elements()) {
    if (player.Wins(battle.View()) > 0) return true;
  }
  return false;
}

bool IsMapWon(const Content& content, const Player& player, const std::string& map) {
  const Json::Value record = content.Record("Map", map);
  return IsNodeWon(player, record["Nodes"][record["BossNode"].View()]);
}

bool IsCampaignOpen(const Content& content, const Player& player, const Json::Value& campaign,
                    int depth = 0) {
  const Json::Value required = content.Record("Campaign", campaign["RequiredCampaign"].View());
  if (!required["Visible"].AsBoolean() || depth > deepestRequirement) return true;
  const Json::Value chapters = required["Maps"];
  return IsCampaignOpen(content, player, required, depth + 1) &&
         LiveEvents::IsOn(player, campaign["RequiredCampaign"].View()) && !chapters.IsEmpty() &&
         IsMapWon(content, player, MapOf(content, chapters[chapters.Size() - 1], false));
}

bool IsChapterOpen(const Content& content, const Player& player, const Json::Value& campaign,
                   const BattlePlace& place) {
  if (campaign["AllMapsUnlocked"].AsBoolean()) return true;
  if (place.heroic) return IsMapWon(content, player, MapOf(content, campaign["Maps"][place.chapter], false));
  return place.chapter == 0 ||
         IsMapWon(content, player, MapOf(content, campaign["Maps"][place.chapter - 1], false));
}

bool IsNodeOpen(const Content& content, const Player& player, const BattlePlace& place) {
  const Json::Value map = content.Record("Map", place.map);
  const Json::Value rule = map["Dependencies"][place.node];
  if (rule.IsNull()) return false;
  if (rule["Dependencies"].IsEmpty()) return true;
  int32_t won = 0;
  for (const Json::Value before : rule["Dependencies"].Elements())
    won += IsNodeWon(player, map["Nodes"][before.View()]);
  return player.User()["MapStateData"]["MapState"].Size() >= rule["BattlesRequired"].AsInt() &&
         won >= (rule["AllRequired"].AsBoolean() ? rule["Dependencies"].Size() : 1);
}

// Battles of the arena and of the survival mode do not start on a map.
bool HasMaps(const Json::Value& campaign) {
  const std::string type = campaign["Type"].Text();
  return campaign["Visible"].AsBoolean() && type != "PvP" && type != "SurvivalMode";
}

// The battles of a node must be won in order.
bool IsEasierBattleWon(const Content& content, const Player& player, const BattlePlace& place) {
  const Json::Value battles = content.Record("Map", place.map)["Nodes"][place.node]["Battles"];
  const int32_t difficulty = IndexOf(battles, place.battle);
  return difficulty == 0 || player.Wins(battles[difficulty - 1].View()) > 0;
}

Json::Value NothingWon(const Player&) {
  const Json::Value map = Json::Value::Object({{"MapState", Json::Value::Object()},
                                               {"Expiration", Json::Value::Object()},
                                               {"BattleRating", Json::Value::Object()}});
  return Json::Value::Object({{"MapStateData", map}, {"PveNodeStateData", Json::Value::Array()}});
}

const Feature feature({.name = "Campaigns", .initial = NothingWon});

}  // namespace

Json::Value BattleRecord(const Content& content, const std::string& battle) {
  const Json::Value record = content.Record("ScriptedBattle", battle);
  if (record.IsNull()) throw Refusal("There is no battle " + battle);
  return record;
}

std::optional<BattlePlace> FindBattle(const Content& content, std::string_view battle) {
  for (const auto& [id, campaign] : content.Records("Campaign").Members()) {
    if (!HasMaps(campaign)) continue;
    for (int32_t chapter = 0; chapter < campaign["Maps"].Size(); ++chapter) {
      for (const bool heroic : {false, true}) {
        const std::string map = MapOf(content, campaign["Maps"][chapter], heroic);
        for (const auto& [node, record] : content.Record("Map", map)["Nodes"].Members()) {
          if (IndexOf(record["Battles"], battle) < 0) continue;
          const Json::Value design = campaign["Maps"][chapter];
          return BattlePlace{std::string(battle),
                             std::string(id),
                             design["MapID"].Text(),
                             map,
                             std::string(node),
                             chapter,
                             heroic,
                             design};
        }
      }
    }
  }
  return std::nullopt;
}

bool IsBattleOpen(const Player& player, const BattlePlace& place) {
  const Content& content = player.Design();
  const Json::Value campaign = content.Record("Campaign", place.campaign);
  return LiveEvents::IsOn(player, place.campaign, place.mapSet) &&
         IsCampaignOpen(content, player, campaign) && IsChapterOpen(content, player, campaign, place) &&
         IsNodeOpen(content, player, place) && IsEasierBattleWon(content, player, place);
}

Refusal Unmet(const std::string& text, const UnmetList& requirements) {
  const Json::Value list = Json::Value::Array();
  for (const auto& [what, value] : requirements)
    list.Append(Json::Value::Object({{"string", what}, {"value", value}}));
  return Refusal(text, Json::Value::Object({{"requirements", list}}));
}

void MarkAsWon(const Player& player, std::string_view battle, int32_t stars) {
  const Json::Value map = player.User()["MapStateData"], ratings = map["BattleRating"];
  map["MapState"].SetItem(battle, player.Wins(battle) + 1);
  ratings.SetItem(battle, std::max(ratings[battle].AsInt(), stars));
  // The sum of all stars shows how far the player has come.
  int64_t triumph = 0;
  for (const auto& [id, rating] : ratings.Members()) triumph += rating.AsInt();
  player.Data()["Currencies"].SetItem("Triumph", triumph);
}

void WinFirstBattles(const Player& player, int32_t count) {
  const Content& content = player.Design();
  for (const auto& [id, campaign] : content.Records("Campaign").Members()) {
    if (campaign["Type"].Text() != "Normal") continue;
    for (const bool heroic : {false, true}) {
      for (const Json::Value chapter : campaign["Maps"].Elements()) {
        for (const auto& [name, node] :
             content.Record("Map", MapOf(content, chapter, heroic))["Nodes"].Members()) {
          if (node["Battles"].Size() == 1 && count-- > 0)  // skips trials, which have several battles
            MarkAsWon(player, node["Battles"][0].View(), mostStars);
        }
      }
    }
  }
}

void WinAllBattles(const Player& player) {
  const Content& content = player.Design();
  for (const auto& [id, campaign] : content.Records("Campaign").Members()) {
    if (!HasMaps(campaign)) continue;
    for (const Json::Value chapter : campaign["Maps"].Elements()) {
      for (const bool heroic : {false, true}) {
        for (const auto& [name, node] :
             content.Record("Map", MapOf(content, chapter, heroic))["Nodes"].Members()) {
          for (const Json::Value battle : node["Battles"].Elements())
            MarkAsWon(player, battle.View(), mostStars);
        }
      }
    }
  }
}

void ForgetVictories(const Player& player) {
  for (const auto& [name, nothing] : NothingWon(player).Members()) player.User().SetItem(name, nothing);
}
