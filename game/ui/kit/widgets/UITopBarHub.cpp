#include "game/ui/kit/widgets/UITopBarHub.h"

#include "engine/content/Resources.h"
#include "engine/objects/Layout.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/TextBlock.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/App.h"
#include "game/common/DoOnComponentCallback.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/records/Reward.h"
#include "game/data/tables/CostManager.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/currency/CurrencyContainerController.h"
#include "game/ui/kit/currency/ProfileDataViewCurrencyElement.h"
#include "game/ui/kit/widgets/NativeShareController.h"

static const Json::Registered<UITopBarHub> registered;

namespace {

void DropIn(Object& object, Vec3 place, float time) {
  object.SetLocalPosition(object.LocalPosition() + Vec3(0, 100, 0));
  TweenPosition::Begin(object, time, place);
}

}  // namespace

void UITopBarHub::Describe(Type<UITopBarHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(UITopBarHub, topBarName, CurrencyTable, CurrencyTemplate, topBar, infoBar, backButton,
              homeButton);
  type.Operation("OnBackClicked", &UITopBarHub::OnBackClicked);
  type.Operation("OnOptionsClicked", &UITopBarHub::OnOptionsClicked);
  type.Operation("OnHomeButtonClicked", &UITopBarHub::OnHomeButtonClicked);
}

Ref<UITopBarHub> UITopBarHub::Show(UIElement& screen, UITopBarParams topBarParams) {
  topBarParams.name = TextBlock::StripMarkup(topBarParams.name);  // it may contain a player's name
  const Ref<Object> made =
      App().GetUIManager().ReplaceLayer(UILayerEnums::TopBarLayer, std::string(UIKey),
                                        std::make_shared<UITopBarParams>(std::move(topBarParams)));
  const Ref<UITopBarHub> bar = made ? made->Get<UITopBarHub>() : nullptr;
  if (bar) screen.Owner().Add<DoOnComponentCallback>().onDestroy = {bar.Get(), &UITopBarHub::Remove};
  return bar;
}

void UITopBarHub::Remove() {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetUIManager().RemoveFromLayer(UILayerEnums::TopBarLayer, &Owner());
}

void UITopBarHub::OnEnter(int32_t, const std::any& param) {
  Params = Parameter::Record<UITopBarParams>(param);
  if (Params) {
    if (topBarName) topBarName->SetText(Params->name);
    if (Params->onBack) ShowBackButton();
    const Ref<OstrelApp> app = OstrelApp::Instance();
    if (!app) return;
    RebuildCurrencies(*app, *Params);
  }
  if (!topBar || !CurrencyTable) return;
  _topBarDefaultPos = topBar->LocalPosition();
  _topBarTableDefaultPos = CurrencyTable->Owner().LocalPosition();
}

// --- the counters

void UITopBarHub::RebuildCurrencies(OstrelApp& app, const UITopBarParams& params) {
  if (topBarName && !params.name.empty()) topBarName->SetText(params.name);
  _containers.clear();
  FrameworkHelpers::ClearChildrenUnderRootObject(CurrencyTable->Owner());
  for (const std::string& currency : params.currencies) AddCounter(app, currency, params.characterProtoId);
  AddNativeShareButtonIfNecessary(app);
  CurrencyTable->Reposition();
}

void UITopBarHub::ShowCurrenciesOf(const std::vector<Currency>& price, const std::vector<Reward>& rewards) {
  std::vector<std::string>& names = Params->currencies;
  names.clear();
  const auto add = [&names](const std::string& name) {
    if (!name.empty() && std::ranges::count(names, name) == 0 && std::ssize(names) < CurrencyNumSoftMax)
      names.push_back(name);
  };
  for (const Currency& cost : price) add(cost.Type);
  for (const Reward& reward : rewards) {
    if (reward.Type == Reward::RewardCurrency) add(CostManager::GetCurrencyFromCurrencyProto(reward.ID));
  }
  RebuildCurrencies(App(), *Params);
}

void UITopBarHub::AddCounter(OstrelApp& app, const std::string& currency,
                             const std::string& characterProtoId) {
  const auto params = std::make_shared<CurrencyContainerController::CurrencyContainerParams>();
  params->currencyProto =
      CurrencyPrototype::GetCurrency(app.GetCharacterAttributeIndex(), app.GetProtoDB(), currency);
  params->amount = CurrencyView::HeroAmount(currency, characterProtoId)
                       .value_or(app.GetProfile().ProfileData().GetCurrencyRaw(currency));
  params->suppressAnimation = true;
  params->characterProtoId = characterProtoId;

  const Ref<Object> counter = AddToTable(CurrencyTemplate->Owner(), currency);
  counter->Get<CurrencyContainerController>()->InvokeOnEnter(1, params);
  const Ref<ProfileDataViewCurrencyElement> view = counter->GetInTree<ProfileDataViewCurrencyElement>();
  view->CurrencyType = currency;
  view->CharacterProtoId = characterProtoId;
}

void UITopBarHub::AddNativeShareButtonIfNecessary(const OstrelApp& app) {
  if (!app.GetGlobalConfig().enableNativeShare || !Params || !Params->includeNativeShare) return;
  const Ref<Template> layout = Resources::Load<Template>("Prefabs/UI/NativeShareButton");
  if (!layout) return;
  const Ref<Object> button = AddToTable(layout->Root(), "nativeShare");
  if (const Ref<NativeShareController> share = button->Get<NativeShareController>())
    share->SetName(Params->name);
}

Ref<Object> UITopBarHub::AddToTable(const Object& original, const std::string& key) {
  const Ref<Object> copy = Object::Copy(original, &CurrencyTable->Owner());
  copy->SetActive(true);
  copy->ResetLocalPlace();
  return _containers[key] = copy;
}

Ref<Object> UITopBarHub::TryGetCurrencyTransform(std::string_view currency) const {
  const auto found = _containers.find(currency);
  return found == _containers.end() ? nullptr : found->second;
}

void UITopBarHub::ForceUpdateCurrencyViews(std::string_view currencyType) {
  for (const auto& view : CurrencyTable->Owner().GetAllInTree<ProfileDataViewCurrencyElement>()) {
    if (view->CurrencyType == currencyType) view->ForceUpdateView();
  }
}

// --- the bar

// It gets the corner, and the parts that were there move to the right.
void UITopBarHub::ShowBackButton() {
  constexpr int32_t gap = 8;
  backButton->Owner().SetActive(true);
  for (const Ref<Widget>& moved : {homeButton, Ref<Widget>(topBarName)})
    moved->anchors.left.offset += backButton->Width() + gap;
}

void UITopBarHub::tweenInFromTop(float time) {
  DropIn(CurrencyTable->Owner(), _topBarTableDefaultPos, time);
  DropIn(*topBar, _topBarDefaultPos, time);
}

void UITopBarHub::hideInfo() {
  if (infoBar) infoBar->SetActive(false);
}
