#include "game/missions/find/FindFrameHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/battle/OutpostManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersScreen.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/heroes/profile/HeroProfileBioHub.h"
#include "game/heroes/skills/HeroAbilitiesHub.h"
#include "game/missions/FindDataManager.h"
#include "game/missions/find/FindBattleElementHub.h"
#include "game/missions/find/FindHeaders.h"
#include "game/profile/Profile.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

namespace {

const Json::Registered<FindFrameHub> registered;

void AddOnce(std::vector<std::string>& ids, const std::string& id) {
  if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
}

}  // namespace

void FindFrameHub::Describe(Type<FindFrameHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(FindFrameHub, scrollView, grid, elementTemplate, shardHub, materialHub, unavailableLabel,
              ShowLockedButton, HideLockedButton, bioButton, abilitiesHub);
  type.Operation("OnBioClicked", &FindFrameHub::OnBioClicked);
  type.Operation("OnHideLockedBattlesClicked", &FindFrameHub::OnHideLockedBattlesClicked);
}

// --- opening and closing

void FindFrameHub::OnEnter(const Json::Value& query) {
  _jsonParams = query;
  _param = FindFrameHubParam::FromQuery(_jsonParams);
  ShowTopBar();
  shardHub->Setup(_param);
  materialHub->Setup(_param);
  IntroduceStranger();
  Listen();
  ShowSources();
}

void FindFrameHub::OnExit(int32_t) {
  if (OstrelApp::Instance()) abilitiesHub->Teardown();
}

void FindFrameHub::OnBack() {
  Screens::Leave(PanelId);
}

void FindFrameHub::OnBioClicked() {
  HeroProfileBioHub::Show(_param.findCharId);
}

// Introduces a hero whom the player does not own yet.
void FindFrameHub::IntroduceStranger() {
  CharacterManager& heroes = App().GetProfile().CharacterManager();
  const bool isStranger = !_param.findCharId.empty() && !heroes.OwnsCharacter(_param.findCharId);
  bioButton->SetActive(isStranger);
  abilitiesHub->Owner().SetActive(isStranger);
  if (isStranger) abilitiesHub->Setup(*heroes.GetCharacterByProtoId(_param.findCharId));
}

void FindFrameHub::ShowTopBar() {
  const char* title = _param.findType == FindShardHub::FindType ? "tf_FindShards" : "tf_FindMaterials";
  UITopBarHub::Show(*this, {.name = T(title),
                            .currencies = {Currency::AutoResolveTicket, Currency::Tempus,
                                           Currency::HeroPoints, Currency::Energy},
                            .onBack = {this, &FindFrameHub::OnBack}});
}

// --- events

void FindFrameHub::Listen() {
  EventManager& events = App().GetEventManager();
  const auto askAgain = [this] { _dayEnds.At(ServerTime::Now, {this, &FindFrameHub::AskForCounters}); };
  // The material has been bought, so this closes. Energy is bought in the same way, but then it stays open.
  const auto onBought = [this](const InLinePurchaseCostData& bought) {
    if (bought.type == InlinePurchaseType::Material) OnBack();
  };
  _heard.OnAny(events, {EventScheduleManager::LiveEventScheduleRefreshRequiredMessage.name},
               {this, &FindFrameHub::OnSchedules});
  _heard.On(events, EventScheduleManager::LiveEventOpenedMessage, {this, &FindFrameHub::OnEventOpened});
  _heard.On(events, OutpostManager::CoolDownRefusedEventName, {this, askAgain});
  _heard.On(events, OutpostManager::ResetMapBattleCountTransactionCompleteEventName,
            {this, &FindFrameHub::RefreshFindElements});
  _heard.On(events, OutpostManager::RefreshMapTransactionCompleteEventName,
            {this, &FindFrameHub::RefreshFindElements});
  _heard.On(events, StoreManagerV2::OffersRenewed, {this, &FindFrameHub::OnOffersRenewed});
  _heard.On(events, StoreManagerV2::ProceedInlinePurchaseSuccessfulEvent, {this, onBought});
}

// An event with data comes from the clock. After the first one, the cards handle these by themselves.
void FindFrameHub::OnSchedules(const IEvent& event) {
  if (!event.GetData().has_value() || !std::exchange(_refreshOccured, true)) RefreshFindElements();
}

// The event's card may get this message later, and only then appears again. So the check waits a frame.
void FindFrameHub::OnEventOpened() {
  AskForCounters();
  if (_hidingLockedBattles) Start(OstrelApp::DoAfterFrames(1, {this, &FindFrameHub::SayIfNothingIsLeft}));
}

