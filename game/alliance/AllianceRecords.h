#pragma once

#include "game/ui/kit/icons/AllianceEmblemData.h"

class CharacterInstance;

JSON_ENUM(AllianceRank, Member, Officer, Leader);

// What every player can see of an alliance.
struct AllianceInfoData {
  AllianceInfoData() = default;
  explicit AllianceInfoData(const Json::Value& json);
  Json::Value ConvertToJson() const;

  std::string GetEmblemImage(AllianceEmblemIconType type) const {
    return emblem ? emblem->GetEmblemImage(type) : "";
  }
  Color GetEmblemColor(AllianceEmblemIconType type) const {
    return emblem ? emblem->GetEmblemColor(type) : Color(0, 0, 0, 1);
  }

  std::string name, id;
  std::string ownerId, ownerUserName;
  std::string description, notice;
  std::optional<AllianceEmblemData> emblem;
  bool isPrivate = false;
  int32_t numMembers = 0;
};

// A player's data for alliances.
struct AllianceUserData {
  AllianceUserData() = default;
  explicit AllianceUserData(const Json::Value& json);
  Json::Value ConvertToJson() const;  // leaves out the hero, and whether the player is in an alliance

  std::string name, userId;
  int32_t level = 0;
  std::shared_ptr<CharacterInstance> character;  // the hero next to the player's name; null for none
  int64_t lastActive = 0;
  int64_t lifetimeContribution = 0;
  std::string allianceId;
  bool inAlliance = false;
};

struct AllianceMemberData {
  AllianceMemberData() = default;
  explicit AllianceMemberData(const Json::Value& json);

  AllianceRank rank = AllianceRank::Member;
  std::string userId;
  AllianceUserData userData;
};

// An entry in a list of alliances that the player may join.
struct AllianceSearchData {
  AllianceSearchData() = default;
  explicit AllianceSearchData(const Json::Value& json);

  AllianceInfoData allianceInfo;
  AllianceUserData leaderInfo;
  int32_t numMembers = 0;
  std::string analyticOrigin;    // where the player has tapped on it
  bool analyticPending = false;  // the player has already asked to join
};

struct AllianceCreateFailData {
  AllianceCreateFailData() = default;
  explicit AllianceCreateFailData(const Json::Value& json)
      : Error(json["error"].Text()), Hashed(json["hashed"].Text()) {}

  std::string Error;   // one of AllianceServerMessage, or a text
  std::string Hashed;  // the version of the text that the server would allow
};

// The server's error codes for the texts of alliances.
struct AllianceServerMessage {
  static constexpr const char* INVALID_ALLIANCE_NAME = "INVALID_ALLIANCE_NAME";
  static constexpr const char* UNAVAILABLE_ALLIANCE_NAME = "UNAVAILABLE_ALLIANCE_NAME";
  static constexpr const char* INVALID_ALLIANCE_DESCRIPTION = "INVALID_ALLIANCE_DESCRIPTION";
  static constexpr const char* INVALID_ALLIANCE_NOTICE = "INVALID_ALLIANCE_NOTICE";
  static constexpr const char* NAME_CHECKED = "NAME_CHECKED";
  static constexpr const char* PLAYER_HAS_REQUEST = "PLAYER_HAS_REQUEST";
  static constexpr const char* PLAYER_ALREADY_IN_AN_ALLIANCE = "PLAYER_ALREADY_IN_AN_ALLIANCE";
};

// The hero in the "Character" of a reply; null if there is none.
std::shared_ptr<CharacterInstance> AllianceHeroOf(const Json::Value& character);
