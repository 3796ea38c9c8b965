#include "engine/content/FileSet.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tests/engine/Fixtures.h"
#include "tools/pack/Data.h"

namespace {

namespace fs = std::filesystem;

// The game's own content, with one mistake in it, packed and checked by the real tools.
class DataToolsTest : public testing::Test {
 protected:
  DataToolsTest() { fs::copy("content", folder.Path() + "/content", fs::copy_options::recursive); }

  // What the tools say about the content; "" if all is well.
  std::string Complaints() const {
    const std::string tools = fs::read_symlink("/proc/self/exe").parent_path();
    const std::string folders = " '" + folder.Path() + "/content' '" + folder.Path() + "/package' ";
    const std::string complaints = folder.Path() + "/complaints";
    const int result = std::system(("(" + tools + "/pack" + folders + " > /dev/null && " + tools + "/check" +
                                    folders + ") 2> '" + complaints + "'")
                                       .c_str());
    const std::string said = ReadFile(complaints).value_or("");
    EXPECT_EQ(result == 0, said.empty()) << said;
    return said;
  }

  const TemporaryFolder folder;
};

TEST_F(DataToolsTest, MistakesAreNamedWithTheirFileAndPlace) {
  ASSERT_EQ(Complaints(), "");
  const struct {
    const char *file, *right, *wrong, *complaint;
  } mistakes[] = {
      {"people/ashka.json", "\"Striker\"", "\"Dancer\"", "people/ashka.json: there is no class \"Dancer\""},
      {"people/ashka.json", "\"gear_feather\"", "\"gear_fether\"", "there is no Gear \"gear_fether\""},
      {"chapters/1.json", "\"arena_terrace\"", "\"arena_terace\"",
       "chapters/1.json: ScriptedBattle/battle_1_1/Arena: there is no Arena \"arena_terace\""},
      {"texts/people.json", "\"ashka_name\"", "\"ashka_nam\"",
       "people/ashka.json: Character/ashka/name: there is no text \"ashka_name\""},
      {"people/ashka.json", "\"DamageCombatAbility\"", "\"Damage\"",
       "people/ashka.json: ashka_quick_step/Abilities/0: \"Damage\" is no CombatAbility"},
      {"records/arenas.json", "\"ArenaTerrace\"", "\"ArenaTerace\"", "there is no asset \"ArenaTerace\""},
      {"records/arenas.json", "\"EngagementRadius\": 2", "\"EngagementRadius\": \"far\"",
       "EngagementRadius: a whole number is expected"},
      {"records/loot.json", "\"RollCount\"", "\"Rolls\"", "LootTablePrototype has no field \"Rolls\""},
      {"records/arena.json", ", \"arenaType\": \"Blitz\"", "",
       "records/arena.json: PvPEventData/pvpevent_arena: The tournament pvpevent_arena has no arenaType"},
      {"records/events.json", "\"Dependencies\": []", "\"Dependencies\": [\"node2\"]",
       "records/events.json: Map/proto_map_lanternfair: node1 never opens"},
      {"records/synergies.json", "\"makers\"", "\"Makers\"", "Synergy/Makers: ids have no capital letters"},
      {"rules/company.json", "\"pell\"", "\"pel\"",
       "rules/company.json: OwnableCharacters/3: there is no Character \"pel\""},
      {"StoreOffers.json", "\"shard_vesh\"", "\"shard_vash\"",
       "StoreOffers.json: 3/Rewards/0: there is no Shard \"shard_vash\""},
      {"texts/Text_English.json", "\"tf_poor_connection\"", "\"tf_weak_connection\"",
       "/text: there is no text \"tf_poor_connection\""},
      {"Bonds.json", "[", "[]", "Bonds.json:2: End of file not found."},
  };
  for (const auto& [file, right, wrong, complaint] : mistakes) {
    const std::string path = folder.Path() + "/content/data/" + file;
    const std::string sound = ReadFile(path).value();
    std::string broken = sound;
    broken.replace(broken.find(right), std::strlen(right), wrong);
    WriteFile(path, broken);
    EXPECT_NE(Complaints().find(complaint), std::string::npos) << complaint;
    WriteFile(path, sound);
  }
}

TEST(DataText, ReadsBackAsItWasWritten) {
  const std::string table = R"({"a\"b":[1,1.0,0.25,1E-05,null,true],"path":"C:\\new\u000a"})";
  EXPECT_EQ(DataText(Json::Parser::Parse(table)), table);
}

}  // namespace
