#include "game/ui/kit/cards/HeroList.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/cellar/Files.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/ui/kit/cards/DamageTypeFilter.h"

static const Json::Registered<HeroList> registered;

void HeroList::Describe(Type<HeroList>& type) {
  type.Base<Component>();
  JSON_FIELDS(HeroList, scrollView, heroScrollGrid, filter, noCharactersLabel);
}

bool HeroList::ComesBefore(const CharacterInstance& one, const CharacterInstance& other) {
  if (one.GetPower() != other.GetPower()) return one.GetPower() > other.GetPower();
  return Culture::Compare(one.GetName(), other.GetName()) < 0;
}

void HeroList::OnCreated() {
  filter->onChanged = {this, &HeroList::OnFilterChanged};
}

void HeroList::OnFilterChanged() {
  _startsOver = true;
  Refresh();
}

void HeroList::Clear() {
  FrameworkHelpers::ClearChildrenUnderRootObject(heroScrollGrid->Owner());
  _startsOver = true;
}

Ref<HeroList::Card> HeroList::Add(const CharacterInstance& hero) {
  return Card::Create(Files::heroPrefab_95, *heroScrollGrid, hero);
}

void HeroList::Refresh() {
  for (const Ref<Card>& card : heroScrollGrid->Owner().GetAllInTree<Card>(true))
    SetShown(card, filter->Admits(card->GetDamageType()) && !isTaken(*card));
  SetShown(noCharactersLabel, ShownCards().empty());
  Area::UpdateAnchorsBelow(Owner());
  heroScrollGrid->Reposition();
  scrollView->InvalidateBounds();
  if (std::exchange(_startsOver, false)) return scrollView->ShowStart();
  scrollView->RestrictWithinBounds(true);
}

std::vector<Ref<HeroList::Card>> HeroList::ShownCards() const {
  return heroScrollGrid->Owner().GetAllInTree<Card>();
}

bool HeroList::CanScroll() const {
  return scrollView->ShouldMoveHorizontally();
}

bool HeroList::IsScrolling() const {
  return scrollView->IsDragging();
}
