#include "tools/look/Rehearsal.h"

#include "game/battle/OutpostManager.h"
#include "game/battle/TurnBasedCombatReadyState.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/view/BattleManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/profile/Profile.h"

namespace {

using Json::Value;

constexpr int32_t teamSize = 4;

Value Characters(const std::vector<std::string>& people, const std::string& idBegins) {
  const Value characters = Value::Array();
  for (const std::string& person : people) {
    characters.Append(Value::Object({{"ID", idBegins + std::to_string(characters.Size() + 1)},
                                     {"ProtoID", person},
                                     {"Rank", 1},
                                     {"Level", 10},
                                     {"StaminaMod", 20.0f}}));
  }
  return characters;
}

std::shared_ptr<BattleInstance> BattleOf(const Rehearsal::Cast& cast, const DesignData& design) {
  const auto player = CharacterControllerType::PlayerCharacterController;
  const auto battle = BattleInstance::CreateFakeBattleFromScriptedBattle(Characters(cast.attackers, "a"),
                                                                         player, player, cast.battle, design);
  const BattleInstance others(Value::Object({{"DefenderCharacterData", Characters(cast.defenders, "d")}}),
                              design, player, player);
  battle->DefenderCharacterData = others.DefenderCharacterData;
  battle->DefenderSuperteamData = {};
  battle->Encounters = {EncounterLayoutData()};
  auto& slots = battle->Encounters.front().Defenders;
  for (int32_t slot = teamSize; const auto& defender : others.DefenderCharacterData)
    slots.emplace_back(defender->ID()).SlotID = slot++;
  return battle;
}

std::pair<CombatantInstance*, std::shared_ptr<MoveInstance>> OwnerOf(const std::string& moveId) {
  CombatantList everybody;
  Rehearsal::Model().GetCurrentCombatants(everybody);
  for (CombatantInstance* combatant : everybody) {
    for (const auto& move : combatant->MoveList()) {
      if (move->MoveData()->Id == moveId) return {combatant, move};
    }
  }
  throw std::runtime_error("Nobody here has the move " + moveId);
}

void Execute(MoveInstance& move, CombatantInstance& actor, CombatantInstance& target) {
  CombatantList everybody;
  Rehearsal::Model().GetCurrentCombatants(everybody);
  MoveExecutionInfo circumstances;
  circumstances.Setup(actor, &everybody, &target, nullptr, MoveExecutionType::Selected, true);
  const std::shared_ptr<MoveHistory> history = move.Execute(circumstances);
  if (!history) throw std::runtime_error(move.MoveData()->Id + " does nothing here");
  CombatUtils::AddCombatantSnapshotsToHistory(*history, everybody, false);
  Rehearsal::Model().QueueMoveHistory(history);
}

void Weaken(CombatantInstance& combatant) {
  combatant.ReceiveDamage(combatant.CurrentHealth() - 1, true);
}

}  // namespace

BattleModel& Rehearsal::Model() {
  return *OstrelApp::Instance()->GetBattleManager().BattleModel();
}

std::vector<CombatantInstance*> Rehearsal::Team(bool attackers) {
  CombatantList team;
  Model().GetCurrentCombatants(team);
  std::erase_if(team,
                [=](const CombatantInstance* combatant) { return combatant->IsUserTeam() != attackers; });
  return team;
}

Rehearsal::Cast Rehearsal::CastFor(const std::string& moveId) {
  const std::string owner = moveId.substr(0, moveId.find('_'));
  const ProtoDBManager& records = OstrelApp::Instance()->GetProtoDB();
  const auto person = records.GetPrototype<CharacterPrototype>(owner);
  if (!person) throw std::runtime_error("Nobody has the move " + moveId);

  Cast cast{{"runa", "selwyn", "brannoch", "pell"}, {"husk", "skirl", "mire", "tallow"}};
  std::vector<std::string>& team = person->shardProtoId.empty() ? cast.defenders : cast.attackers;
  std::ranges::replace(team, owner, team.front());
  team.front() = owner;
  return cast;
}

// --- starting the battle

void Rehearsal::Enter(const Cast& cast) {
  OstrelApp& app = *OstrelApp::Instance();
  const auto battle = BattleOf(cast, Model().Design());
  app.GetProfile().OutpostManager().CurrentBattleInstance = battle;
  TurnBasedCombatReadyState::Begin(app, battle);
  Await("the last battle's end", [&] { return !app.GetBattleManager().Sim(); });
  Await("the battle", [&] { return app.GetBattleManager().Sim(); });
  Model().Paused = true;
}

void Rehearsal::Begin(const Cast& cast) {
  Enter(cast);
  Await("the first turn", [] { return Model().LastToAct(); });
  AwaitRest();
}

// --- moves

void Rehearsal::Cue(const std::string& moveId, int32_t place, bool deadly) {
  const auto [actor, move] = OwnerOf(moveId);
  const std::string_view aim = Json::NameOf(move->MoveData()->FirstAbility()->TargetType);
  CombatantList targets = Team(aim.starts_with("Enemy") != actor->IsUserTeam());
  if (aim == "FriendlySingle" || aim == "Teammate") std::erase(targets, actor);
  CombatantInstance& target = aim == "TargetSelf" ? *actor : *targets.at(place);

  if (move->FirstAbilityTargetsDead()) Fell(target);
  for (CombatantInstance* each : targets) {
    if (each->HasHealthLeft()) each->ReceiveHealing(each->MaxHealth(), false);
  }
  if (deadly) Weaken(target);
  Execute(*move, *actor, target);
}

void Rehearsal::Fell(CombatantInstance& victim) {
  CombatantInstance& foe = *Team(!victim.IsUserTeam()).front();
  Await("a fall", [&] {
    if (!IsAtRest()) return false;
    if (victim.IsDead()) return true;
    Weaken(victim);
    Execute(*foe.MoveList().front(), foe, victim);
    return false;
  });
}

bool Rehearsal::IsAtRest() {
  return Model().IsMoveHistoryEmpty() && OstrelApp::Instance()->GetBattleManager().ActiveChoreos() == 0;
}

int32_t Rehearsal::AwaitRest() {
  return Await("the end of the move", &IsAtRest);
}

int32_t Rehearsal::Await(const std::string& what, const std::function<bool()>& condition) {
  constexpr int32_t patience = 20'000;
  int32_t frames = 0;
  for (; !condition(); ++frames) {
    if (frames == patience) throw std::runtime_error("This does not come: " + what);
    _step();
  }
  return frames;
}
