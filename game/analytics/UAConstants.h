#pragma once

// The attribution service's tokens for the milestones.
struct UAConstants {
  static constexpr const char* AdjustAppLaunch = "launch";
  static constexpr const char* AdjustInvalidPurchase = "badbuy";
  static constexpr const char* AdjustPurchase = "bought";
  static constexpr const char* AdjustRegistration = "signup";
  static constexpr const char* AdjustTutorialStart = "tutbeg";
  static constexpr const char* AdjustTutorialComplete = "tutend";
  static constexpr const char* AdjustPvpSuccess = "pvpwin";
  static constexpr const char* AdjustFTUEUnlockGorlisund = "unlock";
  static constexpr const char* AdjustIAPSuccess = "iapwin";
  static constexpr const char* AdjustStartCampaignNormalCh1Node1 = "c1nor1";
  static constexpr const char* AdjustStartCampaignNormalCh1Node2 = "c1nor2";
  static constexpr const char* AdjustStartCampaignNormalCh1Node3 = "c1nor3";
  static constexpr const char* AdjustStartCampaignNormalCh1Node4 = "c1nor4";
  static constexpr const char* AdjustStartCampaignHeroicCh1Node1 = "c1har1";
  static constexpr const char* AdjustStartCampaignHeroicCh1Node4 = "c1har4";
  static constexpr const char* AdjustPvPBattleStart = "pvpbeg";
  static constexpr const char* AdjustPvPBattleFailure = "pvplos";
  static constexpr const char* AdjustPvPWeeklyRewardCollection = "pvpwk1";
  static constexpr const char* AdjustEssenceCollectorUnlock = "dripon";
  static constexpr const char* AdjustDailyMissionCompletionCollection = "dailys";
  static constexpr const char* AdjustAllianceJoinRequest = "allask";
  static constexpr const char* AdjustAllianceJoinSuccess = "alljoi";
  static constexpr const char* AdjustAllianceIndividualMissionCollection = "allmis";
  static constexpr const char* AdjustAllianceCreate = "allnew";
  static constexpr const char* AdjustREDAlertsBattleStart = "surbeg";
  static constexpr const char* AdjustREDAlertsBattleSuccess = "surwin";
  static constexpr const char* AdjustREDAlertsBattleFailure = "surlos";
  static constexpr const char* AdjustHeroChallengeEventStart = "herbeg";
  static constexpr const char* AdjustHeroChallengeEventSuccess = "herwin";
  static constexpr const char* AdjustHeroChallengeEventFailure = "herlos";
  static constexpr const char* AdjustUpgradeEventStart = "upgbeg";
  static constexpr const char* AdjustUpgradeEventSuccess = "upgwin";
  static constexpr const char* AdjustUpgradeEventFailure = "upglos";
  static constexpr const char* AdjustDailySpinCollection = "dspin1";
  static constexpr const char* AdjustKTPlayButtonClick = "commun";
  static constexpr const char* AdjustRankUpHeroPostFTUE = "rankup";
  static constexpr const char* AdjustGearLevelUpPostFTUE = "gearlv";
  static constexpr const char* AdjustGearRankUpPostFTUE = "gearrk";
  static constexpr const char* AdjustUpgradeAbilitiesPostFTUE = "skills";
  static constexpr const char* AdjustApplyMetaAgentPostFTUE = "heroxp";
};
