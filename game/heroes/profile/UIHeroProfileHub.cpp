#include "game/heroes/profile/UIHeroProfileHub.h"

#include "engine/device/Culture.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/UIRoot.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/gear/HeroGearController.h"
#include "game/heroes/gear/HeroGearPopupHub.h"
#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/heroes/levels/LevelUpPanelVH.h"
#include "game/heroes/profile/HeroProfilePart.h"
#include "game/heroes/room/HeroesSkyholmRoom.h"
#include "game/heroes/skills/HeroSkillTreeController.h"
#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

static const Json::Registered<UIHeroProfileHub> registered;

using namespace HeroScreens;

void UIHeroProfileHub::Describe(Type<UIHeroProfileHub>& type) {
  type.Base<BaseRoomUIController>();
  JSON_FIELDS(UIHeroProfileHub, characterName, characterSubname, powerScore, prestigeCountLabel, classSprite,
              classDisc, prestigeBadge, arrows, topAnchor, fullScreenOpaque, overlayScrim);
  type.Operation("OnNextHeroClicked", &UIHeroProfileHub::OnNextHeroClicked);
  type.Operation("OnPrevHeroClicked", &UIHeroProfileHub::OnPrevHeroClicked);
  type.Operation("OnPowerScroreClicked", &UIHeroProfileHub::OnPowerScroreClicked);
  type.Operation("OnBioClicked", &UIHeroProfileHub::OnBioClicked);
  type.Operation("OnClick", &UIHeroProfileHub::OnClick);
  type.Operation("OnDrag", &UIHeroProfileHub::OnDrag);
}

void UIHeroProfileHub::Show(const std::string& characterId, bool justUnlocked, bool superTeamView) {
  // If a link has led away from another player's teams, that player's heroes are still the ones shown.
  if (!Shown().CharacterManager().GetCharacterById(characterId))
    App().GetHeroLibraryUIController().SetProfileToInspect(nullptr);
  App().GetURLHandler().HandleURL(
      std::string("ui://show?uikey=hero.profileV2&uirollback=safe&uitransition=") +
      (justUnlocked ? "None" : "FadeOutInViaBlack") + "&uilayer=DefaultScreenLayer&characterID=" +
      characterId + "&justUnlocked=" + (justUnlocked ? "True" : "False") +
      "&superTeamView=" + (superTeamView ? "True" : "False"));
}

// --- opening and closing

void UIHeroProfileHub::OnEnter(const Json::Value& query) {
  _characterId = query["characterID"].Text();
  _superTeamView = query["superTeamView"].AsBoolean();
  _character = Shown().CharacterManager().GetCharacterById(_characterId);
  // A link has led away from another player's hero, who cannot be shown again.
  if (!_character) return Screens::Leave(PanelId);

  const auto room = std::make_shared<HeroesSkyholmRoomParams>();
  room->characterID = _characterId;
  SetRoom(HeroesSkyholmRoom::RoomName, room);
  ShowWhoItIs();
  SetupParts();
  Listen();
  SetupTopBar();
  Start(InitHeroProfile());
}

static bool CanLearn(const std::string& hero) {
  const HeroLevelUpUC& cart = App().GetHeroLevelUpController();
  return !cart.IsMaxLevel(hero) && cart.HasEnoughXPToCoverLevelUp(hero);
}

// Starts the next lesson, unless this is another player's hero.
Routine UIHeroProfileHub::InitHeroProfile() {
  co_await NextFrame();
  if (!App().GetHeroLibraryUIController().IsMyProfileInspecting()) co_return;
  // The player may come back to a piece of gear, which is then open in front of the page.
  if (World::FindFirst<HeroGearPopupHub>()) co_return;
  FTUEManager& tutorial = App().GetFTUEManager();
  const ProfileData& player = App().GetProfile().ProfileData();
  if (!player.HasSeen(FTUESeenFlags::CharacterUnlock)) {
    tutorial.TriggerEvent("GoBackFromHeroProfile");
  } else if (!player.HasSeen(FTUESeenFlags::LevelUp) && CanLearn(_character->ProtoID())) {
    tutorial.TriggerEvent("OpenLevelUpWidget");
  } else if (!player.HasSeen(FTUESeenFlags::TalentTree) &&
             App().GetSkillTreeController().CanFirstMoveGrow(*_character)) {
    tutorial.TriggerEvent("OpenTalentTree");
  } else if (!player.HasSeen(FTUESeenFlags::Gear)) {
    if (App().GetHeroGearController().IsOneGearCraftable(_character->ProtoID(), Shown())) {
      tutorial.TriggerEvent("GearCraftOpen");
    } else {
      tutorial.TriggerEvent("GearCraftedFTUE");
      tutorial.TriggerEvent("ReturnBattle");
    }
  } else if (player.HasSeen(FTUESeenFlags::FTUEExtraUnlockZelbruntEnded)) {
    tutorial.TriggerEvent("ZelbruntReturnBattle");
  }
}

