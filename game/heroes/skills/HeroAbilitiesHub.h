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

// One move of a hero: its sign, its name and how far it is learned. Holding it tells what it does.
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
  // Of a legend: the golden steps, and the ground once all are taken. Both may be left out.
  Ref<RankStars> stars;
  Ref<Object> mastered;

  std::string _characterId, _skillId;
};

// A hero's moves, on the hero's page. Each leads to the page where moves are learned.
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
  bool _isLegend = false;  // as far as the page has told
  Listening _heard;
};
