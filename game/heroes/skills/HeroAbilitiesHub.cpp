#include "game/heroes/skills/HeroAbilitiesHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "game/combat/rules/MoveModel.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/ranks/RankStars.h"
#include "game/heroes/skills/HeroSkillTreeController.h"
#include "game/heroes/skills/SkillTreeHub.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/badges/BadgeContexts.h"
#include "game/ui/kit/cards/HelpersHeroCards.h"
#include "game/ui/kit/icons/MoveIcon.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"

static const Json::Registered<HeroAbilityElementHub> registeredElement;
static const Json::Registered<HeroAbilitiesHub> registered;

using namespace HeroScreens;

void HeroAbilityElementHub::Describe(Type<HeroAbilityElementHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(HeroAbilityElementHub, icon, title, level, locked, tooltip, stars, mastered);
  type.Operation("OnClick", &HeroAbilityElementHub::OnClickAbility);
}

void HeroAbilityElementHub::Setup(const CharacterInstance& hero, const MoveModel& move) {
  _characterId = hero.ID();
  _skillId = move.Id;
  const auto levels = move.LevelsIn(hero.MoveUpgrades());
  const bool isLocked = move.IsLockedByRank(hero.Rank());
  icon->Show(move.Icon, !isLocked);
  locked->SetActive(isLocked);
  title->SetText(T(move.Name));
  level->SetText(
      T("tf_skilltree_leveltitle_format", {{"level", std::to_string(levels.CommonLevel + 1)},
                                           {"maxlevel", std::to_string(move.CommonUpgrades.size() + 1)}}));
  const int32_t steps = hero.IsAscended() ? HeroSkillTreeController::GetMaxLevel(move, true) : 0;
  if (stars) stars->Show(levels.AscensionLevel, steps);
  if (mastered) mastered->SetActive(steps > 0 && levels.AscensionLevel == steps);

  const auto data = std::make_shared<TooltipData>();
  data->title = T(move.Name);
  const LocalizationManager& loc = App().GetLocalizationManager();
  const std::string rest = HeroSkillTreeController::GetRest(loc, hero, move);
  data->text = {HeroSkillTreeController::GetPanelDescription(loc, hero, move, false),
                rest.empty() ? "" : "[6FB7D9]" + rest};
  data->iconType = "Ability";
  data->iconID = move.Icon;
  tooltip->tooltipDataDelegate = [data] { return data; };
}

// Heroes whom the player does not have yet are shown with their moves, too, but these cannot be improved.
void HeroAbilityElementHub::OnClickAbility() {
  if (App().GetHeroLibraryUIController().IsMyProfileInspecting() &&
      App().GetProfile().CharacterManager().GetCharacterById(_characterId))
    SkillTreeHub::Show(_characterId, _skillId);
}

void HeroAbilitiesHub::Describe(Type<HeroAbilitiesHub>& type) {
  type.Base<HeroProfilePart>();
  JSON_FIELDS(HeroAbilitiesHub, abilitiesGrid, elementTemplate, fancyThingOnFrame, badge);
}

void HeroAbilitiesHub::Setup(const CharacterInstance& hero) {
  _characterProtoId = hero.ProtoID();
  Populate();
  // A higher rank may unlock a move, and this shows it at once. A legend's stars wait for the new figure.
  const auto onLoaded = [this] {
    if (HeroOf(_characterProtoId)->IsAscended() == _isLegend) Populate();
  };
  _heard.On(App().GetEventManager(), Profile::ProfileLoadedEventName, {this, onLoaded});
  if (Helpers::ShowHeroProfileBadges()) {
    badge->Setup(std::make_shared<CharacterBadgeContext>(hero.ID()));
  } else {
    badge->SetEnabled(false);
  }
}

void HeroAbilitiesHub::Teardown() {
  badge->Teardown();
}

void HeroAbilitiesHub::Populate() {
  const auto hero = HeroOf(_characterProtoId);
  _isLegend = hero->IsAscended();
  fancyThingOnFrame->SetActive(_isLegend);
  for (const auto& old : abilitiesGrid->Owner().GetAllInTree<HeroAbilityElementHub>())
    Object::Destroy(&old->Owner());
  int32_t place = 0;
  for (const auto& move : HeroSkillTreeController::ShownMoves(*hero)) {
    const Ref<Object> cell = Object::Copy(*elementTemplate, &abilitiesGrid->Owner());
    cell->SetName("heroability" + std::to_string(++place));
    cell->SetActive(true);
    cell->Get<HeroAbilityElementHub>()->Setup(*hero, *move);
  }
  abilitiesGrid->Reposition();
}
