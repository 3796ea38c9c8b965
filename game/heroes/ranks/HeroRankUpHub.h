#pragma once

#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"
#include "game/heroes/profile/HeroProfilePart.h"

class BadgeBehaviour;
class CurrencyButton;
class Grid;
class Label;
class RankStars;
class Sprite;
class UIButton;
class Widget;

// A hero's rank, what the next one costs, and the step to becoming a legend. The costs of that step are shown
// only after a tap on its button.
class HeroRankUpHub final : public HeroProfilePart {
 public:
  static void Describe(Type<HeroRankUpHub>& type);

  void Setup(const CharacterInstance& hero) override;
  void Teardown() override;
  void UpdateLegendaryBackGround() override;

  void OnRankUpClicked();
  void OnBecomeALegendClicked();
  void OnBuyShards();
  void OnFindShards();
  void InformationButtonClicked();

 private:
  void UpdateInfo();
  void ShowShards();
  void ShowCost();
  void ShrinkHeroStars(float seconds);  // as a legend's own star matters more
  void OnRankedUp();
  void OnBecomedALegend();
  void LaunchStarsVFX();
  Routine ShowStats(float wait);
  void OnStatsClosed();

  Ref<RankStars> stars;
  Ref<Object> heroStarsGrid, reducedStarsPlaceHolder;
  Ref<Label> shardCountLabel, currencyCountLabel, rankDesciption;
  Ref<Widget> shardsIconPlaceholder;
  Ref<Sprite> currencyIcon, backGround, fancyThingOnFrame;
  Ref<Object> emblem;  // shown at the highest rank
  Ref<CurrencyButton> rankUpButton;
  Ref<UIButton> becomeALegendButton, buyButton, findButton, infosButton;
  Ref<Grid> waysToShards;  // holds buyButton and findButton
  Ref<BadgeBehaviour> rankUpBadge;
  Ref<Object> overlayScrim;
  SpriteId heroSprite, legendSprite;
  AssetId starVFX, legendaryStarVFX, lastStarVFX;  // lastStarVFX marks the last star below a legend

  std::string _characterProtoID;
  bool _becomedALegendClicked = false, _rankUpInProgress = false;
  Listening _heard;
};
