#include "game/profile/BattleSpecialConditionsData.h"

#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/CharacterInstance.h"
#include "tests/game/data/Fixtures.h"

namespace {

class GameConditionTest : public DataTest, public PlayerRecord {
 protected:
  GameConditionTest() {
    files.AddCompiled("ProtoDB", R"({"Character": {
      "vesper": {"class": "Striker", "damageType": "DamageTypeC", "tags": ["Flying"]},
      "brom": {"class": "Bruiser", "damageType": "DamageTypeB"}}})");
    files["HeroStats"] = R"({"vesper": [{}, {}, {}, {}], "brom": [{}, {}, {}, {}]})";
    protoDB.Load(files.Loader(), "ProtoDB", nullptr);
    progression.ReloadData(files.Loader());
    problems.clear();
  }
  int32_t PlayerLevel() const override { return 12; }
  bool IsBattleComplete(const std::string& battle) const override { return battle == "won"; }
  std::optional<MissionState> StateOfMission(const std::string& mission) const override {
    if (mission == "none") return std::nullopt;
    return mission == "done" ? MissionState::Collectable : MissionState::Active;
  }

  std::shared_ptr<CharacterInstance> Hero(const std::string& id, int32_t level, int32_t rank = 1) const {
    return std::make_shared<CharacterInstance>(
        design, Json::Value::Object({{"ID", id}, {"ProtoID", id}, {"Level", level}, {"Rank", rank}}));
  }
  std::shared_ptr<const GameCondition> Read(const std::string& type, const std::string& value,
                                            const std::string& operation) const {
    const std::string record =
        R"({"Type": ")" + type + R"(", "Value": )" + value + R"(, "Operator": )" + operation + "}";
    return GameConditionFactory::LoadGameCondition(Json::Parser::Parse(record));
  }

  ProtoDBManager protoDB;
  ProgressionDataManager progression;
  GlobalConfigManager config;
  const DesignData design{protoDB, progression, config};
};

TEST_F(GameConditionTest, TeamsMeetRequirementsAndKeepToRestrictions) {
  const GameCondition::Team team{Hero("vesper", 30, 2), Hero("brom", 29, 3)}, nobody;
  const struct {
    const char *type, *value, *operation;
    bool required, restricted, emptyTeam;
  } cases[] = {
      {"CharacterLevelCondition", "29", "\"HigherOrEqual\"", true, true, true},
      {"CharacterLevelCondition", "30", "\"HigherOrEqual\"", false, true, true},
      {"CharacterRankCondition", "3", "\"Higher\"", false, false, true},
      {"CharacterAffinityCondition", "\"DamageTypeB\"", "\"Equal\"", false, true, true},
      {"CharacterAffinityCondition", "\"DamageTypeA\"", "\"NotEqual\"", true, true, true},
      {"CharacterAffinityCondition", "\"DamageTypeB\"", "\"Higher\"", false, false, true},
      {"CharacterTagCondition", "\"Flying\"", "\"Equal\"", false, true, true},
      {"CharacterProtoIdCondition", "\"brom\"", "null", true, true, false},
      {"CharactersInTeamCondition", "2", "\"LowerOrEqual\"", true, true, true},
      {"CharactersInTeamCondition", "2", "\"lower\"", false, false, false},
      {"PlayerLevelCondition", "12", "\"Higher\"", false, false, false},
      {"BattleCompletedCondition", "\"won\"", "true", true, true, true},
      {"BattleCompletedCondition", "\"won\"", "false", false, false, false},
      {"MissionCompletedCondition", "\"done\"", "true", true, true, true},
      {"MissionCompletedCondition", "\"begun\"", "false", true, true, true},
      {"MissionCompletedCondition", "\"none\"", "true", false, false, false},
      {"MissionCompletedCondition", "\"none\"", "false", false, false, false},
  };
  for (const auto& [type, value, operation, required, restricted, emptyTeam] : cases) {
    SCOPED_TRACE(std::string(type) + " " + value + " " + operation);
    const auto condition = Read(type, value, operation);
    EXPECT_EQ(condition->Evaluate(*this, team, EvaluationSemanticType::Requirement), required);
    EXPECT_EQ(condition->Evaluate(*this, team, EvaluationSemanticType::Restriction), restricted);
    EXPECT_EQ(condition->Evaluate(*this, nobody, EvaluationSemanticType::Requirement), emptyTeam);
  }
}

TEST_F(GameConditionTest, HeroesAreKeptAwayOneByOne) {
  const auto vesper = Hero("vesper", 30), brom = Hero("brom", 5);
  const struct {
    const char *type, *value, *operation;
    bool required, restricted;  // for Vesper
  } cases[] = {
      {"CharacterLevelCondition", "10", "\"Higher\"", true, true},
      {"CharacterTagCondition", "\"Flying\"", "\"NotEqual\"", false, false},
      {"CharacterProtoIdCondition", "\"vesper\"", "null", true, true},
      {"CharacterProtoIdCondition", "\"brom\"", "null", true, false},
      {"PlayerLevelCondition", "99", "\"Higher\"", true, false},
  };
  for (const auto& [type, value, operation, required, restricted] : cases) {
    const auto condition = Read(type, value, operation);
    EXPECT_EQ(condition->Filter(*vesper, EvaluationSemanticType::Requirement), required) << type;
    EXPECT_EQ(condition->Filter(*vesper, EvaluationSemanticType::Restriction), restricted) << type;
  }
}

TEST_F(GameConditionTest, WhatNamesNoKindIsLeftOut) {
  BattleSpecialConditionsData table;
  table.ReloadData(Json::Parser::Parse(R"({"b": {"Requirements": [
    {"Type": "PlayerLevelCondition", "Value": 3}, {"Type": "playerLevelCondition"}, {}, {"Type": "CharacterRankCondition"}]}})"));
  const auto conditions = table.GetBattleSpecialConditions("b");
  EXPECT_EQ(conditions->Requirements.size(), 2u);
  EXPECT_TRUE(conditions->Restrictions.empty());
  EXPECT_FALSE(table.GetBattleSpecialConditions("B"));
}

}  // namespace
