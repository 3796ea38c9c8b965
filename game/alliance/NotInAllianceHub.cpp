#include "game/alliance/NotInAllianceHub.h"

#include "game/alliance/AllianceHub.h"
#include "game/alliance/AllianceJoinController.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

static const Json::Registered<NotInAllianceHub> registered;

namespace {

// Explains what alliances are good for. All of it is in the layout.
class AllianceStoreHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceStoreHub>& type) { type.Base<AllianceViewElement>(); }
  void Setup(const Json::Value&) override {}
};
const Json::Registered<AllianceStoreHub> registeredStore;

constexpr const char* pending = "pendingAlliance";  // in the screen's parameter

}  // namespace

void NotInAllianceHub::Describe(Type<NotInAllianceHub>& type) {
  type.Base<BaseAllianceHUB>();
}

// Also removes the screen of the player's last alliance, so that the way back does not lead there.
void NotInAllianceHub::Show(AllianceTabType tab) {
  BaseAllianceHUB::Show(UIKey, UILayerEnums::DefaultScreenLayer, "notInAlliance", tab);
  App().GetUIManager().KillLastUI(AllianceHub::UIKey);
}

std::span<const BaseAllianceHUB::Tab> NotInAllianceHub::Tabs() const {
  static constexpr Tab all[] = {{AllianceTabType::Join, "AllianceJoinUI"},
                                {AllianceTabType::Create, "AllianceCreateUI"},
                                {AllianceTabType::Store, "AllianceStoreUI"}};
  return all;
}

void NotInAllianceHub::OnEnter(const Json::Value& args) {
  _currentAllianceData = AllianceInfoData(args[pending]);
  const auto keep = [this](auto change, auto member) {
    const auto changed = [this, member](const auto& value) {
      _currentAllianceData.*member = value;
      Args().SetItem(pending, _currentAllianceData.ConvertToJson());
    };
    _heard.On(App().GetEventManager(), change, {this, changed});
  };
  keep(UpdateAllianceNameEventName, &AllianceInfoData::name);
  keep(UpdateAllianceDescriptionEventName, &AllianceInfoData::description);
  keep(UpdateAlliancePrivacyEventName, &AllianceInfoData::isPrivate);
  keep(UpdateAllianceEmblemEventName, &AllianceInfoData::emblem);
  BaseAllianceHUB::OnEnter(args);
}

void NotInAllianceHub::OnBack() {
  App().GetAllianceJoinController().ClearSearchData();
  BaseAllianceHUB::OnBack();
}

Json::Value NotInAllianceHub::DataFor(AllianceTabType tab) const {
  return tab == AllianceTabType::Create ? _currentAllianceData.ConvertToJson() : Args();
}
