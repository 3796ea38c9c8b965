#pragma once

// What the player has seen of the tutorial, as far as code outside of it asks.
// later: the flags that the other features and the tutorial itself need
struct FTUESeenFlags {
  static constexpr const char* Campaign = "CampaignFTUE";
  static constexpr const char* CharacterUnlock = "CharacterUnlockFTUE";
  static constexpr const char* LevelUp = "LevelUpFTUE";
  static constexpr const char* TalentTree = "TalentTreeFTUE";
  static constexpr const char* Gear = "GearFTUE";
  static constexpr const char* FTUEEnd = "FTUEEnd";
  static constexpr const char* UnlockFourthCharacter = "UnlockFourthCharacterFTUE";
  static constexpr const char* FTUEExtraZelbruntEnd = "ExtraZelbruntFTUEEnd";
  static constexpr const char* FTUEExtraUnlockZelbruntEnded = "ZelbruntUnlocked";
  static constexpr const char* FTUEExtraZelbruntSwapEnd = "ZelbruntSwapEndFTUE";
};
