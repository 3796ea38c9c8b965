#pragma once

#include "tools/days/GameAccount.h"

// The heroes of the simulated player, and how he spends what he has earned on them.
class Company {
 public:
  explicit Company(GameAccount& account) : _account(account) {}

  Json::Value Heroes() const { return _account.User()["CharacterData"]["OwnedCharacters"]; }
  std::vector<Json::Value> Team() const;  // the heroes in battle
  int32_t Strength() const;               // of all heroes; a change shows that something has improved

  // Chooses the strongest four heroes that the battle allows, and a healer among them. With `mindsClasses`,
  // it prefers heroes whose class beats those of the enemies. False if no hero is allowed.
  bool ChooseTeam(const std::string& battle = "", bool mindsClasses = false);
  // Improves the team by one step: a rank, a level, a piece of gear or a move. Returns what it did, or "" if
  // nothing was possible.
  std::string Improve();
  // Keeps this much gold for something else.
  void SaveFor(int64_t gold) { _saved = gold; }
  bool IsSaving() const;        // also for a rank for which a hero has the shards
  int64_t PriceOfGear() const;  // of the most expensive piece that the team makes next
  std::string Stores() const;   // shards, books and materials, for the diary
  // The shard that he should look for, because the team needs it for its next rank.
  std::string WantedShard() const;

 private:
  int64_t Held(const char* currency) const;
  int64_t Held(const Json::Value& item) const;
  bool MayGo(const Json::Value& hero, const Json::Value& conditions) const;
  std::vector<Json::Value> BestTeam(const std::string& battle, bool mindsClasses) const;
  int32_t Worth(const Json::Value& hero) const;
  bool Owns(std::string_view prototype) const;
  std::string ClassOf(const Json::Value& hero) const;

  bool IsDueForARank(const Json::Value& hero) const;
  std::pair<std::string, int64_t> PriceOfARank(const Json::Value& hero) const;

  std::string Unlock();
  std::string RankUp(const Json::Value& hero);
  std::string Teach(const Json::Value& hero);
  std::string Equip(const Json::Value& hero);
  std::string Practise(const Json::Value& hero);
  bool Works(const Json::Value& reply) const { return reply["error"].Text().empty(); }

  GameAccount& _account;
  int64_t _saved = 0;
};
