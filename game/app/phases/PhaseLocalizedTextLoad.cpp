#include "game/cellar/Files.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/OstrelApp.h"

namespace {

// Loads the texts of the player's language.
class PhaseLocalizedTextLoad final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp&) override { _texts->Teardown(); }
  PhaseResponse Update(BaseApp&) override { return _response; }

 private:
  void LocalizedTextMappingLoaded();

  LocalizationManager* _texts = nullptr;
  PhaseResponse _response = PhaseResponse::Normal;
};
const Json::Registered<PhaseLocalizedTextLoad> registered;

void PhaseLocalizedTextLoad::Setup(BaseApp& hostApp) {
  hostApp.GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, "Loading strings...");
  _texts = &static_cast<OstrelApp&>(hostApp).GetLocalizationManager();
  _texts->LoadMappingFile(Files::localizedTextToLanguageMapping,
                          {this, &PhaseLocalizedTextLoad::LocalizedTextMappingLoaded});
}

void PhaseLocalizedTextLoad::LocalizedTextMappingLoaded() {
  _response = PhaseResponse::Abort;  // remains so if there is no text at all
  const std::string& language = _texts->LanguageToUse();
  const std::string file = _texts->GetLocalizedTextFilename(language);
  _response = PhaseResponse::Normal;
  _texts->LoadLocalizedText(file, {this, [this] { _response = PhaseResponse::Finished; }});
  LocalizationManager::SetCulture(language);
}

}  // namespace
