#pragma once

// The parts of the tutorial that the player has seen, as far as other code needs them. Some of these names
// are also triggers.
struct FTUESeenFlags {
  static constexpr const char* Campaign = "CampaignFTUE";
  static constexpr const char* SecondBattleVictory = "SecondBattleVictoryFTUE";
  static constexpr const char* UnlockFourthCharacter = "UnlockFourthCharacterFTUE";
  static constexpr const char* CharacterUnlock = "CharacterUnlockFTUE";
  static constexpr const char* FirstSelectableTarget = "FirstSelectableTarget";
  static constexpr const char* FirstViewOfSkills = "FirstViewOfSkills";
  static constexpr const char* FirstBattleCompleted = "FTUEFirstBattleComplete";
  static constexpr const char* FTUEStore = "FTUE_FirstPurchase";
  static constexpr const char* FTUEEnd = "FTUEEnd";
  static constexpr const char* LevelUp = "LevelUpFTUE";
  static constexpr const char* TalentTree = "TalentTreeFTUE";
  static constexpr const char* Gear = "GearFTUE";
  static constexpr const char* SecondViewOfSkills = "SecondViewOfSkills";
  static constexpr const char* SuperteamBuilt = "SuperteamBuiltFTUE";
  static constexpr const char* ThirdViewOfSkills = "ThirdViewOfSkills";
  static constexpr const char* FirstViewOfSkillInfo = "FirstViewOfSkillInfo";
  static constexpr const char* FTUEExtraZelbruntStarted = "ZelbruntDefeated";
  static constexpr const char* FTUEExtraZelbruntEnded = "ExtraZelbruntFTUEEnd";
  static constexpr const char* FTUEExtraZelbruntStoryMission = "StoryMission";
  static constexpr const char* FTUEExtraZelbruntCollect = "StoryMissionZelbrunt";
  static constexpr const char* FTUEExtraUnlockZelbruntEnded = "ZelbruntUnlocked";
  static constexpr const char* FTUEExtraZelbruntSwapEnd = "ZelbruntSwapEndFTUE";
  static constexpr const char* FTUEExtraPvpInspectPlayer = "PvpInspectPlayer";
  static constexpr const char* FTUEExtraLegendaryDailyMissions = "LegendaryDailyMissionsFTUE";
  static constexpr const char* FTUEExtraAllianceSocial = "AllianceSocialFTUE";
  static constexpr const char* FTUExtraRedAlerts = "RedAlertsFTUE";
  static constexpr const char* PvPEventsFirstTime = "PvPEventsFirstTime";
  static constexpr const char* PrestigeFirstTime = "PrestigeFirstTime";
};

// The events that features trigger for the tutorial.
struct FTUETrigger {
  static constexpr const char* CampaignBattleSuccessTrigger = "CampaignBattleSuccess";
  static constexpr const char* LegendaryDailyMissionsTrigger = "DailyMissions";
  static constexpr const char* EnterSkyholmAllianceTrigger = "EnterSkyholmAlliance";
  static constexpr const char* AllianceSocialPopupTrigger = "AllianceSocialPopup";
  static constexpr const char* EnterSkyholmRedAlertsTrigger = "EnterSkyholmRedAlerts";
  static constexpr const char* GoToRedAlertsScreenTrigger = "GoToRedAlerts";
  static constexpr const char* EnterRedAlertsTrigger = "RedAlertsInfo";
};
