#include "game/heroes/library/GenericHeroSelectorController.h"

#include "engine/content/Resources.h"
#include "engine/objects/Layout.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/ScrollView.h"
#include "game/cellar/AspectRatio.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/KnownIds.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/HeroScreens.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/kit/cards/HeroList.h"

static const Json::Registered<GenericHeroSelectorController> registered;

using namespace HeroScreens;

namespace {

constexpr int32_t atOnce = 18, perFrame = 3;

// Calculates each hero's key only once, not for every comparison.
template <class Key>
void SortBy(GenericHeroSelectorController::Heroes& heroes, Key keyOf,
            bool (*comesBefore)(const CharacterInstance&, const CharacterInstance&)) {
  std::vector<
      std::pair<std::invoke_result_t<Key, const CharacterInstance&>, std::shared_ptr<CharacterInstance>>>
      keyed;
  for (const auto& hero : heroes) keyed.emplace_back(keyOf(*hero), hero);
  std::ranges::stable_sort(keyed, [&](const auto& one, const auto& other) {
    return one.first != other.first ? one.first > other.first
                                    : comesBefore && comesBefore(*one.second, *other.second);
  });
  std::ranges::transform(keyed, heroes.begin(), [](const auto& one) { return one.second; });
}

bool IsFirstLearnersTurn() {
  const ProfileData& player = App().GetProfile().ProfileData();
  return App().GetHeroLibraryUIController().IsMyProfileInspecting() &&
         player.HasSeen(FTUESeenFlags::CharacterUnlock) && !player.HasSeen(FTUESeenFlags::LevelUp);
}

}  // namespace

void GenericHeroSelectorController::Describe(Type<GenericHeroSelectorController>& type) {
  type.Base<Component>();
  JSON_FIELDS(GenericHeroSelectorController, heroPickerPrefabName, heroPickerParent, containingPanel,
              showMaxLevel);
}

void GenericHeroSelectorController::SortByPower(Heroes& heroes) {
  const HeroLibraryUIController& library = App().GetHeroLibraryUIController();
  const auto key = [&](const CharacterInstance& hero) {
    return std::pair(library.CanUnlockCharacter(hero.ProtoID()), hero.GetPower());
  };
  SortBy(heroes, key, &HeroList::ComesBefore);
}

void GenericHeroSelectorController::SortByShardCount(Heroes& heroes) {
  const HeroRankUpController& ranks = App().GetHeroRankUpController();
  const auto key = [&](const CharacterInstance& hero) {
    const int32_t needed = ranks.GetMaximumShards(hero.ProtoID(), Shown());
    const float held = static_cast<float>(ranks.GetCurrentShards(hero.ProtoID(), Shown()));
    return std::pair(needed > 0 ? held / static_cast<float>(needed) : 0, needed);
  };
  SortBy(heroes, key, nullptr);
}

void GenericHeroSelectorController::Setup(Heroes characters, Heroes ownedChars, OnClick onClickAction,
                                          const Ref<Object>& optionalFirstItem, OnReady onReady) {
  _onClickAction = std::move(onClickAction);
  Clear(optionalFirstItem);

  const HeroLibraryUIController& library = App().GetHeroLibraryUIController();
  const auto others = std::ranges::stable_partition(
      characters, [&](const auto& hero) { return library.CanUnlockCharacter(hero->ProtoID()); });
  Heroes strangers(others.begin(), others.end());
  characters.erase(others.begin(), others.end());
  std::ranges::reverse(characters);
  SortByPower(ownedChars);
  if (IsFirstLearnersTurn())
    std::ranges::stable_partition(ownedChars,
                                  [&firstLearner = KnownIds::Current().firstLearner](const auto& hero) {
                                    return hero->ProtoID() == firstLearner;
                                  });
  SortByShardCount(strangers);

  for (const Heroes& more : {ownedChars, strangers})
    characters.insert(characters.end(), more.begin(), more.end());
  _filling = Start(Fill(std::move(characters), std::move(onReady)));
}

// Uses as many columns as fit on the screen.
void GenericHeroSelectorController::Arrange(bool fromTheTop) {
  const Ref<ScrollView> view = containingPanel->Owner().Get<ScrollView>();
  Area::UpdateAnchorsBelow(Owner());
  heroPickerParent->maxPerLine = Columns();
  heroPickerParent->Reposition();
  view->InvalidateBounds();
  if (fromTheTop) view->ShowStart();
}

int32_t GenericHeroSelectorController::Columns() const {
  return std::max(static_cast<int32_t>(containingPanel->LocalRect().w / heroPickerParent->cellWidth), 1);
}

void GenericHeroSelectorController::OnFrame() {
  if (Columns() != heroPickerParent->maxPerLine) Arrange(true);
}

void GenericHeroSelectorController::Clear(const Ref<Object>& firstItem) {
  _filling.Stop();
  _createdElements.clear();
  if (firstItem) firstItem->SetParent(containingPanel->Owner().Parent(), false);
  FrameworkHelpers::ClearChildrenUnderRootObject(heroPickerParent->Owner());
  if (firstItem) firstItem->SetParent(&heroPickerParent->Owner(), false);
}

Routine GenericHeroSelectorController::Fill(Heroes heroes, OnReady onReady) {
  const int32_t count = std::ssize(heroes);
  for (int32_t i = 0; i < count; ++i) {
    AddCard(*heroes[i]);
    const int32_t made = i + 1;
    if (made < atOnce || made == count || made % perFrame != 0) continue;
    Arrange(made == atOnce);
    co_await NextFrame();
  }
  Arrange(count <= atOnce);
  onReady(_createdElements);
}

void GenericHeroSelectorController::AddCard(const CharacterInstance& hero) {
  const auto card = FrameworkUIHelpers::InstantiateUIPrefab<Card>(
      Resources::Load<Template>(heroPickerPrefabName)->Root(), heroPickerParent, false);
  card->Owner().SetName(hero.ProtoID());
  card->onClickAction = _onClickAction;
  card->Setup(&containingPanel->Owner(), hero, false, showMaxLevel,
              App().GetHeroLibraryUIController().IsMyProfileInspecting());
  if (AspectRatio::GetAspectRatio() == AspectRatio::Ratio::r_20_9) card->Owner().SetLocalScale(Vec3(0.9f));
  _createdElements.push_back(card);
}
