#include "game/alliance/chat/ChatCombatHub.h"

#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/alliance/chat/ChatTickerHub.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<ChatCombatHub> registered;

using Cinematic = ChoreographyNodeCameraAnimation;

static void Explain(const std::string& title, const std::string& text) {
  GenericConfirmController::ShowPopup({.title = T(title),
                                       .body = T(text),
                                       .okButton = T("tf_continue"),
                                       .hasCancelButton = false,
                                       .layer = UILayerEnums::DefaultScreenOverlayLayer});
}

void ChatCombatHub::Describe(Type<ChatCombatHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(ChatCombatHub, chatTickerHub, chatButton, chatIcon);
  type.Operation("OnChatClick", &ChatCombatHub::OnChatClick);
}

void ChatCombatHub::Show() {
  App().GetUIManager().Show(UIKey, {}, static_cast<int32_t>(UIGroupStack::ShowFlag::Overlay),
                            UILayerEnums::DefaultHUDLayer, nullptr, {},
                            static_cast<int32_t>(TendrilFlag::NoNavigation));
}

void ChatCombatHub::OnEnter(int32_t, const std::any&) {
  EventManager& events = App().GetEventManager();
  _heard.On(events, Cinematic::CinematicCameraStartedEvent,
            {this, [this] { TweenAlpha::Begin(Owner(), 0, 0); }});
  _heard.On(events, Cinematic::CinematicCameraEndedEvent,
            {this, [this] { TweenAlpha::Begin(Owner(), 0.14f, 1); }});
  const ChatController& chat = App().GetChatController();
  const bool passesBy = chat.EnableChat() && chat.EnableCombatFeedChat() && chat.EnableFeedChat();
  chatTickerHub->Owner().SetActive(passesBy);
  if (passesBy) chatTickerHub->Setup(ChatGroup::Global);
  if (chat.EnableChat()) return;
  chatIcon->SetSpriteName("icon_combat_chat_default");
  chatButton->onClick.Set({this, &ChatCombatHub::OnDeactivatedChatClick});
}

void ChatCombatHub::OnExit(int32_t) {
  chatTickerHub->Teardown();
  _heard.End();
}

void ChatCombatHub::OnChatClick() {
  Explain("tf_chat_combat_title", "tf_chat_combat_desc");
}

void ChatCombatHub::OnDeactivatedChatClick() {
  Explain("tf_chat_combat_deactivated_title", "tf_chat_combat_deactivated_desc");
}
