#pragma once

#include "game/combat/sim/CombatUtils.h"
#include "tests/game/combat/Fixtures.h"

// Checks that the moves of the game's own heroes do what their texts say. Each turn is a real one, with all
// passive moves.
class HeroMovesTest : public BattleTest {
 protected:
  // With this roll every move hits, every possible effect happens, and no hit is critical.
  static constexpr int32_t usualRoll = 30;

  HeroMovesTest() { LoadWorld(); }

  // The members change the record of the first attacker, who can also lead the team.
  void Meet(const std::vector<std::string>& heroes, const std::vector<std::string>& enemies,
            const std::string& members = "", bool leads = false) {
    const Json::Value record =
        Battle(heroes, {enemies}, leads ? R"("AttackerSuperteam": {"Heroes": [")" + heroes[0] + "\"]}" : "")
            ->Save();
    for (const char* side : {"AttackerCharacters", "DefenderCharacterData"}) {
      for (const Json::Value character : record[side].Elements()) character.SetItem("Level", 10);
    }
    for (const auto [key, value] : Json::Parser::Parse("{" + members + "}").Members())
      record["AttackerCharacters"][0].SetItem(key, value);
    const auto player = CharacterControllerType::PlayerCharacterController;
    Begin(std::make_shared<BattleInstance>(record, design, player, player));
    while (model->PlayMoveHistoryUnseen()) {
    }
    Rig(usualRoll);
  }

  // Plays a turn of the hero who owns the move. The turn meters of all others are half full.
  void Play(const std::string& move, const std::string& target, std::string actor = "") {
    if (actor.empty()) actor = move.substr(0, move.find('_'));
    for (CombatantInstance* each : Everybody()) {
      each->SetSpeed(each->Id() == actor ? each->MaxSpeed() : each->MaxSpeed() / 2);
      _before[each->Id()] = {each->CurrentHealth(), each->Id() == actor ? 0 : each->CurrentSpeed()};
    }
    (*this)[actor].GetMoveById(move)->AdjustCooldown(-99);
    fight->Arena().Update();
    events.TriggerEvent(BattleWords::DidSelectAbilityAndEnemyEvent, {actor, target, move});
    while (model->PlayMoveHistoryUnseen()) {
    }
    if (fight->Arena().Encounter()->Meter().CurrentTurnInstance().Initialized()) fight->Arena().Update();
    ASSERT_FALSE(fight->Arena().Encounter()->Meter().CurrentTurnInstance().Initialized())
        << move << " was refused";
    while (model->PlayMoveHistoryUnseen()) {
    }
  }
  int32_t Strike(const std::string& move, const std::string& target) {
    Restore(target);
    Play(move, target);
    return Lost(target);
  }

  // What has changed since the start of the last turn.
  int32_t Lost(const std::string& id) { return _before.at(id).health - (*this)[id].CurrentHealth(); }
  int32_t Healed(const std::string& id) { return -Lost(id); }
  int32_t Hurried(const std::string& id) {  // in percent of the turn meter
    return RoundToInt(((*this)[id].CurrentSpeed() - _before.at(id).meter) * 100 / (*this)[id].MaxSpeed());
  }
  // The effects that the player sees on a combatant, with the turns that are left.
  std::string Effects(const std::string& id) {
    std::string effects;
    for (const StatusEffectSnapshot& effect : (*this)[id].GetStatusEffectList()) {
      if (!effects.empty()) effects += ", ";
      effects += Text(effect.Name) +
                 (effect.LifecycleType == "TickLifecycle" ? " " + std::to_string(effect.LifecycleTicks) : "");
    }
    return effects;
  }
  int32_t Cooldown(const std::string& move) {
    return (*this)[move.substr(0, move.find('_'))].GetMoveById(move)->CurrentCooldown();
  }

  void Restore(const std::string& id) { (*this)[id].ReceiveHealing(100000, false); }
  void LeaveWith(const std::string& id, int32_t percent) {
    (*this)[id].ReceiveDamage(
        (*this)[id].CurrentHealth() - std::max((*this)[id].MaxHealth() * percent / 100, 1), true);
  }
  static std::string Upgraded(const std::string& move, int32_t level) {
    return R"("MoveUpgrades": [{"CommonLevel": )" + std::to_string(level) + R"(, "MoveId": ")" + move +
           "\"}]";
  }
  std::string Text(std::string_view id) {
    if (_texts.IsNull()) _texts = Json::Parser::Parse(files["Text_English"]);
    return _texts[id].Text();
  }

 private:
  struct Before {
    int32_t health;
    float meter;
  };
  std::map<std::string, Before> _before;
  Json::Value _texts;
};