void UIHeroProfileHub::OnEntered() {
  App().GetUIManager().OffsetDepth(*overlayScrim, UILayerEnums::BlockInputLayer);
}

void UIHeroProfileHub::OnExit(int32_t direction) {
  BaseRoomUIController::OnExit(direction);
  if (!OstrelApp::Instance()) return;
  if (!App().IsRestarting()) App().GetEventManager().TriggerEvent(HeroEvents::LevelUpToggle, false);
  for (const Ref<HeroProfilePart>& part : ShownParts()) part->Teardown();
}

void UIHeroProfileHub::OnBackClicked() {
  if (_lockUI) return;
  const Ref<LevelUpPanelVH> panel = Owner().GetInTree<LevelUpPanelVH>();
  if (panel && panel->IsOpen()) return panel->OnCloseButton();
  Screens::Leave(PanelId);
}

void UIHeroProfileHub::SetupParts() {
  const bool isMine = App().GetHeroLibraryUIController().IsMyProfileInspecting();
  for (const Ref<HeroProfilePart>& part : Owner().GetAllInTree<HeroProfilePart>(true)) {
    const auto forbidden = isMine ? HeroProfilePart::Viewer::Guest : HeroProfilePart::Viewer::Owner;
    part->Owner().SetActive(part->viewer != forbidden);
    if (part->viewer != forbidden) part->Setup(*_character);
  }
}

std::vector<Ref<HeroProfilePart>> UIHeroProfileHub::ShownParts() const {
  std::vector<Ref<HeroProfilePart>> parts = Owner().GetAllInTree<HeroProfilePart>(true);
  const bool isMine = App().GetHeroLibraryUIController().IsMyProfileInspecting();
  std::erase_if(parts, [&](const Ref<HeroProfilePart>& part) {
    return part->viewer == (isMine ? HeroProfilePart::Viewer::Guest : HeroProfilePart::Viewer::Owner);
  });
  return parts;
}

// --- who the hero is

void UIHeroProfileHub::ShowWhoItIs() {
  characterName->SetText(NameOf(*_character));
  characterSubname->SetText(SubnameOf(*_character));
  ShowClass(*_character, classSprite, classDisc);
  prestigeBadge->SetActive(_character->PrestigeCount() > 0);
  prestigeCountLabel->SetText(std::to_string(_character->PrestigeCount()));
  arrows->SetActive(GetOwnedCharacterList().size() > 1);
  UpdatePowerScore();
}

void UIHeroProfileHub::UpdatePowerScore() {
  powerScore->SetText(PowerTextOf(*_character));
}

void UIHeroProfileHub::SetupTopBar() {
  UITopBarHub::UITopBarParams params{.name = T("tf_hero_profile"),
                                     .includeNativeShare = true,
                                     .onBack = {this, &UIHeroProfileHub::OnBackClicked}};
  if (App().GetHeroLibraryUIController().IsMyProfileInspecting()) {
    params.currencies = {Currency::HeroPoints};
    if (_character->Rank() >= App().GetGlobalConfig().maximumHeroicRank)
      params.currencies.push_back(Currency::AscensionPoints);
  } else {
    params.name = T("tf_hero_profile_inspect", {{"name", Shown().ProfileData().Name}});
  }
  UITopBarHub::Show(*this, params);
}

// Every reply of the server replaces the heroes.
void UIHeroProfileHub::UpdateCharacter() {
  if (const auto hero = Shown().CharacterManager().GetCharacterById(_characterId)) _character = hero;
}

// --- what happens to the hero

