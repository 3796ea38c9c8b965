#include "game/heroes/library/HeroPopupUIController.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/Files.h"
#include "game/common/HelpersTexts.h"
#include "game/heroes/HeroScreens.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

static const Json::Registered<HeroPopupUIController> registered;

using namespace HeroScreens;

void HeroPopupUIController::StatPair::Describe(Type<StatPair>& type) {
  JSON_FIELDS(StatPair, statLabel, statValue);
}

void HeroPopupUIController::Describe(Type<HeroPopupUIController>& type) {
  type.Base<Component>();
  JSON_FIELDS(HeroPopupUIController, characterNameLabel, characterSubnameLabel, characterImageContainer,
              MainPanel, labelPairs);
  type.Operation("HideDetails", &HeroPopupUIController::HideDetails);
}

void HeroPopupUIController::Setup(const CharacterInstance& hero) {
  Object& panel = MainPanel->Owner();
  panel.SetActive(true);
  characterNameLabel->SetText(NameOf(hero));
  characterSubnameLabel->SetText(SubnameOf(hero));
  const std::pair<HeroStat, int32_t> stats[] = {{HeroStat::Strength, hero.GetStatAsInt(HeroStat::Strength)},
                                                {HeroStat::Agility, hero.GetStatAsInt(HeroStat::Agility)},
                                                {HeroStat::Stamina, hero.GetStatAsInt(HeroStat::Stamina)},
                                                {HeroStat::HP, hero.MaxHP()}};
  for (size_t i = 0; i < std::min(std::size(stats), labelPairs.size()); ++i) {
    labelPairs[i].statLabel->SetText(T(Helpers::GetFullLocStringForStat(stats[i].first)));
    labelPairs[i].statValue->SetText(Culture::Format(stats[i].second));
  }
  HeroPickerItemController::Place(Files::heroPrefab_95, *characterImageContainer, hero);

  panel.SetLocalScale(Vec3(0.1f));
  MainPanel->SetAlpha(0.1f);
  TweenScale::Begin(panel, 0.14f, Vec3(1));
  TweenAlpha::Begin(panel, 0.18f, 1);
}

Routine HeroPopupUIController::CloseDisplay() {
  co_await NextFrame();
  co_await NextFrame();
  MainPanel->Owner().SetActive(false);
}
