#include <random>

#include "game/cellar/Files.h"
#include "game/combat/rules/MoveData.h"
#include "json/Writer.h"
#include "tests/game/combat/Fixtures.h"

namespace {

// Damages a JSON tree in random places, with nonsense or with parts from elsewhere in the same tree.
class Spoiler {
 public:
  explicit Spoiler(std::mt19937& random) : _random(random) {}

  Json::Value Spoil(const Json::Value& sound, size_t oneIn) {
    const Json::Value root = Json::Factory::Clone(sound);
    _places.clear();
    Collect(root);
    for (size_t i = 0; i <= _places.size() / oneIn; ++i) Change(Any(_places));
    return root;
  }

 private:
  struct Place {
    Json::Value object;
    std::string key;
    Json::Value value;  // the original one
  };

  template <class List>
  const std::ranges::range_value_t<List>& Any(const List& list) {
    return list[_random() % std::size(list)];
  }

  void Collect(const Json::Value& value) {
    for (const Json::Value element : value.Elements()) Collect(element);
    for (const auto [key, member] : value.Members()) {
      _places.push_back({value, std::string(key), member});
      Collect(member);
    }
  }

  void Change(const Place& place) {
    constexpr const char* nonsense[] = {
        "null",    "true",    "0",        "-1",        "1",          "2147483647",   "-2147483648",
        "3e38",    "-3e38",   "1e-30",    "[]",        "{}",         "[null]",       R"("")",
        R"("99")", R"("-7")", R"("All")", R"("None")", R"("Death")", R"("EndTurn")", R"("PreDeath")"};
    const Place* other = &Any(_places);
    switch (_random() % 5) {
      case 0:
        place.object.Remove(place.key);
        return;
      case 1:
        return place.object.SetItem(place.key, Json::Parser::Parse(Any(nonsense)));
      case 2:
        return place.object.SetItem(other->key, Json::Factory::Clone(other->value));
      default:
        for (int tries = 0; tries < 200 && other->key != place.key; ++tries) other = &Any(_places);
        place.object.SetItem(place.key, Json::Factory::Clone(other->value));
    }
  }

  std::mt19937& _random;
  std::vector<Place> _places;
};

class WrongRecordsTest : public BattleTest {
 protected:
  // A battle may be endless or get stuck. But a combatant without health must die within a few turns.
  void Fight(int turns) {
    std::map<const CombatantInstance*, int> dyingFor;
    try {
      while (turns-- > 0 && fight->PlayTurn()) {
        for (const CombatantInstance* each : Everybody()) {
          dyingFor[each] = each->IsDead() && !each->IsFullyDead() ? dyingFor[each] + 1 : 0;
          ASSERT_LT(dyingFor[each], 4) << each->Id() << " neither lives nor dies";
        }
      }
    } catch (const std::runtime_error& error) {
      EXPECT_STREQ(error.what(), "Nobody can act any more");
      for (const CombatantInstance* each : Everybody())
        EXPECT_EQ(each->IsDead(), each->IsFullyDead()) << each->Id() << " holds the battle up";
    }
    EXPECT_NO_THROW(Json::Parser::Parse(Json::Writer::Write(model->BattleResults()->Store())));
  }
};

// Try other damage with --gtest_random_seed=N, preferably with the sanitizers.
TEST_F(WrongRecordsTest, NoSpoiledRecordBreaksABattle) {
  LoadWorld();
  const Json::Value moves = Json::Compiler::Parse(files[Files::moveDataFile]);
  const Json::Value stats = Json::Parser::Parse(files[Files::heroStatsFile]);
  const std::vector<std::string> people = stats.MemberNames();
  TestFiles spoiled;
  spoiled[Files::aiProfileFile] = files[Files::aiProfileFile];
  std::mt19937 random(GTEST_FLAG_GET(random_seed));
  Spoiler spoiler(random);
  for (int round = 0; round < 20; ++round) {
    spoiled[Files::moveDataFile] = Json::Compiler::Compile(spoiler.Spoil(moves, round % 2 ? 8 : 40));
    spoiled[Files::heroStatsFile] = Json::Writer::Write(spoiler.Spoil(stats, 100), false);
    progression.ReloadData(spoiled.Loader());
    for (const auto& move : progression.MoveData().Moves()) move->Validate(true);
    for (int fights = 0; fights < 10; ++fights) {
      SCOPED_TRACE("round " + std::to_string(round) + ", fight " + std::to_string(fights));
      std::array<std::vector<std::string>, 3> teams;
      for (auto& team : teams)
        std::generate_n(std::back_inserter(team), 4, [&] { return people[random() % people.size()]; });
      const Json::Value record =
          spoiler.Spoil(Battle(teams[0], {teams[1], teams[2]},
                               R"("AttackerSuperteam": {"Heroes": [")" + teams[0][0] + R"("]},
          "AttackerCharacterStatus": {")" +
                                   teams[0][1] + R"(": {"health": 200, "shields": 9, "speed": 600}})")
                            ->Save(),
                        60);
      const auto next = std::make_shared<BattleInstance>(record, design,
                                                         CharacterControllerType::PlayerAICharacterController,
                                                         CharacterControllerType::AICharacterControllerV2);
      if (!ArenaManager::ObjectionTo(*next).empty()) continue;
      Begin(next);
      Fight(80);
    }
  }
}

TEST_F(WrongRecordsTest, WhatFeedsOnItselfComesToAnEnd) {
  const std::string self = R"("TargetType": "TargetSelf", "AlwaysHit": true, "ExecutionChance": 100)";
  Hero("echo");
  Move(
      "echo", "again", "",
      self +
          R"(, "Type": "QueueMoveCombatAbility", "QueuedExecutionPhase": "EndTurn", "IgnoreCooldown": true)");
  Hero("mould");
  Move("mould", "grow", R"("ExecutionType": "BeginTurn", "InstigatorType": "All")",
       self + R"(, "Type": "ApplyMoveCombatAbility", "MoveId": "grow")");
  Hero("mirror");
  Move(
      "mirror", "double", "",
      self +
          R"(, "Type": "ApplyModifierAbility", "Modifier": {"Type": "StatModifier", "DisplayStatusEffectIcon": true},
       "Abilities": [{"Type": "CopyModifierAbility", "AmountToCopy": 1000000, "ApplyTo": "TargetSelf", )" +
          self + "}]");
  Hero("phoenix", R"("StrBase": 1000)");
  Move("phoenix", "strike");
  Move(
      "phoenix", "rise", R"("Pre-DeathAbility": true, "ExecutionType": "PreDeath", "Cooldown": -1)",
      self +
          R"(, "Type": "HealCombatAbility", "Abilities": [{"Type": "DamageCombatAbility", "TargetType": "EnemyAOE",
       "AlwaysHit": true, "ExecutionChance": 100, "StatModifier": "HP", "StatValue": 100}])");
  Load();
  for (const char* hero : {"echo", "mould", "mirror", "phoenix"}) {
    Begin({hero}, {hero});
    Turns(40);
    EXPECT_GT(fight->Turns(), 0) << hero;
    EXPECT_LE((*this)[hero].AppliedMoveList().size() + (*this)[hero].ModifierList().size(), 256) << hero;
  }
}

}  // namespace
