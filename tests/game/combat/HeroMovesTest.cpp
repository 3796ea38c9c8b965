#include <regex>

#include "engine/toolkit/TextBlock.h"
#include "game/cellar/Files.h"
#include "game/combat/rules/ApplyModifierAbility.h"
#include "game/combat/rules/MoveData.h"
#include "game/combat/sim/AIAbilityPrototype.h"
#include "game/combat/sim/CombatUtils.h"
#include "json/Writer.h"
#include "tests/game/combat/HeroMoves.h"

namespace {

TEST_F(HeroMovesTest, EveryKindOfRuleIsUsedByAMove) {
  const std::string moves = Json::Writer::Write(Json::Compiler::Parse(files[Files::moveDataFile]), false);
  const Folder rules("game/combat/rules");
  const std::regex registered("Json::Registered<(\\w+)>");
  int32_t kinds = 0;
  for (const std::string& file : rules.Names()) {
    const std::string code = rules.Read(file).value();
    for (std::sregex_iterator kind(code.begin(), code.end(), registered), end; kind != end; ++kind, ++kinds) {
      EXPECT_NE(moves.find(R"("Type":")" + kind->str(1) + "\""), moves.npos) << kind->str(1);
    }
  }
  EXPECT_GT(kinds, 0);
}

TEST_F(HeroMovesTest, EffectsHaveIconsAndLastAsLongAsTheTextsSay) {
  constexpr const char* turns[] = {"", "or a turn", "or two turns", "or three turns"};
  for (const auto& move : progression.MoveData().Moves()) {
    const std::string text = Text(move->Description);
    const std::function<void(const RuleList<CombatAbility>&)> look =
        [&](const RuleList<CombatAbility>& abilities) {
          for (const auto& ability : abilities) {
            look(ability->Abilities);
            const auto* applying = dynamic_cast<const ApplyModifierAbility*>(ability.get());
            if (!applying || !applying->Modifier->DisplayStatusEffectIcon) continue;
            EXPECT_NE(Text(applying->Modifier->Name), "")
                << move->Id << ": StatusEffectDetails has nothing for its effect";
            EXPECT_NE(Text(applying->Modifier->Description), "") << move->Id << ": its effect has no text";
            const auto* ticking = dynamic_cast<const TickLifecycle*>(applying->ModifierLifecycle.get());
            if (ticking && move->CommonUpgrades.empty()) {  // the texts of heroes have numbers instead
              EXPECT_NE(text.find(turns[std::min(ticking->Ticks, 3)]), text.npos) << move->Id << ": " << text;
            }
          }
        };
    look(move->Abilities);
    if (!move->AIAbilityId.empty()) {
      EXPECT_FALSE(protoDB.GetPrototype<AIAbilityPrototype>(move->AIAbilityId)->SearchConditions.empty());
    }
  }
}

// If the AI does not understand a move, it logs an error, which opens a pop-up in the middle of a battle.
TEST_F(HeroMovesTest, BothAIsFindUseForEveryMoveThatCanBeChosen) {
  const std::vector<std::string> people = Json::Parser::Parse(files[Files::heroStatsFile]).MemberNames();
  for (const auto controller : {CharacterControllerType::PlayerAICharacterController,
                                CharacterControllerType::AICharacterControllerV2}) {
    std::unordered_set<std::string> played;
    for (size_t i = 0; i < people.size() * 5; ++i) {
      const auto person = [&](size_t step) {
        return people[(i + step * (1 + i / people.size())) % people.size()];
      };
      const auto next = Battle({person(0), person(1), person(2), person(3)},
                               {{person(4), person(5), person(6), person(7)}});
      next->AttackerController = next->DefenderController = controller;
      Begin(next);
      while (fight->PlayTurn()) {
        ASSERT_LT(fight->Turns(), 1000) << person(0);
        for (const auto& history : fight->Histories()) played.emplace(history->moveId);
      }
    }
    for (const auto& move : progression.MoveData().Moves()) {
      EXPECT_TRUE(move->ExecutionType != MoveExecutionType::Selected || played.contains(move->Id))
          << move->Id;
    }
  }
  EXPECT_EQ(problems, std::vector<std::string>());
}

