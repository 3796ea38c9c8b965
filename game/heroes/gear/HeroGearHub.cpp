#include "game/heroes/gear/HeroGearHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ColorManager.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/gear/HeroGearController.h"
#include "game/heroes/gear/HeroGearPopupHub.h"
#include "game/heroes/room/HeroesSkyholmRoom.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/badges/BadgeContexts.h"
#include "game/ui/kit/cards/HelpersHeroCards.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"

static const Json::Registered<HeroGearHub> registered;

using namespace HeroScreens;

namespace {

const HeroGearController& Logic() {
  return App().GetHeroGearController();
}

bool IsMine() {
  return App().GetHeroLibraryUIController().IsMyProfileInspecting();
}

}  // namespace

void HeroGearHub::Describe(Type<HeroGearHub>& type) {
  type.Base<HeroProfilePart>();
  JSON_FIELDS(HeroGearHub, Gears, gearMarks, GearLevelUp, GearLevel, ReadyToUpgrade, gearUpgradeBadge,
              SearchAssetName, CraftAssetName);
  type.Operation("OnLevelUpGearClick", &HeroGearHub::OnLevelUpGearClick);
}

// --- opening and closing

void HeroGearHub::Setup(const CharacterInstance& hero) {
  _characterProtoId = hero.ProtoID();
  _pieces = hero.Gear();
  Listen();
  UpdateView();
  if (!gearUpgradeBadge) return;
  if (Helpers::ShowHeroProfileBadges()) {
    gearUpgradeBadge->Setup(std::make_shared<CharacterBadgeContext>(hero.ID()));
  } else {
    gearUpgradeBadge->SetEnabled(false);
  }
}

void HeroGearHub::Teardown() {
  _rankUp.Stop();
  if (gearUpgradeBadge) gearUpgradeBadge->Teardown();
}

void HeroGearHub::Listen() {
  EventManager& events = App().GetEventManager();
  const auto onRaised = [this](const std::string& piece) {
    UISoundManager::Play("GearLevelUp");
    UpdateView(piece);
  };
  const auto onMade = [this](const std::string& piece) { CreateVXF(piece, "Character_Gear_Craft"); };
  _heard.On(events, HeroEvents::GearStatusUpdated, {this, onRaised});
  _heard.On(events, HeroEvents::GearVFXTriggered, {this, onMade});
  _heard.OnAny(
      events,
      {HeroEvents::LevelUpApplyXP.name, HeroEvents::RankUpUpdated.name, Profile::ProfileLoadedEventName.name},
      {this, [this] { UpdateView(); }});
}

// --- what it shows

void HeroGearHub::UpdateView(const std::string& gearProtoID) {
  for (size_t i = 0; i < Gears.size(); ++i) {
    const bool isThere = i < _pieces.size();
    SetShown(Gears[i], isThere);
    if (!isThere) continue;
    const std::string& piece = _pieces[i];
    const bool isIdle = !IsMine() || Logic().IsGearCrafted(_characterProtoId, piece, Shown()) ||
                        Logic().IsMaxLevel(_characterProtoId, Shown());
    SetShown(gearMarks.at(i), !isIdle);
    if (!isIdle)
      gearMarks[i]->SetSpriteName(
          Logic().GearHaveAllMaterial(_characterProtoId, piece, Shown()) ? CraftAssetName : SearchAssetName);
    if (gearProtoID.empty() || gearProtoID == piece) UpdateSlot(piece, Gears[i]);
  }
  UpdateBottom();
}

// Pieces that are not made yet are gray.
void HeroGearHub::UpdateSlot(const std::string& gearProtoID, const Ref<Widget>& slot) {
  FrameworkHelpers::ClearChildrenUnderRootObject(slot->Owner());
  const auto gear = App().GetProtoDB().GetPrototype<GearPrototype>(gearProtoID);
  if (!gear) return;
  const bool inColor = !IsMine() || Logic().IsGearCrafted(_characterProtoId, gearProtoID, Shown()) ||
                       Logic().IsMaxLevel(_characterProtoId, Shown());
  const auto paint = [inColor](Widget& picture) {
    const auto unowned = inColor ? nullptr : App().GetColorManager().GetColorByName("Unowned");
    picture.SetTint(unowned ? Color(unowned->MainColor) : Color());
    if (const Ref<Picture> painted = picture.Owner().Get<Picture>()) painted->SetDesaturated(!inColor);
  };
  const int32_t level = HeroOf(_characterProtoId)->GetPieceOfGearLevel(gearProtoID);
  const Ref<ItemRewardIconHub> icon = Helpers::CreateGearItemUIElement(
      App(), slot, *gear, _characterProtoId, 0, level, Helpers::ElementFragmentSize::_95, false, paint);
  icon->Owner().SetName(gearProtoID);
  if (IsMine() && Logic().IsGearCraftable(_characterProtoId, gearProtoID, Shown()))
    UIHighlight::On(icon->Owner(), "HeroGear");
  if (IsMine())
    icon->onClick = [protoId = _characterProtoId, gearProtoID] {
      HeroGearPopupHub::Show(protoId, gearProtoID);
    };
}

