#pragma once

#include <ranges>
#include <set>

#include "tools/days/Company.h"
#include "tools/simulate/BattleContent.h"

// A simulated player who plays about thirty minutes a day, and never spends real money. He follows the story
// and uses what each day offers. After a defeat he does what the game advises: he trains, minds the classes
// or changes his team. The game's own AI fights his battles. If he loses one because of a rule that helps the
// enemies, he fights that battle by hand from then on.
class OrdinaryPlayer {
 public:
  struct Day {
    int32_t number = 0, won = 0, lost = 0, swept = 0;
    int32_t threats = 0;  // cleared at the long table, whose fights are not counted above
    double minutes = 0;
    double waited = 0;  // minutes that he would have played on if he had had more energy
    std::vector<std::string> news;
  };

  OrdinaryPlayer(const BattleContent& battles, uint32_t seed);

  Day PlayDay();
  bool HasWon(std::string_view battle) const { return Wins(battle) > 0; }
  bool HasFinishedTheStory() const;  // the last boss of the normal maps

  // What he has reached so far.
  std::string LastBattle() const;  // the last one of the story that he has won
  int32_t Level() const { return Data()["Level"].AsInt(); }
  int64_t Held(const char* currency) const;
  const Company& Heroes() const { return _company; }
  std::vector<std::string> ClosedRooms() const;
  bool IsInAnAlliance() const { return _isInAnAlliance; }
  // Writes a line for everything that he does.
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

  // --- one stretch of playing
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
  bool GoOn();  // with the story, or with what helps there; false if there is nothing to do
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
  std::set<std::string> _seenThrough;  // battles that he has lost once because of their rule
  std::set<std::string> _tried;        // today
  int32_t _strengthThen = 0, _defeats = 0;
  bool _isInAnAlliance = false;
  std::ostream* _diary = nullptr;
};