void UIHeroProfileHub::Listen() {
  using namespace HeroEvents;
  EventManager& events = App().GetEventManager();
  const auto onLevelUp = [this](const std::string& hero) {
    if (hero == _character->ProtoID()) BlockInput();
  };
  const auto onRankUp = [this] {
    OnGrown();
    SetupTopBar();
  };
  const auto onGrowthShown = [this] {
    overlayScrim->SetActive(false);
    OnGrown();
  };
  const auto onPrestige = [this] {
    LockUI();
    BlockInput();
  };
  const auto onPrestigeFinished = [this] {
    overlayScrim->SetActive(false);
    UnlockUI();
    OnBecameALegend();
  };
  _heard.On(events, LevelUpToggle, {this, &UIHeroProfileHub::OnLevelUpPanel});
  _heard.On(events, LevelUp, {this, onLevelUp});
  _heard.On(events, StatWindowShownAfterLevelUp, {this, onGrowthShown});
  _heard.On(events, RankUpUpdated, {this, onRankUp});
  _heard.On(events, RankUpBecomeALegend, {this, &UIHeroProfileHub::BlockInput});
  _heard.On(events, BecomedALegend, {this, &UIHeroProfileHub::OnBecameALegend});
  _heard.On(events, RankUpBecomeALegendDone, {this, onGrowthShown});
  _heard.On(events, Prestige, {this, onPrestige});
  _heard.On(events, PrestigeFinished, {this, onPrestigeFinished});
  // These may come from a late reply, after its sender is gone.
  _heard.OnAny(events,
               {LevelUpApplyXP.name, GearStatusUpdated.name, SkinChangeActivated.name,
                Profile::ProfileLoadedEventName.name},
               {this, &UIHeroProfileHub::OnGrown});
}

void UIHeroProfileHub::OnLevelUpPanel(bool open) {
  topAnchor->SetActive(!open);
  fullScreenOpaque->SetActive(open);
}

void UIHeroProfileHub::BlockInput() {
  overlayScrim->SetActive(true);
}

void UIHeroProfileHub::OnGrown() {
  UpdateCharacter();
  ShowWhoItIs();
}

void UIHeroProfileHub::OnBecameALegend() {
  OnGrown();
  for (const Ref<HeroProfilePart>& part : ShownParts()) part->UpdateLegendaryBackGround();
  SetupTopBar();
}

// --- taps

UIHeroProfileHub::Heroes UIHeroProfileHub::GetOwnedCharacterList() const {
  const HeroLibraryUIController& library = App().GetHeroLibraryUIController();
  if (!_superTeamView) return library.HeroesToLeafThrough();
  const auto team = Shown().SuperteamManager().GetSuperteamInstanceByIndex(library.CurrentTeamInspecting);
  Heroes heroes = team ? team->GetCharacters(Shown().CharacterManager().OwnedCharacters()) : Heroes();
  std::erase(heroes, nullptr);
  return heroes;
}

void UIHeroProfileHub::ShowNeighbor(int32_t step) {
  const Heroes heroes = GetOwnedCharacterList();
  if (heroes.empty()) return;
  if (!_superTeamView) App().GetHeroLibraryUIController().RememberOrder(heroes);
  const auto shown = std::ranges::find(heroes, _characterId, &CharacterInstance::ID);
  const int32_t count = std::ssize(heroes);
  const int32_t index = shown == heroes.end() ? -1 : static_cast<int32_t>(shown - heroes.begin());
  const int32_t next = index + step < 0 ? count - 1 : (index + step) % count;
  Show(heroes.at(next)->ID(), false, _superTeamView);
}

void UIHeroProfileHub::OnPowerScroreClicked() {
  OpenOverlay("hero.profileV2.stats", _character->ProtoID());
}

void UIHeroProfileHub::OnBioClicked() {
  OpenOverlay("hero.profileV2.bio", _character->ProtoID());
}

void UIHeroProfileHub::OnClick() {
  if (const auto room = GetSkyholmRoom<HeroesSkyholmRoom>()) room->TapHero();
}

void UIHeroProfileHub::OnDrag(Vec2 delta) {
  if (const auto room = GetSkyholmRoom<HeroesSkyholmRoom>()) room->RotateHero(-delta.x * UIRoot::PixelSize());
}
