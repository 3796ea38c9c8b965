#include <regex>

#include "game/combat/rules/MoveData.h"
#include "game/profile/BondManager.h"
#include "tests/game/combat/Fixtures.h"

namespace {

using Names = std::vector<std::string>;

class BondsTest : public BattleTest {
 protected:
  BondManager::Team TeamOf(const Names& heroes, int32_t rank = 0) {
    BondManager::Team team;
    for (const std::string& id : heroes) {
      const Json::Value record = Json::Value::Object({{"ID", id}, {"ProtoID", id}, {"Rank", rank}});
      team.push_back(id.empty() ? nullptr : std::make_shared<CharacterInstance>(design, record));
    }
    return team;
  }

  const BondManager bonds{design};
};

TEST_F(BondsTest, APairKeepsItsBestBondAndATeamItsLargest) {
  for (const auto& [hero, synergies] : {std::pair("a", R"("x", "p", "twins")"),
                                        {"b", R"("y", "q")"},
                                        {"c", R"("y")"},
                                        {"d", R"("q", "r", "twins")"},
                                        {"e", R"("s")"}})
    Hero(hero, "", std::string(R"("synergies": [)") + synergies + "]");
  for (const char* move : {"xy1", "xy2", "pq", "rs2", "ys"}) Move("nobody", move);
  files.AddCompiled("Bonds", R"([
    {"BondID": "xy", "Synergies": ["x", "y"], "Levels": [{"BondCount": 1, "Priority": 1, "MoveID": "xy1"},
                                                         {"BondCount": 2, "Priority": 1, "MoveID": "xy2"}]},
    {"BondID": "pq", "Synergies": ["p", "q"], "Levels": [{"BondCount": 1, "Priority": 5, "MoveID": "pq"}]},
    {"BondID": "ys", "Synergies": ["y", "s"], "Levels": [{"BondCount": 1, "MoveID": "ys"}]},
    {"BondID": "rs", "Synergies": ["r", "s"], "Levels": [{"BondCount": 2, "MoveID": "rs2"}]},
    {"BondID": "lame", "Synergies": ["x"], "Levels": [{"BondCount": 1, "Priority": 9, "MoveID": "pq"}]}])");
  Load();

  const std::pair<Names, std::string> cases[] = {{{"a"}, ""},
                                                 {{"c", "", "a"}, "xy1:ca "},
                                                 {{"a", "b"}, "pq:ab "},
                                                 {{"a", "b", "c", "d"}, "team xy2:abc pq:ab pq:ad "},
                                                 {{"b", "c", "e"}, "ys:be ys:ce "},
                                                 {{"d", "e"}, ""}};
  for (const auto& [heroes, expected] : cases) {
    std::string found;
    for (const Bond& bond : bonds.GetBondsForSuperteam(TeamOf(heroes))) {
      found += (bond.IsTeamBond ? "team " : "") + bond.BondInfo.Move->Id + ":";
      for (const auto& hero : bond.Characters) found += hero->ID();
      found += " ";
    }
    EXPECT_EQ(found, expected);
  }
}

// --- the bonds of the game

class WorldBondsTest : public BondsTest {
 protected:
  WorldBondsTest() { LoadWorld(); }

