#pragma once

#include "game/ui/kit/icons/AllianceEmblemData.h"

class CharacterInstance;

JSON_ENUM(AllianceRank, Member, Officer, Leader);

// What everybody may know of an alliance.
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

// A player, as the alliances see one.
struct AllianceUserData {
  AllianceUserData() = default;
  explicit AllianceUserData(const Json::Value& json);
  Json::Value ConvertToJson() const;  // without the hero, and whether the player is in an alliance

  std::string name, userId;
  int32_t level = 0;
  std::shared_ptr<CharacterInstance> character;  // the hero whom the player shows; null for none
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

// An alliance in a list of those that a player may join.
struct AllianceSearchData {
  AllianceSearchData() = default;
  explicit AllianceSearchData(const Json::Value& json);

  AllianceInfoData allianceInfo;
  AllianceUserData leaderInfo;
  int32_t numMembers = 0;
  std::string analyticOrigin;    // where it was tapped
  bool analyticPending = false;  // the player has asked it already
};

struct AllianceCreateFailData {
  AllianceCreateFailData() = default;
  explicit AllianceCreateFailData(const Json::Value& json)
      : Error(json["error"].Text()), Hashed(json["hashed"].Text()) {}

  std::string Error;   // one of AllianceServerMessage, or a text
  std::string Hashed;  // what the server would let stand
};

// What the server says about the texts of alliances.
struct AllianceServerMessage {
  static constexpr const char* INVALID_ALLIANCE_NAME = "INVALID_ALLIANCE_NAME";
  static constexpr const char* UNAVAILABLE_ALLIANCE_NAME = "UNAVAILABLE_ALLIANCE_NAME";
  static constexpr const char* INVALID_ALLIANCE_DESCRIPTION = "INVALID_ALLIANCE_DESCRIPTION";
  static constexpr const char* INVALID_ALLIANCE_NOTICE = "INVALID_ALLIANCE_NOTICE";
  static constexpr const char* NAME_CHECKED = "NAME_CHECKED";
  static constexpr const char* PLAYER_HAS_REQUEST = "PLAYER_HAS_REQUEST";
  static constexpr const char* PLAYER_ALREADY_IN_AN_ALLIANCE = "PLAYER_ALREADY_IN_AN_ALLIANCE";
};

// The hero of a reply's "Character"; null without one.
std::shared_ptr<CharacterInstance> AllianceHeroOf(const Json::Value& character);
