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
  if (const Ref<Label> label = Owner().Get<Label>()) _key = label->Text();
}

void LocalizedText::OnFirstFrame() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  const Ref<Label> label = Owner().Get<Label>();
  if (!app || !label || !IsTextId(_key) || label->Text() != _key) return;
  const LocalizationManager& texts = app->GetLocalizationManager();
  label->SetText(colorText ? Helpers::GetLocalizationColor(_key, texts) : texts.T(_key));
}
