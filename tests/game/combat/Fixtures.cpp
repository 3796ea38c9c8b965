#include "tests/game/combat/Fixtures.h"

#include "engine/base/Random.h"
#include "game/cellar/Files.h"
#include "json/Writer.h"

namespace {

// Members replace the defaults of the same name.
Json::Value Record(const std::string& defaults, const std::string& members) {
  return Json::Parser::Parse("{" + defaults + (members.empty() ? "" : ", " + members) + "}");
}

std::string Quoted(const std::string& text) {
  return "\"" + text + "\"";
}

}  // namespace

void BattleTest::Hero(const std::string& id, const std::string& stats, const std::string& record) {
  _characters.SetItem(id, Record(R"("class": "Hero", "damageType": "DamageTypeA", "AIProfile": "plain",
                                    "synergies": [)" +
                                     Quoted(id) + "]",
                                 record));
  _stats.SetItem(
      id, Json::Value::Array({Record(
              R"("MaxLevel": 60, "StrBase": 10, "AgiBase": 10, "StaBase": 100, "IntBase": 10, "HpMod": 10,
                            "SpeedBase": 100, "DRModBase": 1, "ResModBase": 1, "HitChanceModBase": 100,
                            "HealModBase": 1, "CritDmgBase": 1)",
              stats)}));
}

void BattleTest::Move(const std::string& hero, const std::string& id, const std::string& move,
                      const std::string& ability) {
  const Json::Value record =
      Record(R"("AbilityType": "Basic", "ExecutionType": "Selected", "InstigatorType": "Self",
                "StatusEffectTag": "None", "ChoreographyId": "blow", "Id": )" +
                 Quoted(id) + ", \"Synergy\": " + Quoted(hero),
             move);
  if (!record.Has("Abilities")) {
    record.SetItem("Abilities",
                   Json::Value::Array({Record(
                       R"("Type": "DamageCombatAbility", "TargetType": "EnemySingle", "AlwaysHit": true,
                                       "HitChance": 100, "ExecutionChance": 100, "ScoringType": "Flat",
                                       "StatValue": 10, "StatModifier": "AtkMod")",
                       ability)}));
  }
  _moves.Append(record);
  _armed.insert(hero);
}

void BattleTest::Load() {
  for (const std::string& hero : _characters.MemberNames()) {
    if (!_armed.contains(hero)) Move(hero, "strike_" + hero);
  }
  files.AddCompiled(Files::protoDBFile,
                    Json::Writer::Write(Json::Value::Object({{"Character", _characters}})));
  protoDB.Load(files.Loader(), Files::protoDBFile, {});
  files[Files::heroStatsFile] = Json::Writer::Write(_stats);
  files[Files::aiProfileFile] = R"({"plain": [[1]]})";
  files.AddCompiled(Files::moveDataFile, Json::Writer::Write(_moves));
  progression.ReloadData(files.Loader());
}

void BattleTest::LoadWorld() {
  files.AddWorld();
  protoDB.Load(files.Loader(), Files::protoDBFile, {});
  progression.ReloadData(files.Loader());
  aiTuning.ReloadData(files.Loader());
  config.ParseFromJson(Json::Parser::ParseFile("content/streaming/GlobalConfig.txt"));
}

std::shared_ptr<BattleInstance> BattleTest::Battle(const std::vector<std::string>& attackers,
                                                   const std::vector<std::vector<std::string>>& waves,
                                                   const std::string& members) {
  std::map<std::string, int> seen;
  const auto character = [&](const std::string& hero) {
    const int count = ++seen[hero];
    return Json::Value::Object({{"ID", count == 1 ? hero : hero + std::to_string(count)}, {"ProtoID", hero}});
  };
  const Json::Value record = Record(R"("ID": "test")", members);
  const Json::Value team = Json::Value::Array();
  for (const std::string& hero : attackers) team.Append(character(hero));
  record.SetItem("AttackerCharacters", team);

  const Json::Value defenders = Json::Value::Array();
  const Json::Value encounters = Json::Value::Array();
  for (const auto& wave : waves) {
    const Json::Value slots = Json::Value::Array();
    for (const std::string& hero : wave) {
      defenders.Append(character(hero));
      slots.Append(Json::Value::Object(
          {{"CharacterID", defenders[defenders.Size() - 1]["ID"]}, {"SlotID", slots.Size() + 1}}));
    }
    encounters.Append(Json::Value::Object({{"Defenders", slots}}));
  }
  record.SetItem("DefenderCharacterData", defenders);
  record.SetItem("Encounters", encounters);
  return std::make_shared<BattleInstance>(record, design,
                                          CharacterControllerType::PlayerAICharacterController,
                                          CharacterControllerType::AICharacterController);
}

void BattleTest::Begin(const std::vector<std::string>& attackers, const std::vector<std::string>& defenders,
                       const std::string& members) {
  Begin(Battle(attackers, {defenders}, members));
}

void BattleTest::Begin(std::shared_ptr<BattleInstance> next) {
  fight.reset();
  used.clear();
  events.Update(nullptr);
  battle = std::move(next);
  config.battleRandomSeed = 7;
  Random::SetSeed(7);
  model = std::make_unique<BattleModel>(BattleServices{design, aiTuning, events});
  fight = std::make_unique<HeadlessBattle>(*model, *battle);
}

std::string BattleTest::Turns(int count) {
  std::string who;
  while (count-- > 0 && fight->PlayTurn()) who += (who.empty() ? "" : " ") + fight->Combatant().Id();
  return who;
}

std::shared_ptr<MoveHistory> BattleTest::Use(const std::string& actor, const std::string& move,
                                             const std::string& target, MoveExecutionType event) {
  const CombatantList everybody = Everybody();
  MoveExecutionInfo execInfo;
  execInfo.Setup((*this)[actor], &everybody, &(*this)[target], &used, event);
  return (*this)[actor].GetMoveById(move)->TryExecute(execInfo);
}

void BattleTest::Rig(int32_t roll) {
  model->SetRandomNumberGenerator(
      RandomNumberGeneratorFactory::CreateRandomNumberGenerator(RandomNumberGeneratorType::Static));
  model->Random().SetSeed(roll);
}

CombatantList BattleTest::Everybody() const {
  CombatantList everybody;
  model->GetCurrentCombatants(everybody);
  return everybody;
}

std::shared_ptr<CharacterModifier> BattleTest::Apply(const std::string& id, const std::string& modifier,
                                                     const std::string& lifecycle) {
  DataReading reading;
  const auto lasts = LifecycleFactory::Load(Json::Parser::Parse(lifecycle), reading);
  return (*this)[id].AddModifier(ModifierFactory::LoadModifier(Json::Parser::Parse(modifier)), lasts,
                                 lasts->GenerateInstance(nullptr));
}