void HeroGearHub::UpdateBottom() {
  const int32_t level = Logic().GetCurrentGearLevel(_characterProtoId, Shown());
  const bool isLast = Logic().IsMaxLevel(_characterProtoId, Shown());
  const std::string next = isLast || !IsMine() || _pieces.empty() ? "" : "  >  " + std::to_string(level + 1);
  GearLevel->SetText(isLast      ? T("tf_gear_maxRank", {{"level", std::to_string(level)}})
                     : level > 0 ? T("tf_gearLevel", {{"level", std::to_string(level)}}) + next
                                 : T("hero_gear"));
  const bool canRaise = IsMine() && Logic().CanLevelUpGear(_characterProtoId, Shown());
  SetShown(GearLevelUp, canRaise);
  if (canRaise)
    GearLevelUp->UpdateCurrency(std::vector{Logic().GetGearLevelUpCost(_characterProtoId, Shown())},
                                T("tf_readytoupgrade"));
  const std::string nothing = _pieces.empty() ? T("hero_gear_none") : "";
  ReadyToUpgrade->SetText(canRaise || isLast || !IsMine() ? nothing : WhatIsAsked());
}

std::string HeroGearHub::WhatIsAsked() const {
  const auto hero = HeroOf(_characterProtoId);
  const int32_t next = hero->GearLevel() + 1;
  const int32_t level = Logic().GetCharacterLevelRequiredForNextGear(_characterProtoId, Shown());
  const int32_t rank = Logic().GetCharacterRankRequiredForNextGear(_characterProtoId, Shown());
  const auto left = std::ranges::count_if(
      _pieces, [&](const std::string& piece) { return hero->GetPieceOfGearLevel(piece) < next; });
  // After a new level all pieces are gray again. This explains that nothing was lost.
  const std::string comfort =
      hero->GearLevel() > 1 && left == std::ssize(_pieces) ? T("hero_gear_stays") + " " : "";
  if (hero->Level() < level) return comfort + T("tf_gear_requiredlevel", {{"level", std::to_string(level)}});
  if (hero->Rank() < rank) return comfort + T("hero_gear_rank", {{"rank", std::to_string(rank)}});
  if (left > 0) return comfort + T("hero_gear_pieces", {{"count", std::to_string(left)}});
  const Currency price = Logic().GetGearLevelUpCost(_characterProtoId, Shown());
  return T("hero_gear_price", {{"price", Culture::Format(price.Value)}});
}

// --- the next level of the gear

void HeroGearHub::OnLevelUpGearClick() {
  GearLevelUp->SetEnableState(false);
  Logic().LevelUpGear(_characterProtoId, {this, [this](const Json::Value&) { OnGearRaised(); }},
                      {this, [this](const std::string&) {
                         GearLevelUp->SetEnableState(true);
                         Helpers::QueueBasicPopup(T("tf_gear_faillevelup_title"),
                                                  T("tf_gear_faillevelup_desc"), T("tf_continue"));
                       }});
}

void HeroGearHub::OnGearRaised() {
  GearLevelUp->SetEnableState(true);
  _rankUp = App().CoroutineRunner().Start(PlayRankUp(), this);
}

Routine HeroGearHub::PlayRankUp() {
  const std::vector<std::string> pieces = _pieces;
  for (const std::string& piece : pieces) {
    App().GetEventManager().TriggerEvent(HeroEvents::GearStatusUpdated, piece);
    co_await Seconds(0.1f);  // by then, the event about the new profile has drawn all icons anew
    CreateVXF(piece, "Character_UI_Gear_Rank_Up");
  }
  UISoundManager::Play("GearRankUp");
  const Ref<SkyholmState> hub = SkyholmState::Current();
  const auto room = hub ? As<HeroesSkyholmRoom>(hub->GetActiveRoom()) : nullptr;
  if (room) room->PlayFXOnBone("Character_Gear_Rank_Up", "Chest");
}

void HeroGearHub::CreateVXF(std::string_view gearProtoID, const std::string& effect) {
  const auto piece = std::ranges::find(_pieces, gearProtoID);
  const size_t place = piece - _pieces.begin();
  if (place >= std::min(Gears.size(), _pieces.size())) return;
  if (const auto icon = Gears[place]->Owner().GetInTree<ItemRewardIconHub>())
    icon->TriggerFlashAnimation(effect);
}
