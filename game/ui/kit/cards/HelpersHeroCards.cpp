#include "game/ui/kit/cards/HelpersHeroCards.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

Ref<HeroPickerItemController> Helpers::AddHeroCard(const Ref<Component>& container, ElementFragmentSize size,
                                                   bool enforceUIPanel) {
  const Ref<Object> layout = GetDynamicPrefab("heroPrefab_", size);
  if (!layout) return nullptr;
  const auto card =
      FrameworkUIHelpers::InstantiateUIPrefab<HeroPickerItemController>(*layout, container, enforceUIPanel);
  LiftAboveContainer(card->Owner(), container);
  return card;
}

Ref<Object> Helpers::AddCharacterUItoComponent(const Heroes& characters, const Ref<Component>& component,
                                               const std::string& fragmentID, int32_t rank,
                                               int32_t prestigeCount, bool enforceUIPanel,
                                               bool basedOnYourInventory, ElementFragmentSize size,
                                               bool showLevelInsteadOfPowerScore) {
  const Ref<HeroPickerItemController> card =
      fragmentID.empty() ? nullptr : AddHeroCard(component, size, enforceUIPanel);
  if (!card) return nullptr;

  const OstrelApp& app = *OstrelApp::Instance();
  std::shared_ptr<CharacterInstance> hero = CharacterManager::GetCharacterByProtoId(fragmentID, characters);
  if (!hero) hero = GenerateCharacterInstance(app, fragmentID, fragmentID, rank, prestigeCount);
  card->Setup(nullptr, *hero, false, false, basedOnYourInventory);
  if (showLevelInsteadOfPowerScore && card->pwrLabel) {
    card->pwrLabel->SetText(
        app.GetLocalizationManager().T("tf_herolevel_levelbar", {{"value", Culture::Format(hero->Level())}}));
  }
  return &card->Owner();
}

Ref<Object> Helpers::AddSimpleCharacterUItoComponent(const SimpleHeroes& characters,
                                                     const Ref<Component>& component,
                                                     const std::string& fragmentID, bool enforceUIPanel,
                                                     ElementFragmentSize size) {
  const Ref<HeroPickerItemController> card =
      fragmentID.empty() ? nullptr : AddHeroCard(component, size, enforceUIPanel);
  if (!card) return nullptr;
  const auto hero = std::ranges::find(characters, fragmentID, &SimpleHeroes::value_type::ProtoId);
  if (hero != characters.end()) card->Setup(nullptr, *hero, false);
  return &card->Owner();
}

std::shared_ptr<CharacterInstance> Helpers::GenerateCharacterInstance(const OstrelApp& app,
                                                                      const std::string& id,
                                                                      const std::string& protoId,
                                                                      int32_t rank, int32_t prestigeCount) {
  const Json::Value record = Json::Value::Object({{"ID", id},
                                                  {"ProtoID", protoId},
                                                  {"Stamina", 100000},
                                                  {"Rank", rank},
                                                  {"PrestigeCount", prestigeCount}});
  return std::make_shared<CharacterInstance>(app.GetProfile().Services().design, record);
}

bool Helpers::ShowHeroProfileBadges() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  return app && &ShownProfile() == &app->GetProfile();
}
