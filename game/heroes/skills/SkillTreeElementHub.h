#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"
#include "json/Enum.h"

class CharacterInstance;
class Label;
class MoveIcon;
class MoveModel;
class RankStars;
class Sprite;
class UIButton;

// One move on the page where moves are improved, with the next steps of both tracks.
class SkillTreeElementHub final : public Component {
 public:
  JSON_MEMBER_ENUM(SkillTreeElementSectionSelected, Icon, LevelupButton, LegendaryButton);
  using Section = SkillTreeElementSectionSelected;
  static void Describe(Type<SkillTreeElementHub>& type);

  Action<const std::string&, Section> onSelected;  // with the move's id

  void UpdateSkill(const CharacterInstance& hero, const MoveModel& move);
  void SetSelected(const std::string& skillId, Section section);
  void CreateVFX(bool isAscension, int32_t level);  // `level` has just been reached

  void OnIconClicked() { onSelected(_skillId, Section::Icon); }
  void OnLevelUpClicked() { onSelected(_skillId, Section::LevelupButton); }
  void OnLegendaryClicked() { onSelected(_skillId, Section::LegendaryButton); }

 private:
  Ref<MoveIcon> SkillTexture;
  Ref<Label> SkillName, SkillLevel, LevelUpLevel, LegendaryButtonText;
  Ref<Sprite> SkillBg;
  Ref<Sprite> levelUpSign, legendSign;  // a lock while the hero is not ready for the step
  Ref<UIButton> LevelUpButton, LegendaryButton;
  Ref<Label> LevelUpNumber, LegendaryNumber;              // in place of a button whose track is at its end
  Ref<Object> mastered;                                   // behind a move whose golden steps are all taken
  Ref<Object> Locked, UpgradeAvailable, LegendAvailable;  // the last two shine while their step can be taken
  Ref<RankStars> stars;                                   // for a legend's golden steps
  SpriteId SkillBgNormalName, SkillBgSelectedName;

  std::string _skillId;
};
