#include "game/ui/framework/LocalizedText.h"

#include "engine/toolkit/Label.h"
#include "game/app/OstrelApp.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/Helpers.h"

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
  label->SetText(colorText ? Helpers::GetLocalizationColor(key, texts) : texts.T(key));
}
