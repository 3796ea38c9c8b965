#pragma once

#include "game/battle/hud/BattleUIController.h"
#include "game/battle/hud/CombatHudElement.h"
#include "tests/game/battle/Fixtures.h"

// A battle with its bars and screens, and a player who owns all heroes.
class HudTest : public FightTest {
 protected:
  explicit HudTest(const std::string& changes = R"({"Heroes": 12, "Won": 23})")
      : FightTest("rich", changes) {}

  static BattleUIController& Ui() { return App().GetBattleUIController(); }
  static EventManager& Events() { return App().GetEventManager(); }
  static CombatantInstance& Enemy(int32_t index) {
    return *Ui().GetCombatantInstance(Ui().GetEnemyId(index));
  }
  static CombatantInstance& Hero(int32_t index) { return *Model().Attackers()->TeamMembers().at(index); }

  template <class Element>
  static Element& Over(const CombatantInstance& combatant) {
    for (const Ref<Element>& element : World::FindAll<Element>()) {
      if (element->GetCombatantId() == combatant.Id()) return *element;
    }
    throw std::runtime_error("Nothing hangs over " + combatant.ToString());
  }
  static bool IsSeen(const Ref<Area>& area) { return area->On() && area->FinalAlpha() > 0.5f; }

  void AwaitMoves() {
    AwaitChoice();
    Pass(0.4f);
  }
  void Hold(Vec2 pixel, float seconds = 1) {
    Input::Add({InputEvent::Kind::FingerDown, 0, pixel});
    Pass(seconds);
  }
  void LetGo(Vec2 pixel) {
    Input::Add({InputEvent::Kind::FingerUp, 0, pixel});
    Settle();
  }
};
