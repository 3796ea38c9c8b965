#include "game/heroes/levels/LevelUpPanelVH.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/XPItemPrototype.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/levels/LevelUpApplyVH.h"
#include "game/heroes/levels/XpItemGrid.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"

static const Json::Registered<LevelUpPanelVH> registered;

namespace {

constexpr float slideTime = 0.14f;

HeroLevelUpUC& Cart() {
  return App().GetHeroLevelUpController();
}

}  // namespace

void LevelUpPanelVH::Describe(Type<LevelUpPanelVH>& type) {
  type.Base<HeroProfilePart>();
  JSON_FIELDS(LevelUpPanelVH, characterName, characterSubname, classSprite, classDisc, items, autoSelectLabel,
              autoSelectButton, noXPLabel, OpenPosition, ClosePosition);
  type.Operation("OnCloseButton", &LevelUpPanelVH::OnCloseButton);
  type.Operation("AutoSelect", &LevelUpPanelVH::AutoSelect);
  type.Operation("SortForStriker", &LevelUpPanelVH::SortForStriker);
  type.Operation("SortForController", &LevelUpPanelVH::SortForController);
  type.Operation("SortForBruser", &LevelUpPanelVH::SortForBruser);
}

void LevelUpPanelVH::Setup(const CharacterInstance& hero) {
  _characterProtoId = hero.ProtoID();
  characterName->SetText(HeroScreens::NameOf(hero));
  characterSubname->SetText(HeroScreens::SubnameOf(hero));
  HeroScreens::ShowClass(hero, classSprite, classDisc);
  EventManager& events = App().GetEventManager();
  _heard.On(events, HeroEvents::LevelUpButton, {this, &LevelUpPanelVH::OnLevelUpButton});
  _heard.On(events, HeroEvents::RemovedToShoppingCart, {this, [this] { OfferAutoSelect(false); }});
  _heard.On(events, HeroEvents::UpdateShoppingCart, {this, &LevelUpPanelVH::RebuildXPDisplay});
  _heard.On(events, HeroEvents::GeneralUpdate, {this, &LevelUpPanelVH::RebuildXPDisplay});
  items->onTapped = {this, &LevelUpPanelVH::OnXpItemClick};
  OfferAutoSelect(false);
  SortFor(hero.GetDamageType());
  Owner().SetLocalPosition(ClosePosition);
  Owner().SetActive(false);
}

void LevelUpPanelVH::OnLevelUpButton() {
  if (_isOpen && Cart().CanAffordShoppingCart(_characterProtoId))
    Cart().ApplyXPToCharacter(_characterProtoId);
  SetScreenState(!_isOpen);
}

void LevelUpPanelVH::SetScreenState(bool open) {
  _isOpen = open;
  if (open) Owner().SetActive(true);
  App().GetEventManager().TriggerEvent(HeroEvents::LevelUpToggle, open);
  open ? RebuildXPDisplay() : Cart().ResetShoppingCart();
  TweenPosition& slide = TweenPosition::Begin(Owner(), slideTime, open ? OpenPosition : ClosePosition);
  slide.onFinished.Clear();
  if (!open) slide.onFinished.Add({this, [this] { Owner().SetActive(_isOpen); }});
  if (open) PointAtFirstPage();
}

// --- the items

void LevelUpPanelVH::RebuildXPDisplay() {
  if (!_isOpen) return;
  Json::OrderedMap<int32_t> counts;
  for (const auto& [id, line] : Cart().InventoryXpItem()) counts[id] = line.GetRemainingCount();
  items->Show(counts);
  SetShown(noXPLabel, items->IsEmpty());
  autoSelectButton->SetActive(!items->IsEmpty() || !Cart().IsShoppingCartEmpty());
}

// The hero's own class comes first. Within a class, the smaller items do.
void LevelUpPanelVH::SortFor(DamageType type) {
  items->SortBy([type](const std::string& one, const std::string& other) {
    const auto rankOf = [type](const std::string& id) {
      const auto item = App().GetProtoDB().GetPrototype<XPItemPrototype>(id);
      return std::tuple(item->DamageType != type, item->DamageType, item->XPValue);
    };
    return rankOf(one) < rankOf(other);
  });
}