std::string Learned(const MoveModel& move, size_t common, size_t ascension) {
  return R"("Rank": 6, "MoveUpgrades": [{"MoveId": ")" + std::string(move.Id) + R"(", "CommonLevel": )" +
         std::to_string(common) + R"(, "AscensionLevel": )" + std::to_string(ascension) + "}]";
}

// Moves have texts like "One enemy: damage 95 to 158% of Strength. Ashka: next turn 48% sooner." Unless it
// depends on chance, the same must happen in a battle: points of damage or health, and turns of effects.
class FiguresTest : public HeroMovesTest {
 protected:
  using Deeds = std::map<std::string, float>;  // {"mire DamageCombatAbility": 140, "mire turns": 3}

  CombatantInstance& Actor() { return *Everybody().front(); }
  float Points(const std::string& kind, const std::string& stat, CombatantInstance& target, float percent) {
    if (kind == "turn" || kind == "back") return target.MaxSpeed() * percent / 100;
    if (kind == "damage")
      return CombatUtils::DetermineDamageV2(
          Actor(), target, stat == "Wit" ? HeroStat::SpcMod : HeroStat::AtkMod, percent / 100);
    if (stat == "Health") return target.GetMaxHPWithGearAsInt() * percent / 100;
    return Actor().GetStat(HeroStat::Intelligence, true) * Actor().GetStat(HeroStat::HealMod, true) *
           percent / 100;
  }

  Deeds Promised(const std::string& text) {
    static const std::regex figure(
        R"(([\w ]+): |(damage|healing|with|shield|back|turn) ([\d.]+)(?: to [\d.]+)?%(?: of (\w+))?)"
        R"(|(?:for )?(\d)(?: to \d)?(?: turns?\b(?! longer| sooner)|)"
        "\u00A0×)");
    static const std::map<std::string, std::string> abilities{
        {"damage", " DamageCombatAbility"},  {"healing", " HealCombatAbility"},
        {"with", " ReviveCombatAbility"},    {"shield", " AddShieldAbility"},
        {"back", " ModifyTurnMeterAbility"}, {"turn", " ModifyTurnMeterAbility"}};
    Deeds deeds;
    std::string target;
    for (std::sregex_iterator said(text.begin(), text.end(), figure), end; said != end; ++said) {
      const auto part = [&](int group) { return said->str(group); };
      const auto names = [&](const char* word) { return part(1).find(word) != std::string::npos; };
      if (!part(1).empty())
        target = names("enem") ? "mire" : names("friend") || names("team") ? "husk" : Actor().Id();
      if (!part(2).empty())
        deeds[target + abilities.at(part(2))] +=
            Points(part(2), part(4), (*this)[target], std::stof(part(3)));
      if (!part(5).empty()) deeds[target + " turns"] += std::stof(part(5));
    }
    return deeds;
  }

  Deeds Done(const MoveHistory& history) {
    Deeds deeds;
    for (const AbilityHistory& ability : history.abilityHistoryList) {
      for (const ExecutionHistory& reached : ability.executionList)
        deeds[reached.targetId + " " + std::string(ability.abilityType)] += static_cast<float>(reached.value);
    }
    for (const CombatantInstance* each : Everybody()) {
      for (const StatusEffectSnapshot& effect : each->GetStatusEffectList()) {
        const bool endsWithThisTurn = each == &Actor();
        if (effect.LifecycleType == "TickLifecycle")
          deeds[each->Id() + " turns"] += static_cast<float>(effect.LifecycleTicks - endsWithThisTurn);
      }
    }
    return deeds;
  }
};

