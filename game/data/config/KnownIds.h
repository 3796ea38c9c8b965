#pragma once

#include "engine/base/Tracked.h"
#include "game/cellar/Fields.h"

class CharacterPrototype;
class MissionPrototype;
class PvPEventDataPrototype;
class ScriptedBattlePrototype;

// Content that the code itself refers to. The ids can be changed in "GlobalConfig.txt", under "ids".
struct KnownIds : Tracked {
  // The first hour: the first hero to learn, the hero who joins in the story, and the battles and missions.
  Id<CharacterPrototype> firstLearner{"proto_orvalis_b"};
  Id<CharacterPrototype> storyHero{"proto_gorlisund_s"};
  Id<MissionPrototype> storyMission{"proto_scripted_storymission_v16_c1_ch1_b4_normal"};
  Id<ScriptedBattlePrototype> firstBattle{"proto_scripted_battle_ftue_0"};
  Id<ScriptedBattlePrototype> secondBattle{"proto_scripted_battle_campaign1_chapter1_normal_story2"};
  // The closing move of the first battle hits only these.
  std::vector<Id<CharacterPrototype>> lastStanding{{"proto_orumbrant_b"}, {"proto_gaskerend_b"}};

  Id<MissionPrototype> consentMission{
      "proto_scripted_mission_gdpraccept_001"};  // only for players who must give consent
  Id<MissionPrototype> allDailiesMission{"proto_scripted_dailymission_v2_c2_ch1_completealldailies"};
  OfferId firstPurchase{"proto_loottable_store_premiumhc_001"};  // the offer that is free the first time
  Id<PvPEventDataPrototype> weeklyTournament{"proto_pvpeventdata_default_weekly_tournament"};

  static void Describe(Type<KnownIds>& type);
  static const KnownIds& Current();      // the defaults if there is no application
  static void Use(const KnownIds& ids);  // until the object is destroyed
};
