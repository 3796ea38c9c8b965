#pragma once

#include <chrono>

#include "server/Content.h"
#include "server/Refusal.h"

// The server's days begin at midnight, UTC.
constexpr int64_t secondsPerDay = 86400;
inline int64_t StartOfDay(int64_t unixTime) {
  return unixTime - unixTime % secondsPerDay;
}
std::chrono::year_month_day DateOf(int64_t unixTime);

// Turns an entry of a loot table into a reward; null if it is an unknown kind of item.
Json::Value RewardOf(const Content& content, const Json::Value& lootEntry);
// All the rewards of a loot table that leaves nothing to chance.
Json::Value PromiseOf(const Content& content, std::string_view table);
bool IsSameThing(const Json::Value& reward, const Json::Value& other);  // whatever the amounts

// A hero of this rank as a new owner gets it, without any training.
Json::Value NewHero(const Content& content, const std::string& id, std::string_view prototype, int32_t rank,
                    int64_t now);

// One player's state while an action works on it. The client reads "User" and never sees "Hidden"; each
// Feature adds its own members to both. A missing member reads as null, without an error:
//
//   {"User": {
//     "id": "0eb9ce185a4e64cf",
//     "ProfileData": {"Name": "Ada", "Level": 20, "XP": 0, "Currencies": {"Energy": 60, "Tempus": 150},
//                     "SeenFlags": ["CampaignFTUE"], "UnlockedRooms": ["CampaignRoom"]},
//     "CharacterData": {"OwnedCharacters": [{"ID": "0eb9ce185a4e64cf-1", "ProtoID": "brannoch", "Rank": 1,
//                                            "Level": 1, "Gear": {"gear_hammer": 1}, "MoveUpgrades": []}]},
//     "InventoryData": {"Shards": {"shard_ashka": 5}, "XPItems": {"xpitem_page": 2},
//                       "GearMaterials": [{"ID": "material_cloth", "RK": 1, "NUM": 8}]},
//     "SuperteamData": {"Teams": [{"Index": 0, "Name": "", "Heroes": ["0eb9ce185a4e64cf-1", "", "", ""]}]},
//     "MapStateData": {"MapState": {"battle_1_1": 2}, "BattleRating": {"battle_1_1": 3}},
//     "MissionData": {"mission_level": {"state": "Active", "storedGoalProgress": [10]}}},
//    "Hidden": {"Inbox": {"welcome": {"type": "ClaimableMessage", "seen": false}}}}
class Player {
 public:
  static constexpr int32_t placesInATeam = 4;

  Player(std::string id, Json::Value state, const Content& content, int64_t now);

  // Makes a new player. The profile names what differs from the usual start: "Level", "Currencies",
  // "Rewards", how many "Heroes" the player owns, their "Rank" and "HeroLevel", "UnlockedRooms", "SeenFlags",
  // "AcceptedTerms", and how many battles are "Won".
  static Json::Value Make(const std::string& id, const Json::Value& profile, const Content& content,
                          int64_t now);

  const std::string& Id() const { return _id; }
  const Content& Design() const { return _content; }
  int64_t Now() const { return _now; }
  const Json::Value& State() const { return _state; }  // "User" as the client reads it, and "Hidden"
  Json::Value User() const { return _state["User"]; }
  Json::Value Data() const { return User()["ProfileData"]; }
  Json::Value Hidden(const char* member) const;  // an object that only the server reads

  std::string Name() const { return Data()["Name"].Text(); }
  int32_t Level() const { return Data()["Level"].AsInt(); }
  int32_t HeroCount() const { return User()["CharacterData"]["OwnedCharacters"].Size(); }
  // Both return null if the player has no such hero.
  Json::Value Hero(std::string_view id) const;
  Json::Value HeroOfKind(std::string_view prototype) const;
  int32_t MaxHeroLevel(const Json::Value& hero) const;
  struct Team {
    Json::Value places;  // hero ids, "" for an empty place
    Json::Value heroes;  // the heroes in these places
  };
  Team TeamAt(int64_t index) const;  // a Refusal if there are no heroes in it

  // --- the wallet, including what has refilled up to now
  int64_t Amount(std::string_view currency) const;
  void Add(std::string_view currency, int64_t amount);  // no limit: it was promised, paid for or held before
  // What a cost from the design is for this player, by currency; "" is free.
  Json::Value PriceOf(std::string_view costId) const;
  Json::Value ByCurrency(const Json::Value& cost) const;
  void Pay(const Json::Value& cost);  // amounts by currency; a Refusal if the player has too little of one

  // --- rewards: {ID, Type, Amount, Rank}
  void Grant(const Json::Value& reward);
  void GainXP(int64_t amount);
  void Take(const Json::Value& item);  // the reverse of Grant, for things; a Refusal if the player lacks them
  // Draws from a loot table, and grants the result.
  Json::Value GrantLoot(std::string_view table);
  // Grants experience and loot. Returns them as one list, which the client shows.
  Json::Value GrantPrize(int64_t xp, std::string_view lootTable);

  static int64_t Roll(int64_t below);  // 0 to below - 1
  static void SeedRolls(uint64_t seed);

  // --- the current battle; beginning another one ends it
  void BeginBattle(const std::string& id, const Json::Value& battle);
  Json::Value EndBattle(std::string_view id);  // null if this battle is not being fought

  int32_t Wins(std::string_view battle) const { return User()["MapStateData"]["MapState"][battle].AsInt(); }

  // --- deeds that missions count, and news about missions for the client
  struct Deed {
    std::string what;
    Json::Value details;  // which the conditions of a goal may check
    int64_t times = 1;
  };
  void Did(Deed deed) { _deeds.push_back(std::move(deed)); }
  std::vector<Deed> TakeDeeds() { return std::exchange(_deeds, {}); }
  void Alert(std::string_view mission, std::string_view code);
  const Json::Value& Alerts() const { return _alerts; }

  bool HasSeen(std::string_view flag) const { return IndexOf(Data()["SeenFlags"], flag) >= 0; }
  void MarkAsSeen(std::string_view flag);
  bool LevelledUp() const { return _levelledUp; }

 private:
  struct Settled {
    int64_t amount;
    int64_t time;  // up to which refilling has been counted
  };
  Settled Settle(std::string_view currency) const;
  int64_t RefillLimit(std::string_view currency) const;
  void Store(std::string_view currency, int64_t amount, int64_t time);
  void GrantMaterial(std::string_view id, int32_t rank, int64_t amount);
  void GrantHero(std::string_view prototype, int32_t rank);

  const std::string _id;
  const Json::Value _state;
  const Content& _content;
  const int64_t _now;
  bool _levelledUp = false;
  std::vector<Deed> _deeds;
  const Json::Value _alerts = Json::Value::Array();
};