TEST_F(FiguresTest, EveryMoveDoesWhatItsTextSays) {
  static const std::regex uncertain(R"((, |: )[^,:.]*\(\d+% chance\))");
  for (const auto& move : progression.MoveData().Moves()) {
    if (move->CommonUpgrades.empty() || move->ExecutionType != MoveExecutionType::Selected) continue;
    for (const auto& [common, ascension] : {std::pair(0, 0), {1, 0}, {2, 0}, {3, 0}, {4, 0}, {4, 2}}) {
      Meet({std::string(move->Synergy), "husk"}, {"mire"}, Learned(*move, common, ascension));
      Rig(90);  // everything hits, but effects that depend on chance do not happen
      std::string text =
          Text(common == 0 ? move->Description : move->CommonUpgrades[common - 1].MoveDescription);
      text.erase(0, text.find('\n'));
      if (ascension > 0) text += Text(move->AscensionUpgrades[ascension - 1].MoveDescription);
      text = std::regex_replace(TextBlock::StripMarkup(text), uncertain, "$1");
      const Deeds promised = Promised(text);

      (*this)["mire"].AddShields(10000);  // so that it survives
      const CombatAbility& ability = *move->FirstAbility();
      if (ability.TargetsDead()) {
        LeaveWith("husk", 0);
        Use("mire", "mire_slap", "husk");
      }
      const std::string target = ability.TargetType == AbilityTargetType::TargetSelf ? Actor().Id()
                                 : ability.TargetsFriendly()                         ? "husk"
                                                                                     : "mire";
      const auto history = Use(Actor().Id(), move->Id, target);
      ASSERT_TRUE(history) << move->Id;
      Deeds done = Done(*history);
      EXPECT_FALSE(promised.empty()) << move->Id;
      for (const auto& [deed, amount] : promised) {
        if (deed.ends_with("turns") && text.find("turn longer") != text.npos) continue;
        const float rounding = deed.ends_with("turns") ? 0 : 4 + amount / 100;
        EXPECT_NEAR(done[deed], amount, rounding) << move->Id << ", " << deed << text;
      }
      EXPECT_EQ(Cooldown(move->Id), move->GetCooldown(common, ascension) + 1) << move->Id;
    }
  }
}

// Every upgrade of a move adds something, and no two moves have the same upgrades.
TEST_F(HeroMovesTest, EveryStepIsWorthItsPrice) {
  static const std::regex number(R"(\d+)");
  std::map<std::string, std::string> learned;
  for (const auto& move : progression.MoveData().Moves()) {
    if (move->CommonUpgrades.empty()) continue;
    EXPECT_EQ(move->CommonUpgrades.size(), 4) << move->Id;
    EXPECT_EQ(move->AscensionUpgrades.size(), 2) << move->Id;
    std::string all;
    for (const auto* track : {&move->CommonUpgrades, &move->AscensionUpgrades}) {
      std::string last = "nothing";
      for (const MoveUpgrade& step : *track) {
        const std::string news = Text(step.UpgradeDescription);
        EXPECT_TRUE(std::regex_search(news, number)) << move->Id << ": " << news;
        EXPECT_EQ(news.find(last), news.npos) << move->Id << " tells of the step before again: " << news;
        all += news + "\n";
        last = news;
      }
    }
    const auto [other, isNew] = learned.emplace(all, move->Id);
    EXPECT_TRUE(isNew) << move->Id << " and " << other->second << " learn the same:\n" << all;
  }
  EXPECT_GT(learned.size(), 40u);
}

