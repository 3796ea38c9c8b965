#include "game/ui/kit/cards/HeroPickerItemController.h"

#include "engine/content/Resources.h"
#include "engine/device/Culture.h"
#include "engine/objects/Layout.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Button.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/ProgressBar.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ColorManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/HeroShards.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIAnimationUtils.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/cards/HelpersHeroCards.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"
#include "game/ui/kit/widgets/HoldButtonElement.h"

static const Json::Registered<HeroPickerItemController> registered;

namespace {

bool IsLegendary(int32_t rank) {
  return rank > App().GetGlobalConfig().maximumHeroicRank;
}

// At the level of the player whose heroes are shown.
bool HasTopLevel(const CharacterInstance& hero) {
  const HeroLevelCostData& levels = App().GetProgressionDataManager().HeroLevelCostData();
  const int32_t level = std::min(ShownProfile().ProfileData().Level, levels.PlayerMaxLevel());
  const auto player = levels.GetPlayerLevelData(level);
  return player && !hero.CanLevelUp(player->MaxHeroLevel);
}

void Write(const Ref<Label>& label, std::string text) {
  if (label) label->SetText(std::move(text));
}

void Paint(const Ref<Sprite>& sprite, const std::string& name) {
  if (sprite) sprite->SetSpriteName(name);
}

}  // namespace

void HeroPickerItemController::TierSprites::Describe(Type<TierSprites>& type) {
  type.Field("bottomFrame", &TierSprites::bottomFrame);
  type.Field("topFrame", &TierSprites::topFrame);
  type.Field("power", &TierSprites::power);
  type.Field("progressBar", &TierSprites::progressBar);
}

void HeroPickerItemController::Describe(Type<HeroPickerItemController>& type) {
  using Card = HeroPickerItemController;
  type.Base<Component>();
  type.Field("characterPortrait", &Card::characterPortrait);
  type.Field("bottomBorder", &Card::bottomBorder);
  type.Field("topBorder", &Card::topBorder);
  type.Field("blackBorder", &Card::blackBorder);
  type.Field("damageTypeSprite", &Card::damageTypeSprite);
  type.Field("pwrSprite", &Card::pwrSprite);
  type.Field("lockLabel", &Card::lockLabel);
  type.Field("shardsIcon", &Card::shardsIcon);
  type.Field("stars", &Card::stars);
  type.Field("levelLabel", &Card::levelLabel);
  type.Field("pwrLabel", &Card::pwrLabel);
  type.Field("powerLabel", &Card::powerLabel);
  type.Field("prestigeLevel", &Card::prestigeLevel);
  type.Field("shardQuantity", &Card::shardQuantity);
  type.Field("shardsProgress", &Card::shardsProgress);
  type.Field("maxLevelBanner", &Card::maxLevelBanner);
  type.Field("badge", &Card::badge);
  type.Field("normalSprites", &Card::normalSprites);
  type.Field("legendarySprites", &Card::legendarySprites);
  type.Field("prestigeSprites", &Card::prestigeSprites);
  type.Field("emptyStarSprite", &Card::emptyStarSprite);
  type.Field("filledNormalStarSprite", &Card::filledNormalStarSprite);
  type.Field("filledLegendaryStarSprite", &Card::filledLegendaryStarSprite);
  JSON_FIELDS(Card, nameLabel, damageTypeBack, modifierSprite, redBorder, dragBorder, tapToUnlockButton,
              findShardsButton, vfxCenter, unlockVFX, hpBar, shieldBar, overhealBar, tooltip);
  type.Field("characterID", &Card::_characterID);  // for the copy that is dragged
  type.Operation("OnClick", &Card::OnIconClicked);
  type.Operation("OnTapToUnlockClicked", &Card::OnTapToUnlockClicked);
  type.Operation("OnFindShardsClicked", &Card::OnFindShardsClicked);
}

Ref<HeroPickerItemController> HeroPickerItemController::Create(const char* layout, Component& parent,
                                                               const CharacterInstance& hero) {
  const auto card = FrameworkUIHelpers::InstantiateUIPrefab<HeroPickerItemController>(
      Resources::Load<Template>(layout)->Root(), &parent, false);
  card->Owner().SetName(hero.ProtoID());
  card->Setup(nullptr, hero, false, false, true);
  card->RemoveShardBar();
  SetShown(card->badge, false);
  return card;
}

Ref<HeroPickerItemController> HeroPickerItemController::Place(const char* layout, Widget& place,
                                                              const CharacterInstance& hero) {
  FrameworkHelpers::ClearChildrenUnderRootObject(place.Owner());
  const Ref<HeroPickerItemController> card = Create(layout, place, hero);
  place.UpdateAnchors();
  const float scale = static_cast<float>(place.Height()) / static_cast<float>(card->bottomBorder->Height());
  card->Owner().SetLocalPosition(place.LocalCenter());
  card->Owner().SetLocalScale(Vec3(scale));
  card->TakeTouches(false);
  return card;
}

