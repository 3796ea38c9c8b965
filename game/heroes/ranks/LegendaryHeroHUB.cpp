#include "game/heroes/ranks/LegendaryHeroHUB.h"

#include "engine/toolkit/Label.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/ranks/RankStars.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/icons/SmartUITexture.h"

static const Json::Registered<LegendaryHeroHUB> registered;

using namespace HeroScreens;

struct LegendaryHeroHUB::LegendaryHeroData final : IPopupData {
  explicit LegendaryHeroData(std::string hero) : characterProtoID(std::move(hero)) {}
  std::string characterProtoID;
};

void LegendaryHeroHUB::Describe(Type<LegendaryHeroHUB>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(LegendaryHeroHUB, heroName, description, characterPortrait, stars);
}

void LegendaryHeroHUB::ShowPopup(const std::string& characterProtoID) {
  App().GetPopupManager().QueuePopup(UIKey, std::make_shared<LegendaryHeroData>(characterProtoID),
                                     UILayerEnums::DefaultPopupLayer, PopupImportance::Unimportant);
}

void LegendaryHeroHUB::Setup(const PopupData& data, bool) {
  const auto shown = Expect<LegendaryHeroData>(data);
  if (!shown) return;
  const HeroRankUpController& ranks = App().GetHeroRankUpController();
  const std::string& id = shown->characterProtoID;
  const auto hero = HeroOf(id);
  heroName->SetText(NameOf(*hero));
  description->SetText(ranks.GetLegendaryDescription(id, Shown()));
  characterPortrait->SetTextureName(ranks.GetAscendedCharacterPortrait(id));
  stars->Show(hero->Rank(), hero->GetMaxRank());
}