// An upgrade could promise something that never happens, such as removing an effect that nobody has yet. Both
// battles have the same rolls in each turn, so the first difference comes from the upgrade.
TEST_F(HeroMovesTest, EveryStepMakesADifferenceInSomeBattle) {
  const Json::Value company = Json::Parser::ParseFile("content/data/rules/company.json");
  const auto anybody = [&](int32_t number) { return company[number % company.Size()].Text(); };
  const auto play = [&](const std::string& move, int32_t common, int32_t ascension, int32_t number) {
    const std::string hero = move.substr(0, move.find('_'));
    const Json::Value record =
        Battle({hero, anybody(number), anybody(number / 2 + 4), anybody(number / 3 + 8)},
               {{anybody(number / 5)},
                {anybody(number + 5), anybody(number / 4 + 7), anybody(number / 7 + 9),
                 anybody(number / 6 + 2)}},
               R"("AttackerSuperteam": {"Heroes": [")" + hero + "\"]}")
            ->Save();
    for (const char* side : {"AttackerCharacters", "DefenderCharacterData"}) {
      for (const Json::Value character : record[side].Elements()) {
        character.SetItem("Level", 40 + number % 7);
        character.SetItem("Rank", 6);
      }
    }
    const Json::Value learned =
        Json::Value::Object({{"MoveId", move}, {"CommonLevel", common}, {"AscensionLevel", ascension}});
    record["AttackerCharacters"][0].SetItem("MoveUpgrades", Json::Value::Array({learned}));
    const auto automatic = CharacterControllerType::PlayerAICharacterController;
    Begin(std::make_shared<BattleInstance>(record, design, automatic, automatic));
    std::vector<float> course;
    for (int32_t turn = 0; turn < 80; ++turn) {
      Rig((number * 37 + turn * 53) % 100);
      if (!fight->PlayTurn()) break;
      for (const CombatantInstance* each : Everybody()) {
        course.push_back(each->CurrentSpeed());
        course.push_back(static_cast<float>(each->CurrentHealth() + each->Shields()));
      }
    }
    return course;
  };
  int32_t steps = 0;
  for (const auto& move : progression.MoveData().Moves()) {
    for (size_t step = 0; step < move->CommonUpgrades.size() + move->AscensionUpgrades.size();
         ++step, ++steps) {
      const auto playWith = [&](size_t known, int32_t number) {
        const size_t common = std::min(known, move->CommonUpgrades.size());
        return play(move->Id, static_cast<int32_t>(common), static_cast<int32_t>(known - common), number);
      };
      int32_t number = 0;
      while (number < 500 && playWith(step, number) == playWith(step + 1, number)) ++number;
      EXPECT_LT(number, 500) << move->Id << ", step " << step + 1;
    }
  }
  EXPECT_GT(steps, 300);
}

// This matters because Vesh hits healers harder, and the AI saves healing moves until somebody is hurt.
TEST_F(HeroMovesTest, WhatIsLearnedMakesNobodyAHealer) {
  const auto heals = [&](const char* move) {
    return progression.MoveData().LoadMove(move)->HasAbilityType("HealCombatAbility");
  };
  EXPECT_TRUE(heals("pell_warm_soup"));
  EXPECT_FALSE(heals("runa_raise_the_banner"));
}

TEST_F(HeroMovesTest, BrannochDrawsTheBlowsAndAnswersThem) {
  Meet({"brannoch", "pell"}, {"burr", "gloam"});
  EXPECT_EQ(Effects("pell"), "");
  Play("brannoch_closed_gate", "brannoch");
  EXPECT_EQ(Effects("brannoch"), "In the way 2");
  EXPECT_GT((*this)["brannoch"].Shields(), 0);
  EXPECT_GT(Strike("brannoch_nobody_passes", "burr"), Strike("brannoch_knock", "burr"));
  EXPECT_GT((*this)["pell"].Shields(), 0);

  Meet({"brannoch", "pell"}, {"burr", "gloam"}, Upgraded("brannoch_closed_gate", 2), true);
  EXPECT_EQ(Effects("pell"), "Well guarded");
  for (const auto& [roll, target, answers] :
       {std::tuple(49, "brannoch", true), {50, "brannoch", false}, {49, "pell", false}}) {
    Rig(roll);
    Play("burr_scratch", target);
    EXPECT_EQ(Lost("burr") > 0, answers) << roll << target;
  }
  Play("gloam_borrowed_faces", "brannoch");
  EXPECT_EQ(Effects("gloam"), "Hidden 2");
  EXPECT_EQ(Lost("gloam"), 0);
  Play("brannoch_closed_gate", "brannoch");
  EXPECT_EQ(Effects("brannoch"), "Well guarded, In the way 3");
  (*this)["brannoch"].AddShields(-10000);
  LeaveWith("brannoch", 0);
  Play("burr_scratch", "brannoch");
  EXPECT_EQ(Effects("pell"), "") << "he has fallen";
}

