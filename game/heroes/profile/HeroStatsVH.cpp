#include "game/heroes/profile/HeroStatsVH.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/StatPrototype.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/profile/HeroStatsUC.h"
#include "game/heroes/ranks/RankStars.h"

static const Json::Registered<HeroStatsVH> registered;

using namespace HeroScreens;

void HeroStatsVH::Describe(Type<HeroStatsVH>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(HeroStatsVH, heroNameLabel, heroPowerLevel, stars, statScroll, statTable, statDescTemplate);
  type.Operation("OnClose", &HeroStatsVH::OnBack);
}

void HeroStatsVH::OnEnter(const Json::Value& query) {
  const auto hero = HeroOf(query["characterProtoID"].Text());
  const HeroStatsUC& numbers = App().GetHeroStatsController();
  heroNameLabel->SetText(NameOf(*hero));
  heroPowerLevel->SetText(PowerTextOf(*hero));
  stars->Show(*hero);
  for (const auto& stat : numbers.GetStatPrototypes()) {
    const char* unit = HeroStatsUC::IsPercent(*stat) ? " %" : "";
    const Ref<Object> row = Object::Copy(*statDescTemplate, &statTable->Owner());
    FrameworkUIHelpers::SetText(row, "Name", T(stat->Abbreviation));
    FrameworkUIHelpers::SetText(row, "Value",
                                Culture::Format(numbers.GetBaseStatValue(*stat, *hero), "N0") + unit);
    FrameworkUIHelpers::SetText(
        row, "Gear", "(+" + Culture::Format(numbers.GetGearStatValue(*stat, *hero), "N0") + unit + ")");
    FrameworkUIHelpers::SetText(row, "Text", T(stat->Description));
    row->Get<Sprite>()->SetEnabled(row->Index() % 2 == 0);
    row->SetActive(true);
  }
  Area::UpdateAnchorsBelow(Owner());  // before this, the view has no size
  statTable->Reposition();
  statScroll->ShowStart();
}

void HeroStatsVH::OnBack() {
  CloseOverlay(UIKey);
}
