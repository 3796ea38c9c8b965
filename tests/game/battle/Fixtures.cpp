#include "tests/game/battle/Fixtures.h"

#include "game/battle/TurnBasedCombatState.h"
#include "game/profile/SuperteamManager.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"

std::string FightTest::State() {
  const Ref<IGameState> state = App().GetGameStateManager().GetCurrentState();
  return state ? state->Name() : "";
}

void FightTest::Turns::Listen() {
  if (!OstrelApp::Instance()) return;
  for (const std::string_view name :
       {BattleWords::ShouldSelectAbilityEvent.name, BattleWords::ClearSelectedTargetEvent.name,
        BattleWords::CombatantBeginsTurnEventName.name, BattleWords::CombatFinishEvent.name})
    App().GetEventManager().AddListener(this, name);
}

bool FightTest::Turns::HandleEvent(const IEvent& event) {
  const auto* combatant = event.Read(BattleWords::ShouldSelectAbilityEvent);
  asked = combatant ? *combatant : nullptr;
  return false;
}

// Listens in every frame, since on a busy machine the first turn may begin before the test waits for it.
void FightTest::Step(float seconds) {
  _turns.Listen();
  HubTest::Step(seconds);
}

void FightTest::Await(const std::string& what, const std::function<bool()>& condition) {
  constexpr float frame = 0.05f, patience = 1800;
  for (float time = 0; !condition(); time += frame) {
    if (time > patience || (!problems.empty() && time > 10))
      throw std::runtime_error("In \"" + State() + "\" this does not come: " + what);
    if (App().GetCutsceneManager().CurrentCutscene())
      App().GetEventManager().QueueEvent(CutsceneManager::DismissCutsceneEventName);  // as its button would
    Step(frame);
  }
}

// --- into the battle

void FightTest::StartBattle(const std::string& id, const std::vector<std::string>& heroes) {
  SuperteamManager& teams = App().GetProfile().SuperteamManager();
  teams.UpdateLocalCopy();
  if (!heroes.empty()) {
    std::vector<std::string> ids;
    for (const std::string& hero : heroes)
      ids.push_back(App().GetProfile().CharacterManager().GetCharacterByProtoId(hero)->ID());
    teams.GetSuperteamInstanceByIndex(0)->SetCharacters(ids);
    teams.UpdateSuperteams();
  }
  if (!Outposts().StartPvEFight(id, 0)) throw std::runtime_error("The game does not start " + id);
}

void FightTest::EnterBattle(const std::string& id, const std::vector<std::string>& heroes) {
  StartBattle(id, heroes);
  Await("the server's answer", [] { return !App().IsBusyConnecting(); });
  if (!Outposts().CurrentBattleInstance)
    throw std::runtime_error("The server does not start " + id + ": " + AskWhyNot(id));
  AwaitBattle();
}

// Sends the request again. Nothing has changed since the first time, so the server gives the same reason.
std::string FightTest::AskWhyNot(const std::string& id) {
  std::string reason;
  const auto hear = [&reason](const Json::Value& refusal) { reason = refusal["error"].Text(); };
  const Json::Value body = Json::Value::Object({{"scriptedBattleID", id}, {"superteamIndex", 0}});
  App().GetProfile().SendProfileTransaction(OutpostManager::ServerBattleController, "StartPvEBattle", body,
                                            hear, hear);
  Await("the server's reason", [] { return !App().IsBusyConnecting(); });
  return reason;
}

void FightTest::AwaitBattle() {
  _turns.Listen();
  Await("the battle", [] { return State() == TurnBasedCombatState::StateKey; });
  AwaitChoice();
}

void FightTest::AwaitChoice() {
  Await("the player's turn", [this] { return Chooser() || State() != TurnBasedCombatState::StateKey; });
}

// --- out of the battle

void FightTest::FightOnAuto() {
  App().GetEventManager().TriggerEvent(BattleWords::ChangeAutoModeEvent, true);
  AwaitEnd();
}

void FightTest::Win(const std::function<bool()>& orUntil) {
  App().GetEventManager().TriggerEvent(BattleWords::ChangeAutoModeEvent, true);
  Await("the victory", [&] {
    if (State() != TurnBasedCombatState::StateKey || orUntil()) return true;
    CombatantList everybody;
    Model().GetCurrentCombatants(everybody);
    for (CombatantInstance* enemy : everybody) {
      if (enemy->IsUserTeam()) continue;
      enemy->ClearSpeed();
      if (enemy->CurrentHealth() > 1) enemy->ReceiveDamage(enemy->CurrentHealth() - 1, true);
    }
    return false;
  });
}

void FightTest::Lose() {
  App().GetEventManager().TriggerEvent(BattleWords::TriggerRecallEvent, BattleWords::AttackerFactionID);
  AwaitEnd();
}

void FightTest::AwaitEnd() {
  Await("the end of the battle", [] { return State() != TurnBasedCombatState::StateKey; });
}

void FightTest::ReturnToHub() {
  if (!Hub() && !App().GetNextTransition()) App().SwitchToState(std::string(SkyholmState::StateKey));
  Await("the hub", [] { return Hub() != nullptr; });
  Settle();
}