TEST_F(HeroMovesTest, AshkaOpensWoundsAndComesBackToThem) {
  Meet({"ashka"}, {"mire", "mire"});
  EXPECT_EQ(Effects("ashka"), "");
  Play("ashka_quick_step", "mire");
  EXPECT_EQ(Hurried("ashka"), 0);
  Play("ashka_red_ribbon", "mire");
  EXPECT_EQ(Effects("mire"), "Open wound 3");
  Play("ashka_cliff_dance", "mire");
  EXPECT_GT(Lost("mire"), Lost("mire2"));
  EXPECT_GT(Lost("mire2"), 0);
  EXPECT_EQ(Hurried("ashka"), 40);
  Play("mire_slap", "ashka");
  EXPECT_EQ(Lost("mire"), (*this)["mire"].MaxHealth() / 20);
  Rig(0);
  Play("ashka_quick_step", "mire2");
  EXPECT_EQ(Hurried("ashka"), 35);

  Meet({"ashka"}, {"mire"}, R"("Rank": 2)");
  EXPECT_EQ(Strike("mire_slap", "ashka"), 0);
  EXPECT_GT(Strike("mire_slap", "ashka"), 0);
}

TEST_F(HeroMovesTest, SelwynTakesTheEnemiesTime) {
  Meet({"selwyn", "odrun"}, {"burr", "mire"});
  Play("selwyn_headwind", "burr");
  EXPECT_EQ(Hurried("mire"), -20);
  Play("burr_scratch", "odrun");
  EXPECT_EQ(Hurried("burr"), 0);
  Play("burr_cling", "odrun");
  EXPECT_EQ(Effects("odrun"), "Slow 2");
  EXPECT_EQ(Hurried("burr"), -40);
  EXPECT_EQ(Hurried("mire"), 0);
  const int32_t spark = Strike("selwyn_spark", "mire");
  Play("odrun_old_wood", "mire");
  EXPECT_EQ(Effects("burr"), "Slow 2");
  EXPECT_NEAR(Strike("selwyn_spark", "mire"), spark * 1.5, 2);

  Meet({"selwyn"}, {"mire"}, Upgraded("selwyn_headwind", 4));
  Play("selwyn_headwind", "mire");
  EXPECT_EQ(Hurried("mire"), -25);
  Play("selwyn_thunderhead", "mire");
  EXPECT_EQ(Strike("mire_slap", "selwyn"), 0);
  EXPECT_GT(Strike("mire_slap", "selwyn"), 0);
}

TEST_F(HeroMovesTest, PellMendsAndFindsTheHidden) {
  Meet({"pell", "garrick", "ivorin"}, {"bramble", "gloam"});
  Play("gloam_borrowed_faces", "pell");
  Play("bramble_thorns", "pell");
  LeaveWith("garrick", 40);
  LeaveWith("ivorin", 60);
  Play("pell_lantern_flash", "bramble");
  EXPECT_EQ(Effects("gloam"), "");
  EXPECT_GT(Healed("garrick"), 0);
  EXPECT_EQ(Healed("ivorin"), 0);
  Play("pell_warm_soup", "garrick");
  EXPECT_GT(Healed("garrick"), (*this)["garrick"].MaxHealth() / 4);
  EXPECT_EQ(Effects("garrick"), "");
  Play("gloam_lose_the_way", "pell");
  EXPECT_EQ(Effects("garrick"), "Lost 2");
  Play("pell_the_way_home", "pell");
  EXPECT_GT(Healed("ivorin"), 0);
  EXPECT_EQ(Effects("garrick"), "");
}

