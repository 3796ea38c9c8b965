#include "game/arena/MapPanelPopupRetreatConfirmUIController.h"

#include "engine/toolkit/Label.h"
#include "game/arena/MapPanelPvPBaseUIController.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/MatchmakingBandPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/profile/PvPNodeInstance.h"
#include "game/ui/framework/UIManager.h"

static const Json::Registered<MapPanelPopupRetreatConfirmUIController> registered;

void MapPanelPopupRetreatConfirmUIController::Describe(Type<MapPanelPopupRetreatConfirmUIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MapPanelPopupRetreatConfirmUIController, messageBody);
  type.Operation("OnCancel", &MapPanelPopupRetreatConfirmUIController::OnCancel);
  type.Operation("OnRetreat", &MapPanelPopupRetreatConfirmUIController::OnRetreat);
}

void MapPanelPopupRetreatConfirmUIController::OnEnter(int32_t, const std::any& param) {
  if (const auto* panel = Parameter::Read<Ref<MapPanelPvPBaseUIController>>(param)) controller = *panel;
  const auto band =
      controller && controller->PvPNode()
          ? App().GetProtoDB().GetPrototype<MatchmakingBandPrototype>(controller->PvPNode()->MatchmakingBand)
          : nullptr;
  const int64_t minutes = band ? band->CooldownAfterAbandon / 60 : 0;
  messageBody->SetText(T("tf_retreat_confirm_body", {{"minutes", std::to_string(minutes)}}));
}

void MapPanelPopupRetreatConfirmUIController::OnRetreat() {
  const Ref<MapPanelPvPBaseUIController> panel = controller;
  Close();
  if (panel) panel->OnRetreatConfirmed();
}

void MapPanelPopupRetreatConfirmUIController::Close() {
  UIElement::Close();
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultPopoverLayer);
}
