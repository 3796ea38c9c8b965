#include "game/heroes/prestige/PrestigeHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/records/ShardPrototype.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/heroes/FindFrameHubParam.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/prestige/HeroPrestigeUC.h"
#include "game/heroes/prestige/PrestigeInfoPopupHub.h"
#include "game/heroes/prestige/PrestigePopups.h"
#include "game/heroes/profile/StatChangeRows.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

static const Json::Registered<PrestigeHub> registered;

using namespace HeroScreens;

namespace {

std::string OwnedOf(int64_t owned, int64_t needed) {
  return (owned < needed ? "[FF8A70]" : "") + Helpers::GetNumberWithAbbreviation(owned, "N0") +
         (owned < needed ? "[-]" : "") + " / " + Helpers::GetNumberWithAbbreviation(needed, "N0");
}

}  // namespace

void PrestigeHub::Describe(Type<PrestigeHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(PrestigeHub, heroPickerAnchor, shardsIconPlaceholder, characterNameLabel, characterTaglineLabel,
              currentPower, newPower, stats, shardCountLabel, currencyCountLabel, prestigeDesciption,
              currencyIcon, buyButton, findButton, prestigeButton);
  type.Operation("ShowPrestigeConfirmPopup", &PrestigeHub::ShowPrestigeConfirmPopup);
  type.Operation("OnBuyShards", &PrestigeHub::OnBuyShards);
  type.Operation("OnFindShards", &PrestigeHub::OnFindShards);
}

void PrestigeHub::Show(const std::string& characterProtoID) {
  FlowHelpers::CreateHandleUiUriChain(App().GetUIManager(), "Show Prestige Hub " + characterProtoID,
                                      "ui://show?uikey=prestige.ui&uirollback=safe&uiflags=None&"
                                      "uilayer=PrestigeLayer&uitransition=FadeOutInViaBlack&characterId=" +
                                          characterProtoID,
                                      true)
      ->Commit();
}

// --- opening and closing

void PrestigeHub::OnEnter(const Json::Value& query) {
  _characterProtoID = query["characterId"].Text();
  const auto hero = HeroOf(_characterProtoID);
  if (!hero->GetPrototype()) throw std::invalid_argument("There is no hero " + _characterProtoID);
  EventManager& events = App().GetEventManager();
  _heard.On(events, HeroPrestigeUC::PrestigeCharactersLoaded,
            {this, &PrestigeHub::OnPrestigeCharactersLoaded});
  _heard.On(events, Profile::ProfileLoadedEventName, {this, &PrestigeHub::UpdateInfo});
  UITopBarHub::Show(
      *this,
      {.name = T("prestige_title"), .currencies = {"PrestigeToken"}, .onBack = {this, &PrestigeHub::OnBack}});
  HeroPickerItemController::Place(Files::heroPrefab_125, *heroPickerAnchor, *hero);
  characterNameLabel->SetText(NameOf(*hero));
  characterTaglineLabel->SetText(SubnameOf(*hero));
  DrawPrestigedStats(*hero);
  UpdateInfo();
  if (App().GetProfile().ProfileData().HasSeen(FTUESeenFlags::PrestigeFirstTime)) return;
  PrestigeInfoPopupHub::Show();
  App().GetProfile().ProfileData().TryMarkAsSeen(FTUESeenFlags::PrestigeFirstTime);
  TrackingManager::Current().TrackPrestigeFTUESeen(*hero);
}

void PrestigeHub::OnBack() {
  Screens::Leave(PanelId);
}

// --- what it gives

void PrestigeHub::DrawPrestigedStats(const CharacterInstance& hero) {
  const float now = hero.PrestigeMultiplier();
  const float next = now + App().GetProgressionDataManager().PrestigeConfigData().PrestigeMultiplier();
  for (const auto& [stat, name] : {std::pair(HeroStat::Strength, "stat_strength_name"),
                                   std::pair(HeroStat::Intelligence, "stat_intelligence_name"),
                                   std::pair(HeroStat::Agility, "stat_agility_name"),
                                   std::pair(HeroStat::Stamina, "stat_stamina_name")}) {
    const auto value = [&, stat = stat](float multiplier) {
      return RoundToInt(hero.GetBaseStat(stat, hero.Rank(), hero.Level(), multiplier));
    };
    const auto bonus = [plain = static_cast<float>(value(1))](float multiplier) {
      return "+" + std::to_string(RoundToInt((multiplier - 1) * plain));
    };
    stats->Add(T(name), std::to_string(value(now)), std::to_string(value(next)),
               std::to_string(value(1)) + "  " + bonus(now) + "  >  " + bonus(next));
  }
  currentPower->SetText(Culture::Format(hero.GetPower(hero.Rank(), hero.Level(), now)));
  newPower->SetText(Culture::Format(hero.GetPower(hero.Rank(), hero.Level(), next)));
}

