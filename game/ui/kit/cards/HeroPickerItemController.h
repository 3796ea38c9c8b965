#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Event.h"
#include "game/cellar/Fields.h"
#include "game/profile/CharacterInstance.h"

class BadgeBehaviour;
class Label;
class LongTouchTooltipInitiator;
class ProgressBar;
class SmartUITexture;
class Sprite;
class Widget;
struct VersusScreenParams;

// The card of a hero: portrait, frame, stars, level, power and shards. A layout may leave out any of them. If
// the player has all shards, the hero can be unlocked on the card itself.
class HeroPickerItemController final : public Component {
 public:
  static constexpr EventName<> CharacterUnlockCompleteEvent{"CharacterUnlockComplete"};
  // False while a hero is being revealed. The back key needs this, because blocked input does not stop it.
  static constexpr EventName<bool> HeroPickerSetClickAbilityEventName{"SetHeroPickerClickable"};
  JSON_MEMBER_ENUM(HeroPickerArrowType, Up, Down, UpAndDown, AllianceMissionRequiredCharacter,
                   UpAndAllianceMissionRequiredCharacter);
  static void Describe(Type<HeroPickerItemController>& type);

  // Makes a card with this layout, such as Files::heroPrefab_95, below the parent. It shows no shards.
  static Ref<HeroPickerItemController> Create(const char* layout, Component& parent,
                                              const CharacterInstance& hero);
  // The same, but replaces the contents of the widget, and gets its height. The card does not react to
  // touches until it gets an action for them.
  static Ref<HeroPickerItemController> Place(const char* layout, Widget& place,
                                             const CharacterInstance& hero);

  struct HeroPickerOnClickData {
    std::string CharacterID;  // "" for a hero who is not owned
    bool JustUnlocked = false;
  };
  Action<const HeroPickerOnClickData&> onClickAction;
  Ref<Label> pwrLabel;
  Ref<Sprite> bottomBorder;

  // If based on the player's inventory, a hero of rank 0 is shown as not owned, and the shards are counted.
  void Setup(const Ref<Object>& owner, const CharacterInstance& hero, bool dragDrop, bool showMaxLevelBanner,
             bool basedOnYourInventory);
  // For another player's hero, without numbers.
  void Setup(const Ref<Object>& owner, const CharacterInstance::SimpleCharacterInstance& hero, bool dragDrop);

  const std::string& CharacterID() const { return _characterID; }
  const std::string& GetCharacterPrototypeID() const { return _characterPrototypeID; }
  bool IsReadyToUnlock() const { return _readyToUnlock; }
  BattleWords::DamageType GetDamageType() const;

  void SetDesaturated(bool state);
  void RemoveShardBar();
  void RemovePower();  // the stars take its place
  void ShowDragBorder();

  // --- before a battle: how the stage affects the hero, whether the alliance's mission asks for the hero,
  // and whether the hero may not take part
  void setModifierArrow(bool state, HeroPickerArrowType arrowType);
  void SetCharacterPickerModifier(  // teams/CardModifiers.cpp
      CharacterInstance& character, const VersusScreenParams& battle, bool isEnemy = false);
  void addRedWarning();

  // --- during a survival run: shares of the full health; above 1 there is another bar
  void ShowHealthBars(float healthRatio, float shieldRatio);
  void SetupHealthTooltip();  // while the card is held (survival/HealthTooltipHub.cpp)

  // --- touches
  void SetTapActions(Action<> onTap, Action<> onHold = {});  // a hold does not count as a tap
  void OnIconClicked();
  void OnTapToUnlockClicked();  // heroes/HeroCardTaps.cpp
  void OnFindShardsClicked();

 private:
  // The sprites that differ between plain heroes, legends, and legends with prestige.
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
  void TakeTouches(bool takes);
  Routine Reveal();

  Ref<SmartUITexture> characterPortrait;
  Ref<Sprite> topBorder, blackBorder, redBorder, dragBorder;
  Ref<Sprite> damageTypeSprite, damageTypeBack, pwrSprite, lockLabel, shardsIcon, modifierSprite;
  std::vector<Ref<Sprite>> stars;
  Ref<Label> nameLabel, levelLabel, powerLabel, prestigeLevel, shardQuantity;
  Ref<ProgressBar> shardsProgress, hpBar, shieldBar, overhealBar;
  Ref<LongTouchTooltipInitiator> tooltip;
  Ref<Object> maxLevelBanner, tapToUnlockButton, findShardsButton, vfxCenter;
  AssetId unlockVFX;
  Ref<BadgeBehaviour> badge;
  TierSprites normalSprites, legendarySprites, prestigeSprites;
  SpriteId emptyStarSprite, filledNormalStarSprite, filledLegendaryStarSprite;

  std::string _characterID;
  std::string _characterPrototypeID;
  bool _readyToUnlock = false;
};
