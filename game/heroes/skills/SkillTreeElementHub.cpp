#include "game/heroes/skills/SkillTreeElementHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/combat/rules/MoveModel.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/ranks/RankStars.h"
#include "game/heroes/skills/HeroSkillTreeController.h"
#include "game/profile/CharacterInstance.h"
#include "game/render/vfx/VFXBase.h"
#include "game/ui/kit/icons/MoveIcon.h"
#include "game/ui/kit/rewards/WidgetEffect.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<SkillTreeElementHub> registered;

void SkillTreeElementHub::Describe(Type<SkillTreeElementHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(SkillTreeElementHub, SkillTexture, SkillName, SkillLevel, LevelUpLevel, LegendaryButtonText,
              SkillBg, LevelUpButton, LegendaryButton, Locked, UpgradeAvailable, LegendAvailable, stars,
              levelUpSign, legendSign, LevelUpNumber, LegendaryNumber, mastered, SkillBgNormalName,
              SkillBgSelectedName);
  type.Operation("OnIconClicked", &SkillTreeElementHub::OnIconClicked);
  type.Operation("OnLevelUpClicked", &SkillTreeElementHub::OnLevelUpClicked);
  type.Operation("OnLegendaryClicked", &SkillTreeElementHub::OnLegendaryClicked);
}

void SkillTreeElementHub::UpdateSkill(const CharacterInstance& hero, const MoveModel& move) {
  _skillId = move.Id;
  const HeroSkillTreeController& logic = App().GetSkillTreeController();
  const std::string& protoId = hero.ProtoID();
  const bool isLocked = move.IsLockedByRank(hero.Rank());
  const int32_t level = logic.GetCurrentSkillLevel(protoId, move, false);
  const int32_t ascension = logic.GetCurrentSkillLevel(protoId, move, true);

  SkillTexture->Show(move.Icon, !isLocked);
  Locked->SetActive(isLocked);
  SkillName->SetText(T(move.Name));
  SkillLevel->SetText(
      isLocked
          ? "[FF8A70]" + HeroSkillTreeController::GetRankRequiredOnMove(App().GetLocalizationManager(), move)
          : T("tf_skilltree_leveltitle_format",
              {{"level", std::to_string(level + 1)},
               {"maxlevel", std::to_string(HeroSkillTreeController::GetMaxLevel(move, false) + 1)}}));
  LevelUpLevel->SetText(T(isLocked ? "tf_skilltree_upgrade_locked" : "tf_skilltree_upgrade"));
  const int32_t steps = hero.IsAscended() ? HeroSkillTreeController::GetMaxLevel(move, true) : 0;
  LegendaryButtonText->SetText(steps > 0 ? T("tf_skilltree_legendary_upgrade") + " " +
                                               std::to_string(std::min(ascension + 1, steps))
                                         : T("skilltree_legend"));
  SetShown(LevelUpButton, !logic.IsMaxLevel(protoId, move, false));
  SetShown(LegendaryButton, !isLocked && !logic.IsMaxLevel(protoId, move, true));
  const auto signOf = [&](bool isAscension, const char* ready) {
    return logic.GetMissingRequirements(protoId, move, isAscension).empty() ? ready : "lock";
  };
  levelUpSign->SetSpriteName(signOf(false, "arrow_up"));
  legendSign->SetSpriteName(signOf(true, "star_legend"));
  UpgradeAvailable->SetActive(logic.CanPerformAndAffordMoveUpgrade(protoId, move, false));
  LegendAvailable->SetActive(logic.CanPerformAndAffordMoveUpgrade(protoId, move, true));
  const auto showEnd = [&](const Ref<Label>& number, bool isAscension, int32_t shown) {
    number->SetText(std::to_string(shown));
    number->Owner().Parent()->SetActive(shown > 0 && logic.IsMaxLevel(protoId, move, isAscension));
  };
  showEnd(LevelUpNumber, false, level + 1);
  showEnd(LegendaryNumber, true, ascension);
  mastered->SetActive(steps > 0 && ascension == steps);
  stars->Show(ascension, steps);
}

void SkillTreeElementHub::SetSelected(const std::string& skillId, Section section) {
  const bool isMine = skillId == _skillId;
  TweenPosition::Begin(Owner(), 0.14f, {isMine ? 18.0f : 0.0f, Owner().LocalPosition().y, 0});
  SkillBg->SetSpriteName(isMine ? SkillBgSelectedName : SkillBgNormalName);
  LevelUpButton->SetSpriteName(isMine && section == Section::LevelupButton ? "button_chosen" : "button");
  LegendaryButton->SetSpriteName(isMine && section == Section::LegendaryButton ? "button_chosen" : "button");
}

void SkillTreeElementHub::CreateVFX(bool isAscension, int32_t level) {
  WidgetEffect::Play(isAscension ? "VFX_UI_Upgrade_Skilltree_Legendary" : "VFX_UI_Upgrade_Skilltree",
                     SkillTexture->Owner(), *SkillBg, WidgetEffect::Position::InFront);
  if (const Ref<Sprite> star = isAscension ? stars->StarOf(level) : nullptr)
    WidgetEffect::Play(
        "LegendStar", star->Owner(), *star, WidgetEffect::Position::InFront,
        [](VFXBase& effect) { effect.Owner().SetLocalScale(Vec3(0.3f)); });  // the star is small
}
