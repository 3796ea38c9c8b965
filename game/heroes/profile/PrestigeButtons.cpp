#include "game/heroes/profile/PrestigeButtons.h"

#include "game/analytics/TrackingManager.h"
#include "game/app/OstrelApp.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/Helpers.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<PrestigeButtons> registered;

using namespace HeroScreens;

namespace {

constexpr std::string_view heard[] = {HeroEvents::LevelUpApplyXP.name, HeroEvents::RankUpUpdated.name,
                                      HeroEvents::BecomedALegend.name, HeroEvents::PrestigeFinished.name,
                                      HeroEvents::SkinChangeActivated.name};

bool CanCharacterPrestige(const CharacterInstance& hero) {
  const PrestigeConfigData& rules = App().GetProgressionDataManager().PrestigeConfigData();
  return Helpers::IsPrestigeActive() && hero.Rank() >= rules.MinRank() && hero.Level() >= rules.MinLevel() &&
         hero.PrestigeCount() < rules.MaxPrestigeTimes();
}

bool CanChangeSkin(const CharacterInstance& hero) {
  return Helpers::IsPrestigeActive() && (hero.PrestigeCount() > 0 || !hero.SkinName().empty());
}

}  // namespace

void PrestigeButtons::Describe(Type<PrestigeButtons>& type) {
  type.Base<HeroProfilePart>();
  JSON_FIELDS(PrestigeButtons, prestigeButton, changeSkinButton);
  type.Operation("OpenPrestigeHub", &PrestigeButtons::OpenPrestigeHub);
  type.Operation("OnChangeSkinClicked", &PrestigeButtons::OnChangeSkinClicked);
}

void PrestigeButtons::Setup(const CharacterInstance& hero) {
  _characterProtoId = hero.ProtoID();
  for (const std::string_view event : heard) App().GetEventManager().AddListener(this, event);
  UpdateButtons();
}

void PrestigeButtons::Teardown() {
  for (const std::string_view event : heard) App().GetEventManager().DetachListener(this, event);
}

bool PrestigeButtons::HandleEvent(const IEvent&) {
  UpdateButtons();
  return false;
}

void PrestigeButtons::UpdateButtons() {
  const auto hero = HeroOf(_characterProtoId);
  // later: true in place of the false, once there is a PrestigeHub; else the gray twin of the button, which
  // later: opens PrestigeInfoPopupHub and says "tf_btnprestige", or "tf_prestige_maxed_out" after the last time
  SetShown(prestigeButton, false && CanCharacterPrestige(*hero));
  // later: also for a legend whose looks have not been paid for, with "icon_skinchange_heroprofile_off"
  SetShown(changeSkinButton, CanChangeSkin(*hero));
}

void PrestigeButtons::OpenPrestigeHub() {
  TrackingManager::Current().TrackCharacterCheckedPrestige(*HeroOf(_characterProtoId));
  // later: PrestigeHub::Show
}

void PrestigeButtons::OnChangeSkinClicked() {
  const auto hero = HeroOf(_characterProtoId);
  // later: if CanChangeSkin is false, SkinChangeConfirmController::ShowPopup
  const std::string before = hero->SkinName();
  hero->SetNextSkin();
  App().GetProfile().PerformHeroSkinChange(*hero);
  TrackingManager::Current().TrackCharacterSkinChange(hero->ProtoID(), before, hero->SkinName());
  Owner().GetInParents<UIHeroProfileHub>()->ShowAgain();
}
