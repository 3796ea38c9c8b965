#pragma once

#include "game/battle/OutpostManager.h"
#include "game/combat/sim/ArenaManager.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

// A player who goes from the hub into a battle of the real game, without the map and the versus screen.
//
//   TEST_F(FightTest, AVictoryIsShown) {
//     EnterBattle("battle_1_1");  // stands at the player's first choice
//     Look("battle");
//     FightOnAuto();              // or Win(), or Lose(): up to the summary
//     ReturnToHub();
//   }
//
// Battles are "battle_CHAPTER_NUMBER". A later one must be open: FightTest("rich", R"({"Won": 8})") has won
// the campaign's first eight.
class FightTest : public HubTest {
 protected:
  explicit FightTest(const std::string& player = "ready", const std::string& changes = "{}")
      : HubTest(player, changes) {}

  void Step(float seconds) override;

  static OutpostManager& Outposts() { return App().GetProfile().OutpostManager(); }
  static BattleModel& Model() { return *App().GetBattleManager().BattleModel(); }
  static BattleStage& Stage() { return *App().GetBattleManager().Stage(); }
  static std::string State();  // the name of the current one; "" between two scenes
  // The hero whose move is being asked for; null while nobody is.
  std::shared_ptr<CombatantInstance> Chooser() const { return _turns.asked.lock(); }

  // With the first team; heroes, by their prototypes, take its places first. Each throws if it does not come
  // about.
  void StartBattle(const std::string& id, const std::vector<std::string>& heroes = {});  // only sends
  void EnterBattle(const std::string& id, const std::vector<std::string>& heroes = {});
  void AwaitBattle();  // that something else has started, up to the first choice
  void AwaitChoice();  // or the end of the battle

  // Each returns when the server has the result and the battle's state has been left.
  void FightOnAuto();
  // The enemies are as good as beaten when they come.
  void Win(const std::function<bool()>& orUntil = [] { return false; });
  void Lose();  // the player calls the heroes home
  void AwaitEnd();
  void ReturnToHub();

  // Long enough for any battle; throws with what it has waited for.
  void Await(const std::string& what, const std::function<bool()>& condition);

 private:
  std::string AskWhyNot(const std::string& id);

  struct Turns : Tracked, IEventListener {
    void Listen();
    bool HandleEvent(const IEvent& event) override;
    std::weak_ptr<CombatantInstance> asked;
  } _turns;
};