TEST_F(HeroMovesTest, IvorinShootsWhomHeLikes) {
  Meet({"ivorin"}, {"husk", "mire"});
  Play("husk_stand_guard", "husk");
  const int32_t shot = Strike("ivorin_long_shot", "mire");
  EXPECT_GT(shot, 0);
  (*this)["mire"].AddShields(10000);
  EXPECT_EQ(Strike("ivorin_not_yet_seen", "mire"), 0);
  Play("ivorin_marked_feather", "mire");
  EXPECT_EQ(Effects("mire"), "Open guard 2");
  EXPECT_GT(Strike("ivorin_not_yet_seen", "mire"), 2 * shot);

  for (const int level : {1, 2}) {
    Meet({"ivorin"}, {"mire"}, R"("Gear": {"gear_bow": )" + std::to_string(level) + "}");
    Rig(40);
    EXPECT_EQ(BattleTest::Use("ivorin", "ivorin_long_shot", "mire")
                  ->abilityHistoryList[0]
                  .executionList[0]
                  .executionResult,
              level == 2 ? AbilityExecutionResultType::CriticalHit : AbilityExecutionResultType::Hit);
  }
}

TEST_F(HeroMovesTest, OdrunGrowsBack) {
  Meet({"odrun", "pell"}, {"mire"});
  const int32_t axe = Strike("odrun_mothers_axe", "mire");
  Play("odrun_deep_roots", "odrun");
  EXPECT_EQ(Effects("odrun"), "Mending 3, Well guarded 3");
  LeaveWith("odrun", 50);
  EXPECT_NEAR(Strike("odrun_mothers_axe", "mire"), axe * 1.35, 2);
  EXPECT_GT(Healed("odrun"), 0);
  for (const bool again : {false, true}) {
    LeaveWith("odrun", 0);
    Play("mire_slap", "odrun");
    EXPECT_EQ((*this)["odrun"].IsFullyDead(), again);
    EXPECT_EQ((*this)["odrun"].CurrentHealth() == (*this)["odrun"].MaxHealth() / 4, !again);
    if (!again) Play("odrun_deep_roots", "odrun");
  }
}

TEST_F(HeroMovesTest, ThessalyKeepsBadEffectsGoing) {
  Meet({"thessaly", "garrick"}, {"mire", "hushwing"});
  Rig(60);
  Play("thessaly_sting", "mire");
  EXPECT_EQ(Effects("mire"), "");
  Play("hushwing_dust", "garrick");
  EXPECT_EQ(Effects("garrick"), "Silenced 1");
  EXPECT_EQ(Effects("hushwing"), "Open wound 3");
  Play("thessaly_swarm", "mire");
  EXPECT_EQ(Effects("hushwing"), "Open wound 4, Weakened 2");
  Play("thessaly_sting", "mire");
  EXPECT_EQ(Effects("mire"), "Open wound 3, Weakened 2");
  Play("thessaly_royal_honey", "garrick");
  EXPECT_EQ(Effects("thessaly"), "Mending 3");
  EXPECT_EQ(Effects("garrick"), "Mending 3, Silenced 1");
}

