#include "game/heroes/prestige/HeroPrestigePart.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Picture.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/prestige/HeroPrestigeUC.h"
#include "game/heroes/prestige/PrestigeHub.h"
#include "game/heroes/prestige/PrestigeInfoPopupHub.h"
#include "game/heroes/prestige/PrestigePopups.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/profile/Profile.h"

static const Json::Registered<HeroPrestigePart> registered;

using namespace HeroScreens;

void HeroPrestigePart::Describe(Type<HeroPrestigePart>& type) {
  type.Base<HeroProfilePart>();
  JSON_FIELDS(HeroPrestigePart, prestigeButton, changeSkinButton, changeSkinLock, prestigeLabel);
  type.Operation("OpenPrestigeHub", &HeroPrestigePart::OpenPrestigeHub);
  type.Operation("OnChangeSkinClicked", &HeroPrestigePart::OnChangeSkinClicked);
}

void HeroPrestigePart::Setup(const CharacterInstance& hero) {
  _characterProtoId = hero.ProtoID();
  EventManager& events = App().GetEventManager();
  _heard.On(events, Profile::ProfileLoadedEventName, {this, &HeroPrestigePart::UpdateView});
  // Opening the page again brings the hero into the room with the new look.
  _heard.On(events, HeroEvents::SkinChangeActivated,
            {this, [this] { Owner().GetInParents<UIHeroProfileHub>()->ShowAgain(); }});
  UpdateView();
}

void HeroPrestigePart::UpdateView() {
  const auto hero = HeroOf(_characterProtoId);
  const HeroPrestigeUC& logic = App().GetHeroPrestigeController();
  const bool isActive = Helpers::IsPrestigeActive();
  const int32_t most = App().GetProgressionDataManager().PrestigeConfigData().MaxPrestigeTimes();
  prestigeButton->SetActive(isActive);
  for (const Ref<Picture>& part : prestigeButton->GetAllInTree<Picture>(true))
    part->SetDesaturated(!logic.CanCharacterPrestige(*hero));
  prestigeLabel->SetText(T(hero->PrestigeCount() >= most ? "tf_prestige_maxed_out" : "tf_btnprestige"));
  changeSkinButton->SetActive(isActive && (hero->IsAscended() || logic.CanChangeSkin(*hero)));
  changeSkinLock->SetActive(!logic.CanChangeSkin(*hero));
}

// If the hero is not ready for a new beginning, this explains what it is. After the last one, it does
// nothing.
void HeroPrestigePart::OpenPrestigeHub() {
  const auto hero = HeroOf(_characterProtoId);
  if (App().GetHeroPrestigeController().CanCharacterPrestige(*hero)) {
    TrackingManager::Current().TrackCharacterCheckedPrestige(*hero);
    return PrestigeHub::Show(_characterProtoId);
  }
  if (hero->PrestigeCount() >= App().GetProgressionDataManager().PrestigeConfigData().MaxPrestigeTimes())
    return;
  PrestigeInfoPopupHub::Show();
  TrackingManager::Current().TrackPrestigeFTUESeen(*hero);
}

void HeroPrestigePart::OnChangeSkinClicked() {
  HeroPrestigeUC& logic = App().GetHeroPrestigeController();
  if (!logic.CanChangeSkin(*HeroOf(_characterProtoId)))
    return SkinChangeConfirmController::ShowPopup(_characterProtoId);
  logic.ChangeSkin(_characterProtoId);
}
