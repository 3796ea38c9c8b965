#include "game/alliance/chat/ChatLanguageHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/alliance/chat/ChatController.h"
#include "game/alliance/chat/ChatManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ChatConfigManager.h"
#include "game/hub/SkyholmState.h"
#include "game/system/options/OptionsUIController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "json/Text.h"

static const Json::Registered<ChatLanguageHub> registered;

void ChatLanguageHub::Describe(Type<ChatLanguageHub>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(ChatLanguageHub, LanguageTemplate, LanguageGrid);
  type.Operation("Close", &ChatLanguageHub::Close);
}

void ChatLanguageHub::Show(PopupImportance importance, Action<> onClose) {
  App().GetPopupManager().QueuePopup(UIKey, nullptr, UILayerEnums::DefaultScreenOverlayLayer, importance,
                                     std::move(onClose), false, SkyholmState::PopupSequence);
}

// Skips the first entry, the device's language, and "Chinese", whose two forms have rows of their own.
void ChatLanguageHub::Setup(const PopupData&, bool) {
  const std::vector<std::string> languages = App().GetLocalizationManager().GetSupportedLanguage();
  const std::string& now = App().GetProfile().ChatManager().ChatLanguage();
  for (size_t i = 1; i < languages.size(); ++i) {
    if (languages[i] != "Chinese") AddLanguage(languages[i], languages[i] == now);
  }
  LanguageGrid->Reposition();
}

void ChatLanguageHub::AddLanguage(const std::string& language, bool isChosen) {
  const Ref<Object> row = Object::Copy(*LanguageTemplate, &LanguageGrid->Owner());
  row->SetActive(true);
  row->ResetLocalPlace();
  row->GetInTree<Label>()->SetText(T(Json::AsciiLower(language)));
  if (const auto flag = App().GetChatConfigManager().TryGetLocaleFlag(language))
    row->FindChild("Flag")->Get<Sprite>()->SetSpriteName(*flag);
  const Ref<UIButton> button = row->GetInTree<UIButton>();
  button->onClick.Set({this, [this, language] { OnClick(language); }});
  if (isChosen) button->SetSpriteName("container_settings_box_highlight");
}

void ChatLanguageHub::OnClick(const std::string& language) {
  App().GetChatController().SetLanguage(language, {this, [this](const Json::Value&) { Close(); }}, {});
}

// --- the chat's language in the options

void OptionsUIController::ShowLanguage() {
  const std::string& language = App().GetProfile().ChatManager().ChatLanguage();
  LanguageText->SetText(T("options_chat_language", {{"language", T(Json::AsciiLower(language))}}));
}

void OptionsUIController::OnLanguageClicked() {
  ChatLanguageHub::Show(static_cast<PopupImportance>(static_cast<int32_t>(_importance) + 1), {});
}
