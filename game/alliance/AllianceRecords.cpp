#include "game/alliance/AllianceRecords.h"

#include "engine/toolkit/TextBlock.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "json/Converter.h"
#include "json/Parser.h"

namespace {

// Some servers send the settings as text.
Json::Value SettingsOf(const Json::Value& data) {
  if (!data.IsString() || data.IsEmpty()) return data;
  try {
    return Json::Parser::Parse(data.View());
  } catch (const Json::ParseException& exception) {
    LoggingManager::LogWarning("The settings of an alliance do not read: " + std::string(exception.what()));
    return {};
  }
}

}  // namespace

AllianceInfoData::AllianceInfoData(const Json::Value& json)
    : name(json["name"].Text()),
      id(json["id"].Text()),
      ownerUserName(TextBlock::StripMarkup(json["ownerUserName"].Text())),
      numMembers(json["numMembers"].AsInt()) {
  const Json::Value data = SettingsOf(json["data"]);
  description = data["description"].Text();
  notice = data["notice"].Text();
  isPrivate = data["isPrivate"].AsBoolean();
  ownerId = data["owner"].Text();
  if (!data["emblem"].IsEmpty()) emblem = AllianceEmblemData(data["emblem"]);
}

Json::Value AllianceInfoData::ConvertToJson() const {
  const Json::Value data = Json::Value::Object(
      {{"isPrivate", isPrivate}, {"description", description}, {"notice", notice}, {"owner", ownerId}});
  if (emblem) data.SetItem("emblem", emblem->ConvertToJson());
  return Json::Value::Object({{"name", name},
                              {"id", id},
                              {"numMembers", numMembers},
                              {"ownerUserName", ownerUserName},
                              {"data", data}});
}

std::shared_ptr<CharacterInstance> AllianceHeroOf(const Json::Value& character) {
  if (character.IsEmpty()) return nullptr;
  return std::make_shared<CharacterInstance>(App().GetProfile().Services().design, character);
}

AllianceUserData::AllianceUserData(const Json::Value& json)
    : name(TextBlock::StripMarkup(json["Name"].Text())),
      userId(json["UserId"].Text()),
      level(json["Level"].AsInt()),
      character(AllianceHeroOf(json["Character"])),
      lastActive(json["LastActive"].AsLong()),
      lifetimeContribution(json["LifetimeContribution"].AsLong()),
      allianceId(json["AllianceId"].Text()),
      inAlliance(json["InAlliance"].AsBoolean()) {}

Json::Value AllianceUserData::ConvertToJson() const {
  return Json::Value::Object({{"Name", name},
                              {"UserId", userId},
                              {"Level", level},
                              {"LastActive", lastActive},
                              {"LifetimeContribution", lifetimeContribution},
                              {"AllianceId", allianceId}});
}

AllianceMemberData::AllianceMemberData(const Json::Value& json)
    : rank(Json::Converter::AsEnum<AllianceRank>(json["Rank"])),
      userId(json["UserId"].Text()),
      userData(json["UserData"]) {}

AllianceSearchData::AllianceSearchData(const Json::Value& json)
    : allianceInfo(json["allianceInfo"]),
      leaderInfo(json["leaderInfo"]),
      numMembers(json["numMembers"].AsInt()) {}