void LevelUpPanelVH::OfferAutoSelect(bool clears) {
  _clearAutoSelect = clears;
  autoSelectLabel->SetText(
      T(clears ? "tf_herolevel_clear_autoselect_button" : "tf_herolevel_autoselect_button"));
}

void LevelUpPanelVH::AutoSelect() {
  if (_clearAutoSelect) return Cart().ResetShoppingCart();
  const auto choose = [this](bool mayWaste) {
    if (!Cart().AutoSelect(_characterProtoId, mayWaste).empty()) OfferAutoSelect(true);
  };
  choose(false);
  if (Cart().XPToMaxLevel(_characterProtoId) > 0 && !items->IsEmpty())
    AskWhetherToWaste("hero_choice_would_waste", {this, [choose] { choose(true); }});
}

void LevelUpPanelVH::OnXpItemClick(const std::string& item) {
  if (Cart().XPToMaxLevel(_characterProtoId) <= 0) {
    Helpers::QueueConfirmPopup({.title = T("tf_herolevel_maxlevel"),
                                .body = T("tf_cant_apply_any"),
                                .okButton = T("tf_continue"),
                                .hasXButton = false,
                                .hasCancelButton = false});
    return;
  }
  const HeroLevelUpUC::XpItemData& line = Cart().LineOf(item);
  const int32_t useful = Cart().GetQuantityToMaxLevel(_characterProtoId, item) - line.ShoppingCartCount;
  if (std::min(line.GetRemainingCount(), useful) > 1) return LevelUpApplyVH::Show(_characterProtoId, item);

  App().GetProfile().ProfileData().TryMarkAsTempSeen("XPAmountSelectFTUE");
  if (line.GetRemainingCount() < 1) return;
  const auto takeOne = [item] {  // the player may have been asked twice
    const HeroLevelUpUC::XpItemData& left = Cart().LineOf(item);
    if (left.GetRemainingCount() > 0) Cart().UpdateXpItemShoppingCartCount(item, left.ShoppingCartCount + 1);
  };
  if (!Cart().IsWastingHalfXpItem(_characterProtoId, item)) return takeOne();
  AskWhetherToWaste("tf_cant_apply_all_wasting_xp", {this, takeOne});
}

void LevelUpPanelVH::AskWhetherToWaste(const char* question, Action<> takeAllTheSame) {
  const auto take = [takeAllTheSame](PopupBehaviour& popup) {
    takeAllTheSame();
    popup.Close();
  };
  Helpers::QueueConfirmPopup({.title = T("tf_herolevel_maxlevel"),
                              .body = T(question, {{"next", Cart().WhatOpensMore(_characterProtoId)}}),
                              .okButton = T("tf_continue"),
                              .onOk = {this, take},
                              .cancelButton = T("tf_cancel"),
                              .onCancel = &PopupManager::ClosePopup,
                              .hasXButton = false});
}

void LevelUpPanelVH::PointAtFirstPage() {
  const std::string& firstPage = App().GetGlobalConfig().ftueFirstPage;
  const Ref<ItemRewardIconHub> page = items->IconOf(firstPage);
  ProfileData& player = App().GetProfile().ProfileData();
  if (!page || !App().GetGlobalConfig().enableFTUE || player.HasSeen(FTUESeenFlags::LevelUp) ||
      !player.TryMarkAsTempSeen("ClickOnXpElement"))
    return;
  ImportantFTUEUIController::Show(T("ftue_popupwindow_levelup_desc"), PivotPoint::Bottom,
                                  UILayerEnums::ConfirmationLayer, false);
  const auto take = [this, firstPage] {
    OnXpItemClick(firstPage);
    App().GetEventManager().TriggerEvent(ImportantFTUEUIController::CloseImportantFTUEPopup);
  };
  UIHighlightController::PointAt(page->GetIcon()->Owner(), "XPItemIconButton",
                                 UILayerEnums::DefaultPopupLayer,
                                 {.size = Vec2(200), .clickCallback = {this, take}});
}
