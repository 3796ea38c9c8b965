#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"
#include "game/profile/CharacterInstance.h"

class BadgeBehaviour;
class Label;
class ProgressBar;
class SmartUITexture;
class Sprite;

// The card of a hero: portrait, frame, stars, level, power and shards. A layout may leave out any of them.
// later: unlocking and finding shards from the card, the arrows and health bars of the screens before a
// battle
class HeroPickerItemController final : public Component {
 public:
  static void Describe(Type<HeroPickerItemController>& type);

  struct HeroPickerOnClickData {
    std::string CharacterID;  // "" for a hero who is not owned
    bool JustUnlocked = false;
  };
  Action<const HeroPickerOnClickData&> onClickAction;
  Ref<Label> pwrLabel;

  // Based on the player's inventory a hero of rank 0 is shown as not owned, and the shards are counted.
  void Setup(const Ref<Object>& owner, const CharacterInstance& hero, bool dragDrop, bool showMaxLevelBanner,
             bool basedOnYourInventory);
  // Another player's hero: no numbers.
  void Setup(const Ref<Object>& owner, const CharacterInstance::SimpleCharacterInstance& hero, bool dragDrop);

  const std::string& CharacterID() const { return _characterID; }
  const std::string& GetCharacterPrototypeID() const { return _characterPrototypeID; }
  bool IsReadyToUnlock() const { return _readyToUnlock; }

  void SetDesaturated(bool state);
  void RemoveShardBar();
  void OnIconClicked();

 private:
  // What differs between a plain hero, a legend and one who has begun anew.
  struct TierSprites {
    SpriteId bottomFrame, topFrame, power, progressBar;
    static void Describe(Type<TierSprites>& type);
  };

  void ShowLooks(int32_t rank, int32_t prestigeCount, const CharacterViewData::Entry& view);
  void ShowOwned(bool owned);
  void ShowStars(int32_t rank, int32_t displayRank, bool owned);
  void ShowNumbers(const CharacterInstance& hero, bool owned);
  void ShowShards();
  void SetupBadge(const std::string& characterId);
  void SetupPrestigeLevel(int32_t prestigeCount);
  void PrepareDragging(const Ref<Object>& owner, bool dragDrop);

  Ref<SmartUITexture> characterPortrait;
  Ref<Sprite> bottomBorder, topBorder, blackBorder;
  Ref<Sprite> damageTypeSprite, pwrSprite, lockLabel, shardsIcon;
  std::vector<Ref<Sprite>> stars;
  Ref<Label> levelLabel, powerLabel, prestigeLevel, shardQuantity;
  Ref<ProgressBar> shardsProgress;
  Ref<Object> maxLevelBanner;
  Ref<BadgeBehaviour> badge;
  TierSprites normalSprites, legendarySprites, prestigeSprites;
  SpriteId emptyStarSprite, filledNormalStarSprite, filledLegendaryStarSprite;

  std::string _characterID;
  std::string _characterPrototypeID;
  bool _readyToUnlock = false;
};
