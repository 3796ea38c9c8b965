#pragma once

#include "engine/base/Tracked.h"
#include "json/Type.h"

// Whom and what of the content the code means by name. "GlobalConfig.txt" says who that is, under "ids".
struct KnownIds : Tracked {
  // The first hour: who learns first, who joins by the story, and what is fought and collected on the way.
  std::string firstLearner = "proto_orvalis_b";
  std::string storyHero = "proto_gorlisund_s";
  std::string storyMission = "proto_scripted_storymission_v16_c1_ch1_b4_normal";
  std::string firstBattle = "proto_scripted_battle_ftue_0";
  std::string secondBattle = "proto_scripted_battle_campaign1_chapter1_normal_story2";
  // Whom alone the closing move of a first battle strikes.
  std::vector<std::string> lastStanding{"proto_orumbrant_b", "proto_gaskerend_b"};

  std::string consentMission = "proto_scripted_mission_gdpraccept_001";  // only for who is asked for it
  std::string allDailiesMission = "proto_scripted_dailymission_v2_c2_ch1_completealldailies";
  std::string firstPurchase = "proto_loottable_store_premiumhc_001";  // the offer that is free at first
  std::string weeklyTournament = "proto_pvpeventdata_default_weekly_tournament";

  static void Describe(Type<KnownIds>& type);
  static const KnownIds& Current();      // the defaults where there is no application
  static void Use(const KnownIds& ids);  // as long as they live
};