void FindFrameHub::OnOffersRenewed() {
  const float place = scrollView->DragAmount().x;
  const bool hidLocked = _hidingLockedBattles;
  ShowSources();
  if (hidLocked && !_elements.empty()) HideLockedBattles(true);
  if (scrollView->ShouldMoveHorizontally()) scrollView->SetDragAmount(place, 0, true);
}

// --- the cards

void FindFrameHub::ShowSources() {
  for (const Ref<FindElementHub>& element : std::exchange(_elements, {})) {
    if (element) Object::Destroy(Ref<Object>(&element->Owner()));
  }
  auto entry = App().GetFindDataManager().Find(_param.findId, _param.findRank, _param.findAmount);
  const bool isToBeFound = entry && entry->HasFindData();
  _hidingLockedBattles = false;
  SetShown(unavailableLabel, false);
  HideLockedButton->SetActive(isToBeFound);
  ShowLockedButton->SetActive(false);
  isToBeFound ? GenerateFindElements(*entry) : Say("tf_Find_Unavailable");
}

void FindFrameHub::GenerateFindElements(UserFindDataEntry& entry) {
  const std::vector<UserFindDataEntry::Source>& sources = entry.FindData();
  for (int32_t i = 0; i < std::ssize(sources); ++i) {
    const Ref<Object> card = Object::Copy(*elementTemplate, &grid->Owner());
    card->ResetLocalPlace();
    card->SetActive(true);
    const Ref<FindElementHub> element = card->Get<FindElementHub>();
    element->onExpired = {this, &FindFrameHub::OnElementExpired};
    if (const auto battle = std::dynamic_pointer_cast<const UserFindBattleData>(sources[i]))
      element->SetupBattle(*this, i, battle);
    else
      element->SetupStore(*this, i, std::dynamic_pointer_cast<const UserFindStoreData>(sources[i]));
    _elements.push_back(element);
  }
  AskForCounters();
  grid->Reposition();
  scrollView->ShowStart();
  if (_param.findScrollIndex >= 0 && scrollView->ShouldMoveHorizontally())
    Helpers::SimpleHorizontalCenterOnGridItemInScrollView(*scrollView, *grid, _param.findScrollIndex);
}

void FindFrameHub::UpdateFindData(int32_t index) {
  _jsonParams.SetItem("findScrollIndex", index);
}

void FindFrameHub::OnElementExpired(FindElementHub& element) {
  Object::Destroy(Ref<Object>(&element.Owner()));
  std::erase_if(_elements, [](const Ref<FindElementHub>& one) { return !one; });
  grid->Reposition();
  scrollView->ShowStart();
  if (_elements.empty()) Say("tf_Find_Unavailable");
}

void FindFrameHub::RefreshFindElements() {
  for (const Ref<FindElementHub>& element : std::vector(_elements)) {
    if (element && element->Battle() &&
        !App().GetCampaignManager().IsCampaignVisible(*element->Battle()->Source().campaign))
      element->Expire();
  }
  if (shardHub->Owner().Active()) shardHub->ShowFound(_param);
  if (materialHub->Owner().Active()) materialHub->ShowFound(_param);
  AskForCounters();
}

// Asks for the counters of maps first, because the buttons need both kinds.
void FindFrameHub::AskForCounters() {
  _dayEnds.At(Moment::EndOfDay(), {this, &FindFrameHub::AskForCounters});
  std::vector<std::string> battles, mapSets;
  for (const Ref<FindElementHub>& element : _elements) {
    if (!element->Battle()) continue;
    const UserFindBattleData& source = element->Battle()->Source();
    AddOnce(battles, source.battle->ProtoID);
    AddOnce(mapSets, source.Chapter().MapSetID);
  }
  if (battles.empty()) return;
  App().GetProfile().OutpostManager().GetMapCoolDownDataForBattles(mapSets);
  App().GetProfile().OutpostManager().GetCoolDownDataForBattles(battles);
}

// --- locked battles

void FindFrameHub::OnHideLockedBattlesClicked() {
  HideLockedBattles(!_hidingLockedBattles);
}

void FindFrameHub::HideLockedBattles(bool hides) {
  _hidingLockedBattles = hides;
  ShowLockedButton->SetActive(hides);
  HideLockedButton->SetActive(!hides);
  App().GetEventManager().TriggerEvent(HideLockedBattlesEvent, hides);
  SayIfNothingIsLeft();
}

void FindFrameHub::SayIfNothingIsLeft() {
  grid->Reposition();
  scrollView->ShowStart();
  SetShown(unavailableLabel, false);
  if (_hidingLockedBattles && grid->OrderedChildren().empty()) Say("tf_Find_Not_Unlocked_Yet");
}

void FindFrameHub::Say(const char* textId) {
  unavailableLabel->SetText(T(textId));
  SetShown(unavailableLabel, true);
}
