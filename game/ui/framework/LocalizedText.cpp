#include "game/ui/framework/LocalizedText.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"

static const Json::Registered<LocalizedText> registered;

void LocalizedText::Describe(Type<LocalizedText>& type) {
  type.Base<Component>();
  type.Field("colorText", &LocalizedText::colorText);
}

void LocalizedText::OnCreated() {
  if (const Ref<Label> label = Owner().Get<Label>()) _authored = label->Text();
}

void LocalizedText::OnFirstFrame() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  const Ref<Label> label = Owner().Get<Label>();
  if (!app || !label || !IsTextId(label->Text())) return;
  const std::string key = label->Text();
  const LocalizationManager& texts = app->GetLocalizationManager();
  // A player's name may look like an id.
  if (key != _authored && !key.starts_with("tf_") && texts.T(key) == "[" + key + "]") return;
  label->SetText(TextOf(key));
}

std::string LocalizedText::TextOf(const std::string& key) const {
  const LocalizationManager& texts = App().GetLocalizationManager();
  return colorText ? Helpers::GetLocalizationColor(key, texts) : texts.T(key);
}

void LocalizedText::ShowId(bool id) {
  const Ref<Label> label = Owner().Get<Label>();
  if (!label || !IsTextId(_authored)) return;
  const std::string text = TextOf(_authored);
  if (label->Text() == (id ? text : _authored)) label->SetText(id ? _authored : text);
}