  // Starts a battle, and stops before the first turn. The team has a leader only if `firstLeads` is true.
  void Meet(const Names& heroes, int32_t rank, const Names& stage = {}, bool firstLeads = false) {
    const Json::Value record = Battle(heroes, {{"burr"}, {"burr"}})->Save();
    for (const Json::Value hero : record["AttackerCharacters"].Elements()) {
      hero.SetItem("Rank", rank);
      hero.SetItem("Level", 20);
    }
    if (firstLeads)
      record.SetItem("AttackerSuperteam", Json::Value::Object({{"Heroes", Json::Value::Array({heroes[0]})}}));
    const auto player = CharacterControllerType::PlayerCharacterController;
    fight.reset();
    events.Update(nullptr);
    battle = std::make_shared<BattleInstance>(record, design, player, player);
    model = std::make_unique<BattleModel>(BattleServices{design, aiTuning, events});
    fight = std::make_unique<HeadlessBattle>(*model, *battle, stage);
  }
  // How much the battle raises a stat of the hero: in percent, or in points if the stat is a chance.
  int32_t Gain(const std::string& hero, HeroStat stat) {
    const CombatantInstance& one = (*this)[hero];
    const float own = one.GetBaseStat(stat) + one.GetGearStat(stat), gain = one.GetStat(stat, false) - own;
    return RoundToInt(stat == HeroStat::Evasion || stat == HeroStat::CriticalChance ? gain
                                                                                    : gain * 100 / own);
  }
  // Checks that the move's text contains the number that was measured in the battle.
  void ExpectPromised(const std::string& move, int32_t figure) {
    const std::string text = Json::Parser::Parse(files["Text_English"])[move + "_text"].Text();
    const std::string number = std::to_string(std::abs(figure));
    EXPECT_TRUE(std::regex_search(text, std::regex("\\b" + number + "\\b"))) << text << " is not " << figure;
  }
};

TEST_F(WorldBondsTest, WhatABondPromisesItsHeroesHaveInBattle) {
  using enum HeroStat;
  const std::tuple<const char*, Names, std::vector<HeroStat>> cases[] = {
      {"bond_cliff_road", {"ashka", "runa"}, {Speed}},
      {"bond_rain_dance", {"ashka", "selwyn"}, {Evasion}},
      {"bond_old_wood", {"ivorin", "odrun"}, {CriticalChance}},
      {"bond_root_and_blossom", {"odrun", "thessaly"}, {HP}},
      {"bond_honey_light", {"thessaly", "maelis"}, {Intelligence}},
      {"bond_bitter_broth", {"vesh", "pell"}, {HealMod}},
      {"bond_fresh_edge", {"runa", "garrick"}, {Strength}},
      {"bond_well_kept", {"garrick", "ysolde"}, {Agility}},
      {"bond_gate_3", {"brannoch", "ashka", "ysolde"}, {Agility}},
      {"bond_gate_4", {"brannoch", "ashka", "runa", "ysolde"}, {Agility, Strength}},
      {"bond_wilds_3", {"selwyn", "ivorin", "thessaly"}, {Speed}},
      {"bond_wilds_4", {"selwyn", "ivorin", "odrun", "thessaly"}, {Speed, Intelligence}},
      {"bond_road_3", {"pell", "garrick", "maelis"}, {HP}},
      {"bond_road_4", {"pell", "garrick", "vesh", "maelis"}, {HP, Intelligence}}};
  for (const auto& [move, heroes, stats] : cases) {
    SCOPED_TRACE(move);
    EXPECT_EQ(bonds.GetBondsForSuperteam(TeamOf(heroes, 3)).at(0).BondInfo.Move->Id, move);
    Meet(heroes, 3);
    for (const std::string& hero : heroes) {
      for (const HeroStat stat : stats) ExpectPromised(move, Gain(hero, stat));
      EXPECT_EQ((*this)[hero].CurrentHealth(), (*this)[hero].MaxHealth());
    }
    Meet(heroes, 2);
    EXPECT_EQ(Gain(heroes[0], stats[0]), 0) << "below the rank for bonds";
  }
}

