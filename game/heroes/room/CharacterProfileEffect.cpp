#include "game/heroes/room/CharacterProfileEffect.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroScreens.h"

static const Json::Registered<CharacterProfileEffect> registered;

void CharacterProfileEffect::Describe(Type<CharacterProfileEffect>& type) {
  type.Base<Component>();
  JSON_FIELDS(CharacterProfileEffect, vfxHeroPrefabs, vfxLegendaryPrefabs, heroGroundBase,
              legendaryGroundBase);
}

void CharacterProfileEffect::Setup(const std::string& characterProtoID) {
  _characterProtoID = characterProtoID;
  _heard.End();  // this also runs when the shown hero changes
  _heard.On(App().GetEventManager(), HeroEvents::BecomedALegend,
            {this, &CharacterProfileEffect::UpdateDisplay});
  UpdateDisplay();
}

void CharacterProfileEffect::UpdateDisplay() {
  const bool isLegend = !_characterProtoID.empty() && HeroScreens::HeroOf(_characterProtoID)->IsAscended();
  const auto show = [](const std::vector<Ref<Object>>& objects, bool shown) {
    for (const Ref<Object>& object : objects) {
      if (object) object->SetActive(shown);
    }
  };
  show(vfxHeroPrefabs, !isLegend);
  show({heroGroundBase}, !isLegend);
  show(vfxLegendaryPrefabs, isLegend);
  show({legendaryGroundBase}, isLegend);
}
