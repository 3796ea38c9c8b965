#include "game/inbox/letters/InboxUIHub.h"

#include "engine/objects/References.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmDoor.h"
#include "game/inbox/letters/InboxManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/widgets/UITopBarHub.h"
#include "json/Converter.h"

static const Json::Registered<InboxUIHub> registered;
static const SkyholmDoor door("inbox", SkyholmDoor::ByButton,
                              [](const URLHandler::Arguments&) { InboxUIHub::Show(InboxTab::Mail); });

void InboxUIHub::Describe(Type<InboxUIHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(InboxUIHub, tabGroup);
}

void InboxUIHub::Show(InboxTab tab, const std::string& messageId) {
  const std::string name(Json::NameOf(tab));
  FlowHelpers::CreateHandleUiUriChain(
      App().GetUIManager(), "Show Inbox " + name,
      Screens::Address(UIKey, UILayerEnums::DefaultScreenLayer, {{"tab", name}, {"message", messageId}}),
      true)
      ->Commit();
}

void InboxUIHub::OnEnter(const Json::Value& query) {
  _args = query;
  if (!_args["state"].IsObject()) _args.SetItem("state", Json::Value::Object());
  UITopBarHub::Show(*this, {.name = T("tf_inbox"),
                            .currencies = {"Tempus", "HeroPoints", "Energy"},
                            .onBack = {this, &InboxUIHub::Close}});
  _isOpen = true;
  tabGroup->Setup(_args["state"], Json::Converter::AsEnum<InboxTab>(_args["tab"]), _args["message"].Text(),
                  {this, &InboxUIHub::OnSwitchedToTab});
}

void InboxUIHub::OnExit(int32_t) {
  if (OstrelApp::Instance()) App().GetInboxManager().FlushReadData();
  _isOpen = false;
  tabGroup->Teardown();
}

void InboxUIHub::Close() {
  if (App().GetInboxManager().TransactionInProgress()) return;
  Screens::Leave(PanelId);
}

void InboxUIHub::OnSwitchedToTab(InboxTab tab) {
  _currentTab = tab;
  _args.SetItem("tab", Json::NameOf(tab));
  App().GetEventManager().QueueEvent(TabSwitchedEvent, tab);
}