TEST_F(WorldBondsTest, BondsThatActDoSoAtEveryWaveAndOnlyForTheirOwn) {
  const auto percent = [](float part, float whole) { return RoundToInt(part * 100 / whole); };
  Meet({"brannoch", "ysolde", "pell", "vesh"}, 3);
  CombatantInstance &brannoch = (*this)["brannoch"], &ysolde = (*this)["ysolde"];
  ExpectPromised("bond_open_gate", percent(brannoch.Shields(), brannoch.MaxHealth()));
  EXPECT_EQ((*this)["vesh"].Shields(), 0);

  for (CombatantInstance* hurt : {&brannoch, &ysolde}) hurt->ReceiveDamage(hurt->MaxHealth() / 2, true);
  const int32_t his = brannoch.CurrentHealth(), hers = ysolde.CurrentHealth();
  model->CallMoveUpdate(MoveExecutionType::BeginEncounter, nullptr);
  ExpectPromised("bond_second_helpings", percent(brannoch.CurrentHealth() - his, brannoch.MaxHealth()));
  EXPECT_EQ(ysolde.CurrentHealth(), hers);

  Meet({"selwyn", "ivorin", "maelis", "vesh"}, 3);
  ExpectPromised("bond_good_wind", percent((*this)["ivorin"].CurrentSpeed(), (*this)["ivorin"].MaxSpeed()));
  EXPECT_TRUE((*this)["vesh"].IsImmuneToEffect(BattleWords::ImmunityType::Stun));
  EXPECT_FALSE((*this)["ivorin"].IsImmuneToEffect(BattleWords::ImmunityType::Stun));
}

// At the long table, wounds are carried over from fight to fight.
TEST_F(WorldBondsTest, BondsOfHealthDoNotHealOldWounds) {
  for (const Names& heroes : {Names{"odrun", "thessaly"}, {"pell", "garrick", "vesh", "maelis"}}) {
    Meet(heroes, 3);
    CombatantInstance& hurt = (*this)[heroes[0]];
    hurt.ReceiveDamage(hurt.MaxHealth() * 9 / 10, true);
    for (int32_t i = 0; i < 7; ++i) {
      battle->AttackerCharacterStatusData[heroes[0]] =
          CharacterStatusData::CreateFromCombatant((*this)[heroes[0]]);
      Begin(battle);
    }
    EXPECT_NEAR((*this)[heroes[0]].HealthPercentage(), 0.1, 0.01);
    EXPECT_EQ((*this)[heroes[1]].HealthPercentage(), 1);
  }
}

TEST_F(WorldBondsTest, AStageTouchesTheClassThatItNames) {
  using enum HeroStat;
  const Names team = {"pell", "garrick", "ashka"};  // a controller, a bruiser, a striker
  const std::tuple<std::string, HeroStat, std::vector<int32_t>> cases[] = {
      {"stage_candlelight", Intelligence, {20, 0, 0}},
      {"stage_small_print", Intelligence, {-15, 0, 0}},
      {"stage_thorns", Speed, {0, -10, 0}},
      {"stage_firm_ground", Agility, {0, 20, 0}},
      {"stage_dry_wood", Strength, {0, 0, 15}},
      {"stage_mud", Speed, {0, 0, -15}},
      {"stage_tailwind", Speed, {10, 10, 10}},
      {"stage_fog", HitChanceMod, {-10, -10, -10}}};
  for (const auto& [move, stat, expected] : cases) {
    Meet(team, 1, {move});
    const std::vector gains = {Gain(team[0], stat), Gain(team[1], stat), Gain(team[2], stat)};
    EXPECT_EQ(gains, expected) << move;
    const int32_t figure = std::ranges::max(gains, {}, [](int32_t gain) { return std::abs(gain); });
    ExpectPromised(move, figure);
    EXPECT_EQ(progression.MoveData().GetMoveById(move)->StatusEffectTag,
              figure > 0 ? StatusEffectTagType::Buff : StatusEffectTagType::Debuff);
  }
}

TEST_F(WorldBondsTest, SelwynAndThessalyDoMoreFromTheFirstPlace) {
  for (const bool leads : {false, true}) {
    Meet({"selwyn", "pell"}, 1, {}, leads);
    EXPECT_EQ(Gain("pell", HeroStat::Speed), leads ? 10 : 0);

    Meet({"thessaly", "ashka"}, 1, {}, leads);
    CombatantInstance& ashka = (*this)["ashka"];
    ashka.ReceiveDamage(ashka.MaxHealth() / 2, true);
    model->CallMoveUpdate(MoveExecutionType::BeginEncounter, nullptr);
    EXPECT_NEAR(ashka.HealthPercentage(), leads ? 0.6 : 0.5, 0.01);
  }
}

}  // namespace