TEST_F(HeroMovesTest, RunaAndGarrickWorkHandInHand) {
  Meet({"runa", "garrick"}, {"mire", "husk", "bramble"}, "", true);
  EXPECT_EQ((*this)["garrick"].SpeedPercentage(), 0.25f);
  Play("garrick_white_heat", "bramble");
  EXPECT_EQ(Effects("bramble"), "Open guard 3");
  const int32_t soften = Strike("garrick_soften", "mire");
  const int32_t heat = Cooldown("garrick_white_heat"), heavy = Cooldown("garrick_soften");
  Play("runa_raise_the_banner", "runa");
  EXPECT_EQ(Effects("garrick"), "Strong 2");
  EXPECT_EQ(Hurried("garrick"), 15);
  EXPECT_EQ(Cooldown("garrick_soften"), heavy - 1);
  EXPECT_EQ(Cooldown("garrick_white_heat"), heat - 2);
  const int32_t cut = Strike("runa_first_through", "mire");
  EXPECT_EQ(Hurried("garrick"), 0);
  EXPECT_GT(Strike("runa_follow_me", "mire"), cut * 2.5);

  Meet({"garrick"}, {"mire", "husk", "bramble"});
  EXPECT_GT(Strike("garrick_hammer_time", "husk"), Strike("garrick_hammer_time", "mire") * 1.2)
      << "for all its better guard";
  Play("bramble_overgrow", "bramble");
  EXPECT_EQ(Effects("mire"), "Strong 3");
  EXPECT_NEAR(Strike("garrick_soften", "mire"), soften * 1.5, 2);
  EXPECT_EQ(Effects("mire"), "");
}

TEST_F(HeroMovesTest, VeshCuresFriendsAndKeepsEnemiesFromIt) {
  Meet({"vesh", "garrick"}, {"bramble", "tallow", "burr", "mire"});
  EXPECT_GT(Strike("vesh_small_cut", "bramble"), Strike("vesh_small_cut", "mire") * 1.3);
  EXPECT_EQ(Effects("mire"), "Open wound 3");
  Play("vesh_quarantine", "mire");
  Play("tallow_warm_wax", "tallow");
  EXPECT_EQ(Healed("mire"), 0);
  EXPECT_GT(Healed("bramble"), 0);

  LeaveWith("vesh", 50);
  const int32_t scratch = Strike("burr_scratch", "garrick");
  EXPECT_LT(Strike("burr_cling", "garrick"), scratch * 70 / 85 - 10);
  EXPECT_EQ(Healed("vesh"), 0);
  LeaveWith("garrick", 50);
  Play("vesh_bitter_medicine", "garrick");
  EXPECT_GT(Healed("garrick"), 0);
  EXPECT_EQ(Effects("garrick"), "");
}

TEST_F(HeroMovesTest, MaelisTakesWhatEnemiesGainAndCallsTheFallenBack) {
  Meet({"maelis", "garrick"}, {"korrag", "tallow", "quill"});
  const auto isOpen = [&] {
    const MoveStatus status =
        (*this)["maelis"].GetMoveById("maelis_second_morning")->GetMoveStatus((*this)["maelis"], Everybody());
    return !status.HasRequirements && !status.HasNoTarget;
  };
  EXPECT_FALSE(isOpen());
  const auto plain = CombatUtils::DetermineDamageV2((*this)["maelis"], (*this)["quill"], HeroStat::SpcMod, 1);
  EXPECT_NEAR(Strike("maelis_upper_light", "quill"), plain * 1.4, 2);
  LeaveWith("garrick", 0);
  Play("korrag_crowd_pleaser", "garrick");
  EXPECT_EQ(Effects("korrag"), "Strong 2");
  EXPECT_EQ(Effects("maelis"), "Strong 2");
  Play("maelis_undecided", "korrag");
  EXPECT_EQ(Effects("korrag"), "");
  EXPECT_EQ(Effects("maelis"), "Strong 1, Strong 2");
  EXPECT_TRUE(isOpen());
  LeaveWith("maelis", 50);
  Play("maelis_second_morning", "garrick");
  EXPECT_GT((*this)["garrick"].HealthPercentage(), 0.4f);
  EXPECT_GT(Healed("maelis"), 0);

  Meet({"maelis", "garrick"}, {"vesh"});
  Play("vesh_quarantine", "garrick");
  LeaveWith("garrick", 0);
  Play("vesh_small_cut", "garrick");
  EXPECT_TRUE((*this)["garrick"].IsDead());
  EXPECT_FALSE(isOpen()) << "he is past help";
}

