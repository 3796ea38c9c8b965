#include "game/heroes/levels/HeroLevelUpStatsHUB.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/StatPrototype.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/profile/HeroStatsUC.h"
#include "game/heroes/profile/StatChangeRows.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/tweens/TweenValue.h"

static const Json::Registered<HeroLevelUpStatsHUB> registered;

using namespace HeroScreens;

// The values right after the level-up. They are kept because the pop-up may be created again later.
struct HeroLevelUpStatsHUB::HeroLevelUpStatsPopupData final : IPopupData {
  struct Stat {
    std::string name;
    float before, after;
  };
  std::string heroName;
  int32_t prevLevel = 0, nextLevel = 0, prevPower = 0, nextPower = 0;
  std::vector<Stat> stats;
};

void HeroLevelUpStatsHUB::Describe(Type<HeroLevelUpStatsHUB>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(HeroLevelUpStatsHUB, heroName, prevLevel, nextLevel, prevPwrLevel, nextPwrLevel, rows);
}

std::string HeroLevelUpStatsHUB::ShowPopup(const std::string& characterProtoID, int32_t prevLevel,
                                           int32_t nextLevel, Action<> onClosed) {
  const auto hero = HeroOf(characterProtoID);
  const HeroStatsUC& numbers = App().GetHeroStatsController();
  const auto data = std::make_shared<HeroLevelUpStatsPopupData>();
  data->heroName = NameOf(*hero);
  data->prevLevel = prevLevel;
  data->nextLevel = nextLevel;
  data->prevPower = hero->GetPower(hero->Rank(), prevLevel, hero->PrestigeMultiplier());
  data->nextPower = hero->GetPower(hero->Rank(), nextLevel, hero->PrestigeMultiplier());
  for (const auto& stat : numbers.GetStatPrototypes()) {
    data->stats.push_back({T(stat->Abbreviation), numbers.GetBaseStatValueForLevel(*stat, *hero, prevLevel),
                           numbers.GetBaseStatValueForLevel(*stat, *hero, nextLevel)});
  }
  return App().GetPopupManager().QueuePopup(UIKey, data, UILayerEnums::DefaultPopupLayer,
                                            PopupImportance::Normal, std::move(onClosed));
}

void HeroLevelUpStatsHUB::Setup(const PopupData& data, bool) {
  App().GetEventManager().QueueEvent(HeroEvents::StatWindowShownAfterLevelUp);
  if (const Data shown = Expect<HeroLevelUpStatsPopupData>(data)) Start(Fill(shown));
}

Routine HeroLevelUpStatsHUB::Fill(Data data) {
  constexpr float beat = 0.5f;
  constexpr int32_t heard = 5;
  const auto level = [](int32_t value) {
    return T("tf_herolevel_levelbar", {{"value", std::to_string(value)}});
  };
  heroName->SetText(data->heroName);
  prevLevel->SetText(level(data->prevLevel));
  nextLevel->SetText(level(data->nextLevel));
  prevPwrLevel->SetText(Culture::Format(data->prevPower));
  TweenValue::Begin(nextPwrLevel->Owner(), beat, 0, static_cast<float>(data->nextPower));
  int32_t shown = 0;
  for (const auto& stat : data->stats) {
    rows->Add(stat.name, Culture::Format(stat.before, "N0"), Culture::Format(stat.after, "N0"));
    if (++shown <= heard) UISoundManager::Play("NodeInfoPanel");
    co_await Seconds(beat);
  }
}
