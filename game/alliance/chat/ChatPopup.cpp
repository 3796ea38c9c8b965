#include "game/alliance/chat/ChatPopup.h"

#include "engine/objects/References.h"
#include "game/alliance/chat/ChatHub.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmDoor.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

static const Json::Registered<ChatPopup> registered;
static const SkyholmDoor door("chat", SkyholmDoor::ByButton, [](const URLHandler::Arguments&) {
  const ChatController& chat = App().GetChatController();
  ChatPopup::Show(chat.TryGetChatGroup(ChatGroup::Alliance) ? ChatGroup::Alliance : ChatGroup::Global);
});

void ChatPopup::Describe(Type<ChatPopup>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(ChatPopup, chatHub);
}

void ChatPopup::Show(const std::string& groupID) {
  TrackingManager::Current().TrackUINavigationEntered("game", "chat");
  Screens::Open(UIKey, UILayerEnums::StorePopupLayer, {{"groupID", groupID}});
}

void ChatPopup::OnEnter(const Json::Value& args) {
  _args = args;
  UITopBarHub::Show(*this, {.name = T("tf_chat_topbar_title"), .onBack = {this, &ChatPopup::OnBack}});
  chatHub->Setup(args["groupID"].Text(), {this, &ChatPopup::OnBack});
}

// Remembers the group, so that the chat comes back with it.
void ChatPopup::OnExit(int32_t) {
  if (!OstrelApp::Instance()) return;
  _args.SetItem("groupID", chatHub->CurrentGroup());
  chatHub->Teardown();
}

void ChatPopup::OnBack() {
  Screens::Leave(UIKey);
}