TEST_F(HeroMovesTest, YsoldeKeepsHarmOffHerFriends) {
  Meet({"ysolde", "runa", "pell"}, {"korrag", "burr"}, "", true);
  Play("korrag_eleven_times", "pell");
  EXPECT_EQ(Effects("pell"), "Steady");
  EXPECT_EQ((*this)["pell"].Shields(), 0);
  Rig(0);
  Play("burr_scratch", "pell");
  EXPECT_GT((*this)["pell"].Shields(), 0);
  EXPECT_EQ((*this)["runa"].Shields(), 0);
  Rig(usualRoll);
  for (const char* id : {"runa", "pell"}) Play("ysolde_last_vow", id);
  Play("burr_cling", "runa");
  EXPECT_EQ(Effects("runa"), "Steady, Sheltered 3");
  EXPECT_EQ(Effects("pell"), "Steady, Sheltered 2");
  Play("ysolde_the_swords_name", "burr");
  EXPECT_GT(Lost("korrag"), 0);
  EXPECT_EQ(Effects("ysolde"), "Steady, Strong 2");
}

TEST_F(HeroMovesTest, TheCountingHouseTakesWhatHeroesHave) {
  Meet({"odrun", "odrun"}, {"reeve", "quill", "writ", "korrag"});
  Play("odrun_deep_roots", "odrun");
  Play("reeve_seize", "odrun");
  EXPECT_GT(Lost("odrun"), Lost("odrun2"));
  EXPECT_EQ(Effects("reeve"), "Well guarded 3");
  Play("writ_final_notice", "odrun");
  EXPECT_EQ(Effects("odrun"), "");
  Play("quill_fine_print", "odrun");
  Play("odrun_old_wood", "reeve");
  EXPECT_EQ(Cooldown("odrun_old_wood"), 4 + 1 + 1);
  Play("quill_what_should_have_been", "quill");
  EXPECT_GT(Healed("writ"), 0);
  EXPECT_EQ(Effects("writ"), "");
  LeaveWith("reeve", 50);
  Play("reeve_interest", "odrun2");
  EXPECT_GT(Healed("reeve"), 0);
  Restore("odrun"), Restore("odrun2");
  Play("reeve_the_night_is_mine", "odrun");
  EXPECT_EQ(Hurried("odrun2"), -30);
  EXPECT_GT((*this)["reeve"].Shields(), 0);
  Play("korrag_open_hand", "odrun2");
  EXPECT_EQ(Effects("odrun2"), "Enraged 1");
}

TEST_F(HeroMovesTest, TheUnkeptHoldHeroesUpAndEachOther) {
  Meet({"garrick"}, {"tallow", "skirl", "mire"});
  Play("skirl_cutpurse", "garrick");
  EXPECT_EQ(Hurried("garrick"), -15);
  Play("mire_sink", "garrick");
  EXPECT_EQ(Hurried("garrick"), -40);
  LeaveWith("tallow", 0);
  LeaveWith("mire", 50);
  Play("garrick_hammer_time", "tallow");
  EXPECT_EQ(Healed("mire"), (*this)["mire"].MaxHealth() * 15 / 100);
}

TEST_F(HeroMovesTest, NobodyHealsLongerThanTheirLikeCanStrike) {
  for (const std::string healer :
       {"pell", "maelis", "odrun", "thessaly", "vesh", "tallow", "quill", "reeve", "bramble"}) {
    for (const int32_t level : {1, 15, 40}) {
      const Json::Value record = Battle({healer}, {{healer}})->Save();
      for (const char* side : {"AttackerCharacters", "DefenderCharacterData"})
        record[side][0].SetItem("Level", level);
      const auto itself = CharacterControllerType::AICharacterControllerV2;
      Begin(std::make_shared<BattleInstance>(record, design, itself, itself));
      constexpr int32_t patience = 200;
      while (fight->Turns() < patience && fight->PlayTurn()) {
      }
      EXPECT_LT(fight->Turns(), patience) << healer << " against " << healer << " at level " << level;
    }
  }
}

}  // namespace