// --- what it costs

void PrestigeHub::UpdateInfo() {
  Profile& player = App().GetProfile();
  const auto hero = HeroOf(_characterProtoID);
  _costData =
      App().GetProgressionDataManager().PrestigeConfigData().GetPrestigeCostData(hero->PrestigeCount());
  if (!_costData) return;  // this was the last time, and the screen is about to close
  _currencyCost = player.GetCost(_costData->CostID).value_or(std::vector<Currency>());

  const auto shard = hero->GetShardPrototype();
  const int32_t held = player.InventoryManager().ShardInventoryData.GetItemStackCount(shard->ProtoID);
  const bool hasShards = held >= _costData->CharacterShards;
  FrameworkHelpers::ClearChildrenUnderRootObject(shardsIconPlaceholder->Owner());
  Helpers::CreateShardItemUIElement(App(), shardsIconPlaceholder, *shard, 0,
                                    Helpers::ElementFragmentSize::_52, false);
  shardCountLabel->SetText(OwnedOf(held, _costData->CharacterShards));
  prestigeDesciption->SetText(T(hasShards ? "prestige_ready" : "prestige_shards_missing"));
  SetShown(buyButton, !hasShards);
  buyButton->SetEnabled(AreShardsSold(_characterProtoID));
  findButton->SetActive(!hasShards);

  if (!_currencyCost.empty()) {
    const Currency& price = _currencyCost.front();
    if (const auto record = CurrencyPrototype::GetCurrency(App().GetCharacterAttributeIndex(),
                                                           App().GetProtoDB(), price.Type))
      currencyIcon->SetSpriteName(record->SpriteName);
    currencyCountLabel->SetText(OwnedOf(player.ProfileData().GetCurrencyRaw(price.Type), price.Value));
  }
  SetShown(prestigeButton, hasShards);
  prestigeButton->UpdateCurrency(_currencyCost, T("tf_btnprestige"), "", "",
                                 {.showInvalidClickMessage = false, .currencyPrompt = true});
}

void PrestigeHub::OnBuyShards() {
  BuyShards(_characterProtoID);
}

void PrestigeHub::OnFindShards() {
  if (!_costData) return;
  FindFrameHubParam{.findType = "Shard",
                    .findId = HeroOf(_characterProtoID)->GetShardPrototype()->ProtoID,
                    .findAmount = _costData->CharacterShards,
                    .findCharId = _characterProtoID}
      .Show();
}

// --- the new beginning

void PrestigeHub::SetPrestigeButton(bool enabled) {
  prestigeButton->SetEnableState(enabled);
}

void PrestigeHub::ShowPrestigeConfirmPopup() {
  TrackingManager::Current().TrackCharacterSeenPrestigePopup(*HeroOf(_characterProtoID));
  SetPrestigeButton(false);
  const auto refused = [this](const std::string& reason) {
    LoggingManager::LogWarning("PrestigeHub: " + reason);
    SetPrestigeButton(true);
    Helpers::QueueBasicPopup(T("prestige_refused_title"), T("prestige_refused_text"), T("tf_continue"));
  };
  const auto confirmed = [this, refused] {
    App().GetHeroPrestigeController().PrestigeHero(_characterProtoID, _currencyCost, {this, refused});
  };
  PrestigeConfirmPopupController::ShowPopup(_characterProtoID, {this, confirmed},
                                            {this, [this] { SetPrestigeButton(true); }});
}

// The hero's page is behind this screen, and shows the change.
void PrestigeHub::OnPrestigeCharactersLoaded() {
  const auto finished = [hero = _characterProtoID] {
    App().GetEventManager().QueueEvent(HeroEvents::PrestigeFinished, hero);
  };
  const auto play = [hero = _characterProtoID, finished] {
    App().GetEventManager().QueueEvent(HeroEvents::Prestige, HeroSpawnLegendaryData{hero, finished});
  };
  Screens::Leave(PanelId, Action<>(play));
}