void HeroPickerItemController::Setup(const Ref<Object>& owner, const CharacterInstance& hero, bool dragDrop,
                                     bool showMaxLevelBanner, bool basedOnYourInventory) {
  const bool owned = hero.IsUnlocked() || !basedOnYourInventory;
  _characterPrototypeID = hero.ProtoID();
  _characterID = owned ? hero.ID() : "";
  _readyToUnlock = !owned && HeroShards::CanUnlock(hero.ProtoID(), ShownProfile(), App().GetProfile());

  ShowOwned(owned);
  ShowLooks(hero.Rank(), hero.PrestigeCount(), hero.ViewEntry());
  ShowStars(hero.Rank(), hero.GetDisplayRank(), owned);
  ShowNumbers(hero, owned);
  if (maxLevelBanner) maxLevelBanner->SetActive(showMaxLevelBanner && owned && HasTopLevel(hero));
  PrepareDragging(owner, dragDrop);
  if (basedOnYourInventory) {
    ShowShards();
  } else {
    RemoveShardBar();
  }
  SetupBadge(hero.ID());
  SetupPrestigeLevel(hero.PrestigeCount());
}

void HeroPickerItemController::Setup(const Ref<Object>& owner,
                                     const CharacterInstance::SimpleCharacterInstance& hero, bool dragDrop) {
  _characterPrototypeID = hero.ProtoId();
  _characterID.clear();
  _readyToUnlock = false;

  ShowOwned(true);
  ShowLooks(hero.Rank(), hero.PrestigeCount(), hero.ViewEntry());
  ShowStars(hero.Rank(), hero.GetDisplayRank(), true);
  Write(levelLabel, "");
  Write(pwrLabel, "");
  PrepareDragging(owner, dragDrop);
}

void HeroPickerItemController::SetupBadge(const std::string& characterId) {
  if (!badge) return;
  if (Helpers::ShowHeroProfileBadges())
    return badge->Setup(std::make_shared<CharacterBadgeContext>(characterId));
  badge->Teardown();  // the card may have shown one of the player's own heroes before
  badge->SetEnabled(false);
}

void HeroPickerItemController::ShowOwned(bool owned) {
  SetShown(lockLabel, !owned && !_readyToUnlock);
  if (tapToUnlockButton) tapToUnlockButton->SetActive(_readyToUnlock);
  if (findShardsButton) findShardsButton->SetActive(!owned && !_readyToUnlock);
  if (!characterPortrait) return;
  const auto unowned = owned ? nullptr : App().GetColorManager().GetColorByName("Unowned");
  characterPortrait->SetTint(unowned ? Color(unowned->MainColor) : Color());
  characterPortrait->SetDesaturated(!owned);
  // Otherwise, the portrait would turn bright when the pointer leaves the card.
  const Ref<Button> button = Owner().Get<Button>();
  if (button && button->TweenTarget() == &characterPortrait->Owner())
    button->SetNormalColor(characterPortrait->Tint());
}

void HeroPickerItemController::ShowLooks(int32_t rank, int32_t prestigeCount,
                                         const CharacterViewData::Entry& view) {
  const TierSprites& tier = prestigeCount > 0   ? prestigeSprites
                            : IsLegendary(rank) ? legendarySprites
                                                : normalSprites;
  Paint(bottomBorder, tier.bottomFrame);
  Paint(topBorder, tier.topFrame);
  Paint(pwrSprite, tier.power);
  if (shardsProgress) Paint(As<Sprite>(shardsProgress->foreground), tier.progressBar);
  if (characterPortrait) characterPortrait->SetTextureName(view ? view->Portrait : AssetId());
  const auto record = App().GetProtoDB().GetPrototype<CharacterPrototype>(_characterPrototypeID);
  Write(nameLabel, record ? T(record->name) : "");

  const BattleWords::DamageType damageType = GetDamageType();
  if (!UIAnimationUtils::DamageTypeToSprite.contains(damageType)) return;
  Paint(damageTypeSprite, UIAnimationUtils::DamageTypeToSprite.at(damageType));
  if (damageTypeBack) damageTypeBack->SetTint(UIAnimationUtils::DamageTypeToColor.at(damageType));
}

BattleWords::DamageType HeroPickerItemController::GetDamageType() const {
  const auto record = App().GetProtoDB().GetPrototype<CharacterPrototype>(_characterPrototypeID);
  return record ? record->damageType : BattleWords::DamageType::Unset;
}

void HeroPickerItemController::ShowStars(int32_t rank, int32_t displayRank, bool owned) {
  const std::string& filled = IsLegendary(rank) ? filledLegendaryStarSprite : filledNormalStarSprite;
  for (int32_t i = 0; i < std::ssize(stars); ++i) {
    stars[i]->SetEnabled(owned);
    stars[i]->SetSpriteName(i < displayRank ? filled : emptyStarSprite);
  }
}

