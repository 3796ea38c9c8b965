#include "game/alliance/NotInAllianceHub.h"

#include "game/alliance/AllianceHub.h"
#include "game/alliance/AllianceJoinController.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

static const Json::Registered<NotInAllianceHub> registered;

namespace {

// What alliances are good for. The layout says it all.
class AllianceStoreHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceStoreHub>& type) { type.Base<AllianceViewElement>(); }
  void Setup(const Json::Value&) override {}
};
const Json::Registered<AllianceStoreHub> registeredStore;

constexpr const char* pending = "pendingAlliance";  // in the screen's parameter
constexpr std::string_view formEvents[] = {NotInAllianceHub::UpdateAllianceNameEventName.name,
                                           NotInAllianceHub::UpdateAllianceDescriptionEventName.name,
                                           NotInAllianceHub::UpdateAlliancePrivacyEventName.name,
                                           NotInAllianceHub::UpdateAllianceEmblemEventName.name};

}  // namespace

void NotInAllianceHub::Describe(Type<NotInAllianceHub>& type) {
  type.Base<BaseAllianceHUB>();
}

// Whoever was in an alliance until now does not come back to its screen.
void NotInAllianceHub::Show(AllianceTabType tab) {
  BaseAllianceHUB::Show(UIKey, "DefaultScreenLayer", "notInAlliance", tab);
  App().GetUIManager().KillLastUI(AllianceHub::UIKey);
}

std::span<const BaseAllianceHUB::Tab> NotInAllianceHub::Tabs() const {
  static constexpr Tab all[] = {{AllianceTabType::Join, "AllianceJoinUI"},
                                {AllianceTabType::Create, "AllianceCreateUI"},
                                {AllianceTabType::Store, "AllianceStoreUI"}};
  return all;
}

void NotInAllianceHub::OnEnter(int32_t direction, const std::any& param) {
  _currentAllianceData = AllianceInfoData(Parameter::Require<Json::Value>(param)[pending]);
  for (const std::string_view event : formEvents) App().GetEventManager().AddListener(this, event);
  BaseAllianceHUB::OnEnter(direction, param);
}

void NotInAllianceHub::OnExit(int32_t direction) {
  if (!OstrelApp::Instance()) return;
  BaseAllianceHUB::OnExit(direction);
  for (const std::string_view event : formEvents) App().GetEventManager().DetachListener(this, event);
}

void NotInAllianceHub::OnBack() {
  App().GetAllianceJoinController().ClearSearchData();
  BaseAllianceHUB::OnBack();
}

Json::Value NotInAllianceHub::DataFor(AllianceTabType tab) const {
  return tab == AllianceTabType::Create ? _currentAllianceData.ConvertToJson() : Args();
}

bool NotInAllianceHub::HandleEvent(const IEvent& event) {
  AllianceInfoData& form = _currentAllianceData;
  if (const auto* name = event.Read(UpdateAllianceNameEventName)) form.name = *name;
  if (const auto* text = event.Read(UpdateAllianceDescriptionEventName)) form.description = *text;
  if (const auto* isPrivate = event.Read(UpdateAlliancePrivacyEventName)) form.isPrivate = *isPrivate;
  if (const auto* emblem = event.Read(UpdateAllianceEmblemEventName)) form.emblem = *emblem;
  if (std::ranges::count(formEvents, event.GetName()) > 0) Args().SetItem(pending, form.ConvertToJson());
  return BaseAllianceHUB::HandleEvent(event);
}
