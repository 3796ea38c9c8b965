#include "game/ui/kit/cards/HeroPickerItemController.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/ProgressBar.h"
#include "game/app/OstrelApp.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/Helpers.h"
#include "game/data/config/ColorManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIAnimationUtils.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/icons/SmartUITexture.h"

static const Json::Registered<HeroPickerItemController> registered;

namespace {

const OstrelApp& App() {
  return *OstrelApp::Instance();
}

IProfile& ShownProfile() {
  return App().GetHeroLibraryUIController().CurrentProfileInspecting();
}

bool IsLegendary(int32_t rank) {
  return rank > App().GetGlobalConfig().maximumHeroicRank;
}

bool HasAllExperienceOfRank(const CharacterInstance& hero) {
  return hero.XP() >= hero.GetXPToPassLevel(hero.GetMaxLevel(App().GetProfile().GetMaxHeroLevel()));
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
  type.Operation("OnClick", &Card::OnIconClicked);
}

void HeroPickerItemController::Setup(const Ref<Object>& owner, const CharacterInstance& hero, bool dragDrop,
                                     bool showMaxLevelBanner, bool basedOnYourInventory) {
  const bool owned = hero.IsUnlocked() || !basedOnYourInventory;
  _characterPrototypeID = hero.ProtoID();
  _characterID = owned ? hero.ID() : "";
  _readyToUnlock =
      !owned && App().GetHeroRankUpController().CanUnlockCharacter(hero.ProtoID(), ShownProfile());

  ShowOwned(owned);
  ShowLooks(hero.Rank(), hero.PrestigeCount(), hero.ViewEntry());
  ShowStars(hero.Rank(), hero.GetDisplayRank(), owned);
  ShowNumbers(hero, owned);
  if (maxLevelBanner) maxLevelBanner->SetActive(showMaxLevelBanner && owned && HasAllExperienceOfRank(hero));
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
  badge->Teardown();  // the card may have shown one of the player's own before
  badge->SetEnabled(false);
}

void HeroPickerItemController::ShowOwned(bool owned) {
  SetShown(lockLabel, !owned && !_readyToUnlock);
  if (!characterPortrait) return;
  const auto unowned = owned ? nullptr : App().GetColorManager().GetColorByName("Unowned");
  characterPortrait->SetTint(unowned ? Color(unowned->MainColor) : Color());
  characterPortrait->SetDesaturated(!owned);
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
  if (record && UIAnimationUtils::DamageTypeToSprite.contains(record->damageType)) {
    Paint(damageTypeSprite, UIAnimationUtils::DamageTypeToSprite.at(record->damageType));
  }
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
  const HeroRankUpController& ranks = App().GetHeroRankUpController();
  const int32_t needed = ranks.GetMaximumShards(_characterPrototypeID, ShownProfile());
  const int32_t held = ranks.GetCurrentShards(_characterPrototypeID, ShownProfile());
  shardQuantity->SetText(
      std::to_string(held) + "/" +
      (needed > 0 ? std::to_string(needed) : App().GetLocalizationManager().T("tf_max_rank_yearbook")));
  if (shardsProgress)
    shardsProgress->SetValue(needed > 0 ? static_cast<float>(held) / static_cast<float>(needed) : 1);
  SetShown(shardsIcon, true);
  SetShown(shardsProgress, true);
  SetShown(shardQuantity, true);
  SetShown(blackBorder, false);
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

// With a panel of its own it stays above everything while it is dragged.
void HeroPickerItemController::PrepareDragging(const Ref<Object>& owner, bool dragDrop) {
  if (owner && dragDrop && !Owner().GetInTree<Panel>(true)) Owner().Add<Panel>();
}

void HeroPickerItemController::SetDesaturated(bool state) {
  std::vector<Ref<Picture>> pictures = {characterPortrait, bottomBorder, topBorder, damageTypeSprite,
                                        pwrSprite};
  pictures.insert(pictures.end(), stars.begin(), stars.end());
  for (const Ref<Picture>& picture : pictures) {
    if (picture) picture->SetDesaturated(state);
  }
}

void HeroPickerItemController::OnIconClicked() {
  onClickAction({_characterID, _readyToUnlock});
}
