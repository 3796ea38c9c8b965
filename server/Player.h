#pragma once

#include <chrono>

#include "server/Content.h"
#include "server/Refusal.h"

// The server's days are those of UTC.
constexpr int64_t secondsPerDay = 86400;
inline int64_t StartOfDay(int64_t unixTime) {
  return unixTime - unixTime % secondsPerDay;
}
std::chrono::year_month_day DateOf(int64_t unixTime);

// The reward that an entry of a table of loot stands for; null for an item of no known kind.
Json::Value RewardOf(const Content& content, const Json::Value& lootEntry);
// All that a table of loot without chance gives.
Json::Value PromiseOf(const Content& content, std::string_view table);
bool IsSameThing(const Json::Value& reward, const Json::Value& other);  // in whatever amounts

// A hero of that rank as a player owns it, untrained.
Json::Value NewHero(const Content& content, const std::string& id, std::string_view prototype, int32_t rank,
                    int64_t now);

// One player's state while an action works on it. "User" is what the client reads of it, "Hidden" what it
// never sees; each Feature adds its own members to both. A member that is not there reads as null, without an
// error:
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

  // A new player. The profile tells what there is besides the usual: "Level", "Currencies", "Rewards", how
  // many "Heroes" of those that can be owned, their "Rank" and "HeroLevel", "UnlockedRooms", "SeenFlags",
  // "AcceptedTerms", how many battles are "Won".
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
  // Each null when the player has no such hero.
  Json::Value Hero(std::string_view id) const;
  Json::Value HeroOfKind(std::string_view prototype) const;
  int32_t MaxHeroLevel(const Json::Value& hero) const;
  struct Team {
    Json::Value places;  // ids, "" for nobody
    Json::Value heroes;  // who stands there
  };
  Team TeamAt(int64_t index) const;  // a Refusal unless there are heroes in it

  // --- the wallet, settled at this moment with what has refilled
  int64_t Amount(std::string_view currency) const;
  void Add(std::string_view currency, int64_t amount);  // all of it: it was promised, paid for or held before
  // What a cost of the design comes to for this player, by currency; "" is free.
  Json::Value PriceOf(std::string_view costId) const;
  void Pay(const Json::Value& cost);  // amounts by currency; a Refusal when the player lacks one

  // --- rewards: {ID, Type, Amount, Rank}
  void Grant(const Json::Value& reward);
  void GainXP(int64_t amount);
  void Take(const Json::Value& item);  // the reverse, for things; a Refusal when they are not there
  // Rolls a table of loot and grants what comes out.
  Json::Value GrantLoot(std::string_view table);
  // Experience and loot together, as the list that the client shows.
  Json::Value GrantPrize(int64_t xp, std::string_view lootTable);

  static int64_t Roll(int64_t below);  // 0 to below - 1
  static void SeedRolls(uint64_t seed);

  // --- battles under way; another one ends the last
  void BeginBattle(const std::string& id, const Json::Value& battle);
  Json::Value EndBattle(std::string_view id);  // null when it is not being fought

  int32_t Wins(std::string_view battle) const { return User()["MapStateData"]["MapState"][battle].AsInt(); }

  // --- what missions count, and what the client is to hear of them
  struct Deed {
    std::string what;
    Json::Value details;  // that a goal's conditions may ask for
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
