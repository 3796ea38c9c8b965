#include "game/alliance/AllianceBar.h"

#include "engine/objects/References.h"
#include "game/alliance/chat/ChatPopup.h"
#include "game/alliance/chat/ChatTickerHub.h"
#include "game/hub/SkyholmDoor.h"

static const Json::Registered<AllianceBar> registered;

void AllianceBar::Describe(Type<AllianceBar>& type) {
  type.Base<Component>();
  JSON_FIELDS(AllianceBar, chatTickerHub);
  type.Operation("OpenChat", &AllianceBar::OpenChat);
  type.Operation("OpenStore", &AllianceBar::OpenStore);
}

void AllianceBar::OnFirstFrame() {
  chatTickerHub->Setup(ChatGroup::Alliance);
}

void AllianceBar::OpenChat() {
  ChatPopup::Show(ChatGroup::Alliance);
}

void AllianceBar::OpenStore() {
  SkyholmDoor::Open("store", {{"tab", {"Social"}}});
}
