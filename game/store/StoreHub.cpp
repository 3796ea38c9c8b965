#include "game/store/StoreHub.h"

#include "game/cellar/Fields.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/KnownIds.h"
#include "game/hub/SkyholmDoor.h"
#include "game/store/ButtonTab.h"
#include "game/store/StoreCardHub.h"
#include "game/store/StoreManagerV2.h"
#include "game/store/StoreTabHub.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/widgets/UITopBarHub.h"
#include "json/Converter.h"

namespace {

const Json::Registered<StoreHub> registered;

StoreProductType TabNamed(const std::string& name) {
  if (name == "heroes") return StoreProductType::Packs;
  for (const auto& [member, value] : EnumTableOf(StoreProductType()).Members()) {
    if (LowerCase(std::string(member)) == LowerCase(name)) return static_cast<StoreProductType>(value);
  }
  return StoreProductType::None;
}

// "vorsk://skyholm?room=store&tab=energy", or "&product=..." for a certain offer
const SkyholmDoor door("store", SkyholmDoor::AlsoByLink, [](const URLHandler::Arguments& query) {
  const std::string tab = URLHandler::FirstValue(query, "tab");
  StoreHub::Show(tab.empty() ? URLHandler::FirstValue(query, "product") : "", TabNamed(tab));
});

void Open(const Screens::Arguments& wanted) {
  Screens::Open(StoreHub::UIKey, UILayerEnums::StorePopupLayer, wanted);
}

}  // namespace

void StoreHub::Describe(Type<StoreHub>& type) {
  type.Base<UIElement>();
  type.Field("waiting", &StoreHub::waiting);
}

void StoreHub::Show(StoreProductType productType) {
  Open({{"productType", std::string(Json::NameOf(productType))}});
}

void StoreHub::Show(const Reward& reward) {
  Open({{"rewardType", reward.Type}, {"rewardId", reward.ID}, {"rewardRank", std::to_string(reward.Rank)}});
}

void StoreHub::Show(const std::string& productName, StoreProductType productType) {
  Open({{"productType", std::string(Json::NameOf(productType))}, {"productName", productName}});
}

// --- opening and closing

void StoreHub::OnEnter(int32_t, const std::any& param) {
  const Json::Value* given = Parameter::Read<Json::Value>(param);
  _args = given ? *given : Json::Value::Object();
  StoreManagerV2& store = App().GetStoreManagerV2();
  App().CheckBackgroundRelaunch = false;  // a payment may take a while
  _topbarHub = UITopBarHub::Show(*this, {.name = T("tf_storeButton"),
                                         .currencies = {Currency::HeroPoints, Currency::Tempus},
                                         .onBack = {this, &StoreHub::OnBack}});
  // After each of these events, the offers may have changed.
  _heard.OnAny(App().GetEventManager(),
               {StoreManagerV2::StorePurchasedSuccessful.name, StoreManagerV2::OffersRenewed.name,
                StoreManagerV2::FailPurchasedRefreshedOfferEvent.name},
               {this, &StoreHub::ShowTabAgain});
  store.RefreshOffers({this, &StoreHub::OnOffersRefreshed}, {this, &StoreHub::OnBack});
  if (!store.SeenStoreToday()) store.SendSeenStoreToday();
}

void StoreHub::OnExit(int32_t) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  app->CheckBackgroundRelaunch = true;
  for (const Ref<StoreTabHub>& tab : _tabs) tab->Teardown();
  _tabs.clear();
  _currentTab = nullptr;
}

void StoreHub::OnBack() {
  if (!IsEntered() || App().GetUIManager().QueueIsBusy()) return;
  Screens::Leave(UIKey);
}

// --- the tabs

void StoreHub::OnOffersRefreshed() {
  if (IsEntered()) App().GetStoreManagerV2().RequestInAppProductData(false, {this, &StoreHub::Init});
}

void StoreHub::Init() {
  if (!IsEntered()) return;
  waiting->SetActive(false);
  const StoreProductType requested = RequestedTab();
  const std::string productName = _args["productName"].Text();
  if (_tabs.empty()) _tabs = Owner().GetAllInTree<StoreTabHub>();
  Ref<StoreTabHub> start = _tabs.at(0);
  for (const Ref<StoreTabHub>& tab : _tabs) {
    tab->Owner().SetActive(false);
    if (tab->storeProductType == requested) start = tab;
  }
  LoadCategory(start, productName);
  if (productName.empty()) PointOutFirstParcel();  // otherwise the player has come for a certain offer
}

// The tutorial may have sent the player here to buy it.
void StoreHub::PointOutFirstParcel() const {
  for (const Ref<StoreCardHub>& card : _currentTab->Owner().GetAllInTree<StoreCardHub>()) {
    if (card->Owner().Name() != KnownIds::Current().firstPurchase) continue;
    UIHighlight::On(card->Owner(), "FirstPurchaseHighlight");
    App().GetFTUEManager().TriggerEvent("FirstStoreView");
    return;
  }
}

// A named offer takes precedence over a reward, and both take precedence over a tab.
StoreProductType StoreHub::RequestedTab() const {
  const StoreManagerV2& store = App().GetStoreManagerV2();
  if (const Offer offer = store.GetOffer(_args["productName"].Text()))
    return offer->alsoInSpecialTab ? StoreProductType::Special : offer->type;
  Reward reward;
  reward.Type = _args["rewardType"].Text();
  reward.ID = _args["rewardId"].Text();
  reward.Rank = _args["rewardRank"].AsInt();
  if (!reward.Type.empty() && !reward.ID.empty()) return store.GetTab(reward);
  return Json::Converter::AsEnum<StoreProductType>(_args["productType"]);
}

void StoreHub::LoadCategory(const Ref<StoreTabHub>& tab, const std::string& productName) {
  if (_currentTab) {
    _currentTab->Hide();
    _currentTab->Owner().SetActive(false);
  }
  tab->Owner().SetActive(true);
  tab->Show(productName, _topbarHub);
  _currentTab = tab;
  for (const Ref<ButtonTab>& button : Owner().GetAllInTree<ButtonTab>())
    button->SetOn(button->storeProductType == tab->storeProductType);
  _args.SetItem("productType", Json::NameOf(tab->storeProductType));
  _args.SetItem("rewardType", "");
  _args.SetItem("rewardId", "");
}

void StoreHub::ShowTabAgain() {
  if (_currentTab) LoadCategory(_currentTab, "");
}

void StoreHub::SwitchCategory(StoreProductType productType) {
  const auto tab =
      std::ranges::find(_tabs, productType, [](const auto& one) { return one->storeProductType; });
  if (tab == _tabs.end()) return;
  _args.SetItem("productName", "");
  LoadCategory(*tab, "");
}
