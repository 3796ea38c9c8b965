#include "game/alliance/AllianceHub.h"

#include "engine/toolkit/Grid.h"
#include "game/alliance/AllianceController.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"

static const Json::Registered<AllianceHub> registered;

void AllianceHub::Describe(Type<AllianceHub>& type) {
  type.Base<BaseAllianceHUB>();
  JSON_FIELDS(AllianceHub, requestsTab, requestBadge);
}

void AllianceHub::Show(AllianceTabType tab) {
  BaseAllianceHUB::Show(UIKey, UILayerEnums::StorePopupLayer, "alliance", tab);
}

std::span<const BaseAllianceHUB::Tab> AllianceHub::Tabs() const {
  static constexpr Tab all[] = {{AllianceTabType::Alliance, "AllianceInfoUI"},
                                {AllianceTabType::Members, "AllianceMemberUI"},
                                {AllianceTabType::Requests, "AllianceRequestUI"}};
  return all;
}

void AllianceHub::OnEnter(const Json::Value& args) {
  BaseAllianceHUB::OnEnter(args);
  requestsTab->SetActive(false);
  requestBadge->Setup();
  _heard.On(App().GetEventManager(), AllianceController::OnGetAllianceHubInfo,
            {this, &AllianceHub::OnHubInfo});
  App().GetAllianceController().GetAllianceHubInfo();
}

void AllianceHub::OnExit(int32_t direction) {
  if (!OstrelApp::Instance()) return;
  requestBadge->Teardown();
  BaseAllianceHUB::OnExit(direction);
}

void AllianceHub::OnHubInfo(const Json::Value& info) {
  const bool mayAnswer = info["canAcceptMembership"].AsBoolean();
  requestsTab->SetActive(mayAnswer);
  requestsTab->Parent()->Get<Grid>()->Reposition();
  if (mayAnswer) App().GetAllianceController().GetAllianceCacheProfile().UpdateRequests(info);
}
