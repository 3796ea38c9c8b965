#include "engine/content/FileSet.h"
#include "json/Compiler.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"

namespace {

namespace fs = std::filesystem;

// Runs the tool `simulate` on a battle with its own heroes and moves.
class SimulateTest : public testing::Test {
 protected:
  SimulateTest() { fs::copy("tests/game/combat/recorded", folder.Path() + "/battle"); }

  // Returns what it prints: the result, or an error message.
  std::string Simulate(const std::string& options) const {
    const std::string tool = fs::read_symlink("/proc/self/exe").parent_path() / "simulate";
    const std::string line = "cd '" + folder.Path() + "' && '" + tool +
                             "' --battle battle/Battle.json --content battle " + options +
                             " > printed 2> errors";
    const int result = std::system(line.c_str());
    const std::string errors = ReadFile(folder.Path() + "/errors").value();
    EXPECT_EQ(result == 0, errors.empty()) << errors;
    return result == 0 ? ReadFile(folder.Path() + "/printed").value() : errors;
  }

  const TemporaryFolder folder;
};

// Every build must give exactly the same log. After a change that is meant to affect battles, check the
// difference and record the battle again (from a build's folder):
// ./simulate --battle RECORDED/Battle.json --content RECORDED --seed 5 --log > RECORDED/Log.txt
TEST_F(SimulateTest, ASeedAlwaysGivesTheRecordedBattle) {
  EXPECT_EQ(Simulate("--seed 5 --log"), ReadFile("tests/game/combat/recorded/Log.txt").value());
}

TEST_F(SimulateTest, TheLogIsPartOfTheOneObjectAndContentMayBeCompiled) {
  const std::string moves = folder.Path() + "/battle/Moves";
  WriteFile(moves + ".bytes", Json::Compiler::Compile(Json::Parser::ParseFile(moves + ".json")));
  fs::remove(moves + ".json");
  const Json::Value printed = Json::Parser::Parse(Simulate("--seed 5 --log"));
  EXPECT_EQ(printed["log"].Size(), printed["turns"].AsInt());
  EXPECT_EQ(printed["turns"].AsInt(),
            Json::Parser::ParseFile("tests/game/combat/recorded/Log.txt")["turns"].AsInt());
}

TEST_F(SimulateTest, ManyBattlesAreCountedTogether) {
  int32_t turns = 0, conquered = 0;
  for (int32_t seed = 5; seed < 9; ++seed) {
    const Json::Value one = Json::Parser::Parse(Simulate("--seed " + std::to_string(seed)));
    turns += one["turns"].AsInt();
    conquered += one["result"]["conquered"].AsBoolean() ? 1 : 0;
  }
  const Json::Value all = Json::Parser::Parse(Simulate("--seed 5 --times 4"));
  EXPECT_EQ(all["battles"].AsInt(), 4);
  EXPECT_EQ(all["conquered"].AsInt(), conquered);
  EXPECT_FLOAT_EQ(all["turns"].AsFloat(), static_cast<float>(turns) / 4);
}

TEST_F(SimulateTest, MistakesAreNamedWithTheirFileAndPlace) {
  const char* id = R"("ID": "recorded")";
  const struct {
    const char *file, *right, *wrong, *complaint;
  } mistakes[] = {
      {"Battle.json", R"("ProtoID": "owl")", R"("ProtoID": "awl")",
       "Battle.json: AttackerCharacters/1: there is no character \"awl\""},
      {"Battle.json", R"("CharacterID": "dark crow")", R"("CharacterID": "crow")",
       "Battle.json: Encounters/0: there is no defender \"crow\""},
      {"Battle.json", R"("Level": 10)", R"("Level": "ten")", "Battle.json: DefenderCharacterData/0/Level: "},
      {"Battle.json", R"("Encounters": [)", R"("Encounters": [[)", "Battle.json: Missing"},
      {"Moves.json", R"("Id": "wolf_bite")", R"("Id": )", "Moves.json: Invalid token at Line 2"},
      {"Moves.json", "DamageCombatAbility", "DamageAbility",
       "Moves.json: 0/Abilities/0: \"DamageAbility\" is no CombatAbility"},
      {"Moves.json", "EnemySingle", "EnemySingel", "Moves.json: 0/Abilities/0/TargetType: "},
      {"Battle.json", R"("ID": "dark hare")", R"("ID": "owl")",
       "Battle.json: DefenderCharacterData/0: the id \"owl\" is taken"},
      {"Battle.json", R"("Level": 43)", R"("Level": 999)",
       "AttackerCharacters/0: at its rank the character's level goes up to 60"},
      {"Battle.json", R"("Level": 43)", R"("Gear": {"hat": 1})",
       "AttackerCharacters/0: there is no gear \"hat\""},
      {"Battle.json", R"("Level": 43)", R"("AIProfileOverride": "shy")", "there is no AI profile \"shy\""},
      {"Battle.json", R"("Level": 43)", R"("AIHeavyAbilityOverride": "aim")", "there is no AIAbility \"aim\""},
      {"Battle.json", R"("Level": 43)", R"("MoveUpgrades": [{"MoveId": "wolf_nip", "CommonLevel": 1}])",
       "there is no move \"wolf_nip\""},
      {"Battle.json", R"("Level": 43)", R"("MoveUpgrades": [{"MoveId": "wolf_bite", "CommonLevel": 99}])",
       "so much cannot be learned of wolf_bite"},
      {"Battle.json", R"(["wolf")", R"(["wulf")",
       "AttackerSuperteam: nobody on this side has the id \"wulf\""},
      {"Battle.json", id, R"("ScriptedBattle": "lost")", "ScriptedBattle: there is no battle \"lost\""},
      {"Battle.json", id, R"("AttackerCharacterStatus": {"wolf": {"health": "lots"}})",
       "AttackerCharacterStatus/wolf/health: "},
      {"Battle.json", id, R"("AttackerCharacterStatus": {"wolf": {"helth": 5}})",
       "wolf: without a \"health\""},
      {"Battle.json", id, R"("DefenderCharacterStatus": {"wolf": 5})",
       "DefenderCharacterStatus: nobody on this side"},
      {"HeroStats.json", R"("wolf")", R"("wulf")",
       "Battle.json: AttackerCharacters/0: the character has no stats"},
  };
  for (const auto& [file, right, wrong, complaint] : mistakes) {
    const std::string path = folder.Path() + "/battle/" + file;
    const std::string sound = ReadFile(path).value();
    std::string broken = sound;
    broken.replace(broken.find(right), std::strlen(right), wrong);
    WriteFile(path, broken);
    const std::string said = Simulate("");
    EXPECT_NE(said.find(complaint), std::string::npos) << complaint << "\n" << said;
    WriteFile(path, sound);
  }
}

}  // namespace
