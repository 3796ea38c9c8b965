#include "game/alliance/BaseAllianceHUB.h"

#include "engine/content/Resources.h"
#include "engine/objects/Layout.h"
#include "engine/toolkit/Widget.h"
#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceScreens.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/widgets/TabRow.h"
#include "game/ui/kit/widgets/UITopBarHub.h"
#include "json/Converter.h"

using namespace AllianceScreens;

void BaseAllianceHUB::Describe(Type<BaseAllianceHUB>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(BaseAllianceHUB, tabs, tabParent);
}

void BaseAllianceHUB::Show(const char* uiKey, UILayerEnums layer, const char* trackedAs,
                           AllianceTabType tab) {
  TrackingManager::Current().TrackUINavigationEntered("game", trackedAs);
  Screens::Open(uiKey, layer, {{"tabType", std::string(Json::NameOf(tab))}});
}

void BaseAllianceHUB::OnEnter(const Json::Value& args) {
  _args = args;
  _heard.On(App().GetEventManager(), SelectTabEventName, {this, &BaseAllianceHUB::SelectTab});

  AllianceController& alliances = App().GetAllianceController();
  if (alliances.GetAllianceCacheProfile().JustJoinedAlliance()) alliances.SetJustJoinedAllianceFlag();
  if (alliances.GetAllianceCacheProfile().JustRejectedByAlliance()) alliances.SetJustRejectedbyAllianceFlag();

  tabs->Setup(static_cast<int32_t>(Tabs().size()), {this, [this](int32_t index) {
                                                      App().GetEventManager().TriggerEvent(
                                                          SelectTabEventName, Tabs()[index].type);
                                                    }});
  UITopBarHub::Show(*this, {.name = T(GetTopBarName()),
                            .includeNativeShare = true,
                            .currencies = {Currency::HeroPoints, Currency::Alliance},
                            .onBack = {this, &BaseAllianceHUB::OnBack}});
  const auto asked = Json::Converter::AsEnum(_args["tabType"], AllianceTabType::None);
  const bool isHere = std::ranges::find(Tabs(), asked, &Tab::type) != Tabs().end();
  App().GetEventManager().TriggerEvent(SelectTabEventName, isHere ? asked : Tabs().front().type);
  Introduce();
}

void BaseAllianceHUB::OnExit(int32_t) {
  if (!OstrelApp::Instance()) return;
  TearDownView();
  _heard.End();
}

void BaseAllianceHUB::OnBack() {
  Screens::Leave(PanelId);
}

// After the first hour's lessons, this explains once what alliances are.
void BaseAllianceHUB::Introduce() {
  ProfileData& player = App().GetProfile().ProfileData();
  if (!App().GetGlobalConfig().enableFTUE || !player.HasSeen(FTUESeenFlags::FTUEExtraZelbruntSwapEnd)) return;
  if (player.TryMarkAsSeen(FTUESeenFlags::FTUEExtraAllianceSocial))
    Notice("tf_alliance_social_ftue_title", T("tf_alliance_social_ftue_desc"), "tf_okay");
}

// --- tabs

Json::Value BaseAllianceHUB::DataFor(AllianceTabType) const {
  const auto& user = App().GetAllianceController().GetAllianceCacheProfile().UserData();
  return user ? user->ConvertToJson() : Json::Value::Object();
}

void BaseAllianceHUB::SelectTab(AllianceTabType tab) {
  const auto chosen = std::ranges::find(Tabs(), tab, &Tab::type);
  if (chosen == Tabs().end() || tab == _currentTab) return;
  _args.SetItem("tabType", Json::NameOf(tab));
  tabs->Select(static_cast<int32_t>(chosen - Tabs().begin()));
  BuildView(*chosen);
}

void BaseAllianceHUB::BuildView(const Tab& tab) {
  constexpr int32_t room = 1000;  // how many depths the panels of a view may use
  TearDownView();
  const Ref<Template> layout = Resources::Load<Template>("Prefabs/UI/Alliance/" + std::string(tab.layout));
  const Ref<Object> view = FrameworkUIHelpers::InstantiateUIPrefabObject(layout->Root(), tabParent);
  const int32_t depth = FrameworkUIHelpers::GetWidgetDepth(tabParent->Owner()) + 1;
  UILayer::OffsetDepth(*view, depth, depth + room - 1);
  _currentUI = view->Get<AllianceViewElement>();
  _currentTab = tab.type;
  _currentUI->Setup(DataFor(tab.type));
}

void BaseAllianceHUB::TearDownView() {
  _currentTab = AllianceTabType::None;
  if (!_currentUI) return;
  _currentUI->Teardown();
  Object::Destroy(Ref<Object>(&_currentUI->Owner()));
  _currentUI = nullptr;
}
