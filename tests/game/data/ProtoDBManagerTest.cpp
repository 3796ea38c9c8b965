#include "game/data/records/ProtoDBManager.h"

#include "game/data/records/CharacterPrototype.h"
#include "game/data/records/CombatantPrototype.h"
#include "tests/game/data/Fixtures.h"

namespace {

constexpr const char* database = R"({
  "Combatant": {"cloudborn": {"AggroRadius": 4}, "gone": null},
  "Weather": {"storm": {"Wind": 9}},
  "Character": {
    "vesper": {"class": "Striker", "damageType": "DamageTypeB", "characterType": "HERO",
               "shardProtoId": "Shard_Vesper", "synergies": ["Vesper"], "supportedAbilities": ["A_One", "b"],
               "tintRed": 0, "tintGreen": 51, "tintBlue": 255},
    "nobody": {"class": "striker", "damageType": "DamageTypeB"}}})";

class ProtoDBManagerTest : public DataTest {
 protected:
  std::string Load(bool allowLists = false) {
    std::string error = "not called";
    protoDB.Load(files.Loader(), "ProtoDB", Action<const std::string&>([&](const std::string& text) {
                   EXPECT_FALSE(protoDB.IsLoaded());
                   error = text;
                 }),
                 allowLists, Action<>([&] { failures += error == "not called"; }));
    return error;
  }
  ProtoDBManager protoDB;
  int failures = 0;
};

TEST_F(ProtoDBManagerTest, BuildsARecordOnceWhenItIsFirstLookedUp) {
  files.AddCompiled("ProtoDB", database);
  EXPECT_EQ(Load(), "");
  EXPECT_TRUE(protoDB.IsLoaded());
  const auto vesper = protoDB.GetPrototype<CharacterPrototype>("VESPER");
  ASSERT_TRUE(vesper);
  EXPECT_EQ(vesper, protoDB.GetPrototype<CharacterPrototype>("vesper"));
  EXPECT_EQ(vesper->ProtoID, "vesper");
  EXPECT_EQ(vesper->characterClass, BattleWords::CombatantType::Striker);
  EXPECT_EQ(vesper->CharacterType(), CharacterPrototype::Type::HERO);
  EXPECT_EQ(vesper->shardProtoId, "shard_vesper");
  EXPECT_EQ(vesper->supportedAbilities.at(0), "a_one");
  EXPECT_EQ(vesper->statusOverrideColor(), (Color{0, 0.2f, 1}));
  EXPECT_TRUE(vesper->HasSynergyTag("Vesper"));
  EXPECT_FALSE(vesper->HasSynergyTag("vesper"));

  EXPECT_FALSE(protoDB.GetPrototype<CharacterPrototype>("unknown"));
  EXPECT_FALSE(protoDB.GetPrototype<CombatantPrototype>("gone"));
  EXPECT_FALSE(protoDB.GetPrototype<CombatantPrototype>("Weather", "storm"));
  EXPECT_FALSE(protoDB.GetPrototype<CharacterPrototype>("Combatant", "cloudborn")) << "of another class";
  EXPECT_EQ(protoDB.GetPrototype<CombatantPrototype>("cloudborn")->AggroRadius, 4);
  EXPECT_THROW(protoDB.GetPrototype<CharacterPrototype>("nobody"), std::invalid_argument);

  EXPECT_EQ(Load(), "");
  EXPECT_NE(vesper, protoDB.GetPrototype<CharacterPrototype>("vesper")) << "loading drops what was built";
}

TEST_F(ProtoDBManagerTest, ListsRecordsOnlyWhereThatIsAllowed) {
  files.AddCompiled("ProtoDB", database);
  Load();
  EXPECT_TRUE(protoDB.GetAllProtoIDs().empty());
  EXPECT_TRUE(protoDB.GetAllPrototypesForCategory<CombatantPrototype>().empty());
  EXPECT_EQ(problems.size(), 2u);
  Load(true);
  EXPECT_EQ(protoDB.GetAllProtoIDs().size(), 4u);
  EXPECT_TRUE(protoDB.GetAllProtoIDsForCategory("Weather").empty());
  EXPECT_EQ(protoDB.GetAllPrototypesForCategory<CombatantPrototype>().size(), 2u);
}

TEST_F(ProtoDBManagerTest, SaysWhenTheDatabaseIsMissingOrDamaged) {
  EXPECT_EQ(Load(), "Unable to load ProtoDB asset");
  EXPECT_TRUE(protoDB.IsLoaded());
  files.AddCompiled("ProtoDB", database);
  files["ProtoDB"].back() ^= 1;
  EXPECT_EQ(Load(), "Unable to parse ProtoDB asset");
  EXPECT_EQ(failures, 2);
  EXPECT_FALSE(protoDB.GetPrototype<CharacterPrototype>("vesper"));
}

TEST_F(ProtoDBManagerTest, RefusesASecondLoadWhileOneIsUnderWay) {
  Action<const DataFile&> answer;
  const DataLoader slow = [&](const std::string&, Action<const DataFile&> loaded) { answer = loaded; };
  int loaded = 0;
  const Action<const std::string&> count([&](const std::string&) { ++loaded; });
  protoDB.Load(slow, "ProtoDB", count);
  protoDB.Load(slow, "ProtoDB", count);
  EXPECT_EQ(problems.size(), 1u);
  answer(DataFile{});
  EXPECT_EQ(loaded, 1);
}

}  // namespace
