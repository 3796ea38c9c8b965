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
//     EnterBattle("battle_1_1");  // up to the player's first choice
//     Look("battle");
//     FightOnAuto();              // or Win(), or Lose(): up to the summary
//     ReturnToHub();
//   }
//
// Battles are called "battle_CHAPTER_NUMBER". To enter a later one, the player needs victories:
// FightTest("rich", R"({"Won": 8})") has won the first eight of the campaign.
class FightTest : public HubTest {
 protected:
  explicit FightTest(const std::string& player = "ready", const std::string& changes = "{}")
      : HubTest(player, changes) {}

  void Step(float seconds) override;

  static OutpostManager& Outposts() { return App().GetProfile().OutpostManager(); }
  static BattleModel& Model() { return *App().GetBattleManager().BattleModel(); }
  static BattleStage& Stage() { return *App().GetBattleManager().Stage(); }
  static std::string State();  // the name of the current state; "" between two scenes
  // The hero whose move the player has to choose now; null if there is none.
  std::shared_ptr<CombatantInstance> Chooser() const { return _turns.asked.lock(); }

  // Fights with the first team. `heroes` are ids of prototypes; they replace its members from the first place
  // on. Each function throws if its goal is not reached.
  void StartBattle(const std::string& id, const std::vector<std::string>& heroes = {});  // does not wait
  void EnterBattle(const std::string& id, const std::vector<std::string>& heroes = {});
  void AwaitBattle();  // waits for the first choice of a battle that was started elsewhere
  void AwaitChoice();  // or for the end of the battle

  // Each of these returns when the server has the result, and the game has left the state of the battle.
  void FightOnAuto();
  // Weakens all enemies as soon as they appear, and fights automatically.
  void Win(const std::function<bool()>& orUntil = [] { return false; });
  void Lose();  // by retreating from the battle
  void AwaitEnd();
  void ReturnToHub();

  // Waits long enough for any battle. If the condition is still false, it throws with `what`.
  void Await(const std::string& what, const std::function<bool()>& condition);

 private:
  std::string AskWhyNot(const std::string& id);

  struct Turns : Tracked, IEventListener {
    void Listen();
    bool HandleEvent(const IEvent& event) override;
    std::weak_ptr<CombatantInstance> asked;
  } _turns;
};
