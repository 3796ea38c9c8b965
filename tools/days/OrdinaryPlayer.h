#pragma once

#include <ranges>
#include <set>

#include "tools/days/Company.h"
#include "tools/simulate/BattleContent.h"

// Somebody who plays some thirty minutes a day, earns and spends, and buys nothing for money. He follows the
// story, takes what the day brings along, and after a defeat does what the game advises: train, mind the
// classes, change the company. His battles are fought by the game's own AI, until he has lost one to a rule
// that helps the enemies: that one he fights by hand from then on.
class OrdinaryPlayer {
 public:
  struct Day {
    int32_t number = 0, won = 0, lost = 0, swept = 0;
    int32_t threats = 0;  // cleared at the long table, whose fights are not counted above
    double minutes = 0;
    double waited = 0;  // minutes that he would have gone on without the want of energy
    std::vector<std::string> news;
  };

  OrdinaryPlayer(const BattleContent& battles, uint32_t seed);

  Day PlayDay();
  bool HasWon(std::string_view battle) const { return Wins(battle) > 0; }
  bool HasFinishedTheStory() const;  // the last boss of the normal maps

  // What he has by now.
  std::string LastBattle() const;  // of the story that he has won
  int32_t Level() const { return Data()["Level"].AsInt(); }
  int64_t Held(const char* currency) const;
  const Company& Heroes() const { return _company; }
  std::vector<std::string> ClosedRooms() const;
  bool IsInAnAlliance() const { return _isInAnAlliance; }
  // A line for everything that he does.
  void WriteDiary(std::ostream* diary) { _diary = diary; }

 private:
  struct Battle {
    std::string id;
    Json::Value record;
    int32_t Level() const { return record["EncounterCharacters"][0]["Level"].AsInt(); }
  };

  Json::Value Data() const { return _account.User()["ProfileData"]; }
  int32_t Wins(std::string_view battle) const {
    return _account.User()["MapStateData"]["MapState"][battle].AsInt();
  }
  Json::Value Try(const std::string& action, std::initializer_list<Json::Member> body = {});
  bool HasRoom(std::string_view room) const;
  std::vector<Battle> BattlesOf(const std::string& map) const;
  Json::Value PriceOf(const Json::Value& battle, const char* kind = "Cost") const;
  bool CanPay(const Json::Value& price) const;

  // --- a sitting
  void Sit(int64_t from, double minutes);
  void Spend(double minutes) {
    _left -= minutes;
    _day.minutes += minutes;
  }
  void Note(const std::string& what, bool isNews = false);
  void TakeGifts();
  void TakeLetters();
  void CollectMissions();
  void LookAround();  // rooms that can be opened, an alliance to join
  void Shop();
  void Improve();

  // --- battles
  bool GoOn();  // with the story, or what helps it; false when there is nothing to be done
  bool FollowStory();
  bool Gather();
  bool Fight(const Battle& battle, bool mindsClasses = false);
  bool FightOut(const Json::Value& instance, const std::string& name, bool byHand = false);
  bool HasFought(const Battle& battle);
  bool Challenge(const Battle& battle);
  bool Sweep(const Battle& battle);
  void VisitEvents();
  void VisitArena();
  void VisitSurvival();

  const BattleContent& _battles;
  GameAccount _account;
  Company _company{_account};
  std::vector<Battle> _story, _heroic, _trials, _events;
  int32_t _seed;
  int64_t _midnight;
  double _left = 0;
  Day _day;
  std::string _lostAt;
  std::set<std::string> _seenThrough;  // battles whose rule has beaten him once
  std::set<std::string> _tried;        // today
  int32_t _strengthThen = 0, _defeats = 0;
  bool _isInAnAlliance = false;
  std::ostream* _diary = nullptr;
};
