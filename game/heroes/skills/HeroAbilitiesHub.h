#pragma once

#include "game/cellar/Listening.h"
#include "game/heroes/profile/HeroProfilePart.h"

class BadgeBehaviour;
class Grid;
class Label;
class LongTouchTooltipInitiator;
class MoveIcon;
class MoveModel;
class RankStars;

// One move of a hero: its icon, its name and its level. A long touch tells what it does.
class HeroAbilityElementHub final : public Component {
 public:
  static void Describe(Type<HeroAbilityElementHub>& type);

  void Setup(const CharacterInstance& hero, const MoveModel& move);
  void OnClickAbility();

 private:
  Ref<MoveIcon> icon;
  Ref<Label> title, level;
  Ref<Object> locked;
  Ref<LongTouchTooltipInitiator> tooltip;
  // For legends: the stars for golden steps, and a background once all are taken. Both are optional.
  Ref<RankStars> stars;
  Ref<Object> mastered;

  std::string _characterId, _skillId;
};

// The moves on a hero's page. Each one opens the page where moves are improved.
class HeroAbilitiesHub final : public HeroProfilePart {
 public:
  static void Describe(Type<HeroAbilitiesHub>& type);

  void Setup(const CharacterInstance& hero) override;
  void Teardown() override;
  void UpdateLegendaryBackGround() override { Populate(); }

 private:
  void Populate();

  Ref<Grid> abilitiesGrid;
  Ref<Object> elementTemplate;
  Ref<Object> fancyThingOnFrame;  // for legends
  Ref<BadgeBehaviour> badge;

  std::string _characterProtoId;
  bool _isLegend = false;  // as the page shows the hero at present
  Listening _heard;
};