void HeroPickerItemController::ShowNumbers(const CharacterInstance& hero, bool owned) {
  const LocalizationManager& loc = App().GetLocalizationManager();
  const std::string power = owned ? Culture::Format(hero.GetPower()) : "";
  Write(levelLabel, owned ? loc.T("tf_hero_level_format", {{"level", std::to_string(hero.Level())}}) : "");
  Write(pwrLabel, owned ? loc.T("tf_hero_power_format", {{"pwr", power}}) : "");
  Write(powerLabel, owned ? power : loc.T("tf_hero_picker_mystery_stat"));
}

void HeroPickerItemController::ShowShards() {
  if (!shardQuantity) return;
  const auto [held, needed] = HeroShards::Of(_characterPrototypeID, ShownProfile(), App().GetProfile());
  shardQuantity->SetText(std::to_string(held) + "/" +
                         (needed > 0 ? std::to_string(needed) : T("tf_max_rank_yearbook")));
  if (shardsProgress)
    shardsProgress->SetValue(needed > 0 ? static_cast<float>(held) / static_cast<float>(needed) : 1);
  SetShown(shardsIcon, true);
  SetShown(shardsProgress, true);
  SetShown(shardQuantity, true);
  SetShown(blackBorder, false);
}

void HeroPickerItemController::RemovePower() {
  stars.at(0)->Owner().Parent()->SetLocalPosition(pwrLabel->Owner().LocalPosition());
  SetShown(pwrLabel, false);
}

void HeroPickerItemController::RemoveShardBar() {
  SetShown(shardsIcon, false);
  SetShown(shardsProgress, false);
  SetShown(shardQuantity, false);
  SetShown(blackBorder, true);
}

void HeroPickerItemController::SetupPrestigeLevel(int32_t prestigeCount) {
  SetShown(prestigeLevel, prestigeCount > 0);
  Write(prestigeLevel, std::to_string(prestigeCount));
}

// Its own panel keeps it above everything else while it is dragged.
void HeroPickerItemController::PrepareDragging(const Ref<Object>& owner, bool dragDrop) {
  if (owner && dragDrop && !Owner().GetInTree<Panel>(true)) Owner().Add<Panel>();
}

void HeroPickerItemController::SetDesaturated(bool state) {
  std::vector<Ref<Picture>> pictures = {characterPortrait, bottomBorder,   topBorder,
                                        damageTypeSprite,  damageTypeBack, pwrSprite};
  pictures.insert(pictures.end(), stars.begin(), stars.end());
  for (const Ref<Picture>& picture : pictures) {
    if (picture) picture->SetDesaturated(state);
  }
}

void HeroPickerItemController::ShowDragBorder() {
  SetShown(dragBorder, true);
}

// --- before a battle

void HeroPickerItemController::setModifierArrow(bool state, HeroPickerArrowType arrowType) {
  constexpr std::array sprites = {"icon_positive_versus", "icon_negative_versus",
                                  "icon_positivenegative_versus", "icon_alliance_mission",
                                  "icon_alliance_mission_bonus"};
  SetShown(modifierSprite, state);
  Paint(modifierSprite, sprites.at(static_cast<size_t>(arrowType)));
}

void HeroPickerItemController::addRedWarning() {
  SetShown(modifierSprite, true);
  Paint(modifierSprite, "icon_stop_versus");
  SetShown(redBorder, true);
}

// --- during a survival run

void HeroPickerItemController::ShowHealthBars(float healthRatio, float shieldRatio) {
  constexpr float redPercentage = 0.25f, yellowPercentage = 0.5f;
  const auto show = [](const Ref<ProgressBar>& bar, float value) {
    SetShown(bar, true);
    if (bar) bar->SetValue(value);
  };
  show(hpBar, healthRatio);
  show(shieldBar, shieldRatio);
  if (healthRatio > 1)
    show(overhealBar, (healthRatio - 1) / static_cast<float>(App().GetGlobalConfig().maxOverhealFactor));
  if (hpBar)
    Paint(As<Sprite>(hpBar->foreground), healthRatio < redPercentage      ? "survival_meter_low"
                                         : healthRatio < yellowPercentage ? "survival_meter_med"
                                                                          : "survival_meter_high");
}

// --- touches

void HeroPickerItemController::TakeTouches(bool takes) {
  Owner().Get<BoxCollider>()->SetEnabled(takes);
}

void HeroPickerItemController::SetTapActions(Action<> onTap, Action<> onHold) {
  Ref<HoldButtonElement> button = Owner().Get<HoldButtonElement>();
  if (!button) button = &Owner().Add<HoldButtonElement>();
  if (tooltip && !onHold) {  // holding the card opens the tooltip instead
    button->RegisterTapCallback(std::move(onTap));
  } else {
    button->RegisterHoldCallback(App().GetGlobalConfig().touchHoldTime, std::move(onHold), {},
                                 std::move(onTap));
  }
  TakeTouches(true);
}

void HeroPickerItemController::OnIconClicked() {
  onClickAction({_characterID, _readyToUnlock});
}
