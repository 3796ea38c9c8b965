#include "game/heroes/library/HeroLibraryHub.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/TextInput.h"
#include "engine/toolkit/Tweens.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/library/HeroLibraryTutorial.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/hub/SkyholmDoor.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/cards/DamageTypeFilter.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

using namespace HeroScreens;

namespace {

const Json::Registered<HeroLibraryHub> registered;
const SkyholmDoor door("heroes", SkyholmDoor::AlsoByLink,
                       [](const URLHandler::Arguments&) { HeroLibraryHub::Show(); });

HeroLibraryUIController& Library() {
  return App().GetHeroLibraryUIController();
}

}  // namespace

void HeroLibraryHub::Describe(Type<HeroLibraryHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(HeroLibraryHub, selector, filter, SearchInputText, NotFoundText, storeUpsell, tweenInTime);
  type.Operation("OnSearch", &HeroLibraryHub::OnSearch);
  type.Operation("OnStore", &HeroLibraryHub::OnStore);
}

void HeroLibraryHub::Show(std::shared_ptr<IProfile> profile) {
  Library().SetProfileToInspect(std::move(profile));
  Screens::Open(UIKey, UILayerEnums::DefaultScreenLayer);
}

// --- opening and closing

void HeroLibraryHub::OnEnter(int32_t, const std::any& param) {
  // A link may search for a hero. This counts only once, not again after a visit to a hero's page.
  const Json::Value* query = Parameter::If<Json::Value>(param);
  const Json::Value wanted = query ? query->Remove("softSearchText") : Json::Value();
  if (!wanted.Text().empty()) Library().SearchString = wanted.Text();
  ShowTopBar();
  SearchInputText->SetDefaultText(T("tf_search"));
  SearchInputText->SetValue(Library().SearchString);
  SetShown(NotFoundText, false);
  storeUpsell->SetActive(Library().IsMyProfileInspecting());

  filter->onChanged = {this, &HeroLibraryHub::OnFilterChanged};
  filter->setDamageType(Library().DamageTypeSorting);  // this also makes the list
  OwnPanel()->SetAlpha(0);
  TweenAlpha::Begin(Owner(), tweenInTime, 1);
  EventManager& events = App().GetEventManager();
  _heard.On(events, Card::HeroPickerSetClickAbilityEventName,
            {this, [this](bool allowed) { _allowClicks = allowed; }});
  // A level-up may come in late, for a hero whose page has just been closed.
  _heard.On(events, HeroEvents::LevelUp, {this, &HeroLibraryHub::SetupWithAllOwnableCharacters});
}

void HeroLibraryHub::ShowTopBar() {
  const std::string title = Library().IsMyProfileInspecting()
                                ? T("tf_goheroprofile")
                                : T("tf_goheroprofile_inspect", {{"name", Shown().ProfileData().Name}});
  UITopBarHub::Show(*this,
                    {.name = title, .includeNativeShare = true, .onBack = {this, &HeroLibraryHub::OnBack}});
}

void HeroLibraryHub::OnBack() {
  if (!_allowClicks) return;
  Library().SearchString.clear();
  SearchInputText->SetValue("");
  Screens::Leave(UIKey);
}

void HeroLibraryHub::OnStore() {
  if (_allowClicks) SkyholmDoor::Open("store", {{"tab", "Special"}});
}

// --- the list

// Runs after every typed letter.
void HeroLibraryHub::OnSearch() {
  if (!_allowClicks || Library().SearchString == SearchInputText->Value()) return;
  Library().SearchString = SearchInputText->Value();
  filter->setDamageType(DamageTypeFilter::DamageType::Unset);
}

void HeroLibraryHub::OnFilterChanged() {
  if (!_allowClicks) return;
  Library().DamageTypeSorting = filter->Chosen();
  SetupWithAllOwnableCharacters();
}

void HeroLibraryHub::SetupWithAllOwnableCharacters() {
  const double startTime = Clock::SinceStart();
  const CharacterManager& characters = Shown().CharacterManager();
  const HeroLibraryUIController::Heroes owned = Library().GetHeroLibraryCharacterInstanceList();
  Library().RememberOrder(owned);
  HeroLibraryUIController::Heroes others;
  for (const std::string& id : Library().GetAllDisplayCharacterId()) {
    const auto hero = characters.GetCharacterByProtoId(id);
    if (!characters.OwnsCharacter(id) && !Library().IsFilteredHero(hero->GetPrototype().get()))
      others.push_back(hero);
  }
  LoggingManager::Log("SetupWithAllOwnableCharacters took " +
                      std::to_string(Clock::SinceStart() - startTime));
  SetShown(NotFoundText, owned.empty() && others.empty());
  NotFoundText->SetText(T("tf_search_hero_not_found"));
  const GenericHeroSelectorController::OnClick onClick(this, &HeroLibraryHub::OnClick);
  if (!Library().IsMyProfileInspecting()) return selector->Setup(others, owned, onClick, nullptr);
  selector->Setup(others, owned, onClick, storeUpsell, &HeroLibraryTutorial::Guide);
}

void HeroLibraryHub::OnClick(const Card::HeroPickerOnClickData& data) {
  if (data.CharacterID.empty() || (!_allowClicks && !data.JustUnlocked)) return;
  if (const auto hero = Shown().CharacterManager().GetCharacterById(data.CharacterID))
    UIHeroProfileHub::Show(hero->ID(), data.JustUnlocked, false);
}
