#include "game/ui/kit/styles/FancyFontMapper.h"

#include "engine/device/Device.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/OstrelApp.h"

static const Json::Registered<FancyFontMapper> registered;

void FancyFontMapper::FontMapping::Describe(Type<FontMapping>& type) {
  type.Field("Language", &FontMapping::Language);
  type.Field("Font", &FontMapping::Font_);
}

void FancyFontMapper::Describe(Type<FancyFontMapper>& type) {
  type.Base<Component>();
  type.Field("DefaultFont", &FancyFontMapper::DefaultFont);
  type.Field("Mappings", &FancyFontMapper::Mappings);
}

Ref<Font> FancyFontMapper::GetFancyFont(const Ref<Font>& currentFont) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return currentFont ? currentFont : DefaultFont;
  if (!_currentMapping)
    ResolveFontMapping(app->GetOptionsManager().GetString(OptionsManager::LocaleKey, Device::Language()));
  return _currentMapping && _currentMapping->Font_ ? _currentMapping->Font_ : DefaultFont;
}

void FancyFontMapper::ResolveFontMapping(const std::string& language) {
  for (const FontMapping& mapping : Mappings) {
    if (mapping.Language == language) _currentMapping = mapping;
  }
}
