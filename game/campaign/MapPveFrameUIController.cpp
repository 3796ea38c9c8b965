#include "game/campaign/MapPveFrameUIController.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/MapManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/render/vfx/VFXBase.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/rewards/WidgetEffect.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<MapPveFrameUIController> registered;

constexpr float fadeSeconds = 0.4f, dragFadeSeconds = 0.18f, unlockSeconds = 1.5f;
constexpr float currentChapterScale = 1.3f;

// The sprites of a mode.
struct Look {
  const char *normalToggle, *hardToggle, *list, *listBottom, *selector, *chapter, *lock;
};
constexpr Look normal{"button_generic_selected",
                      "button_generic",
                      "effect2_battlemap_001",
                      "effect_battlemap_001",
                      "normalmissiontarget_battlemap_001",
                      "normalmission_battlemap_001",
                      "icon_library_lock"};
constexpr Look heroic{"button_generic",
                      "button_heroic_selected",
                      "effect2_red_battlemap_001",
                      "effect_red_battlemap_001",
                      "hardmissiontarget_battlemap_001",
                      "hardmission_battlemap_001",
                      "lock_hard_001"};

int32_t ModeOf(bool isNormalMap) {
  return isNormalMap ? CampaignMap::NormalMode : CampaignMap::HardMode;
}

void ShowLock(Object& chapter, bool isLocked) {
  chapter.FindChild("Lock")->SetActive(isLocked);
  SetShown(chapter.GetInTree<Label>(true), !isLocked);
}

}  // namespace

void MapPveFrameUIController::Describe(Type<MapPveFrameUIController>& type) {
  type.Base<MapFrameUIController>();
  JSON_FIELDS(MapPveFrameUIController, normalButton, hardButton, hardLock, ChapterIcon, ChapterGrid,
              ChapterPanel, ScrollListBG, ScrollListBottomBG, ChapterName, Badge);
  type.Operation("OnNormalClicked", &MapPveFrameUIController::OnNormalClicked);
  type.Operation("OnHardClicked", &MapPveFrameUIController::OnHardClicked);
  type.Operation("OnDragStart", &MapPveFrameUIController::OnDragStart);
  type.Operation("OnDragFinished", &MapPveFrameUIController::OnDragFinished);
}

void MapPveFrameUIController::OnEnter(int32_t direction, const std::any& param) {
  ChapterPanel->SetAlpha(0);
  MapFrameUIController::OnEnter(direction, param);
  EventManager& events = App().GetEventManager();
  _heard.On(events, MapManager::UnlockNextChapter, {this, &MapPveFrameUIController::CelebrateNewChapter});
  _heard.On(events, MapManager::LoadMapStartedEventName, {this, [this] { _isLoadingMap = true; }});
  _heard.On(events, MapManager::LoadMapCompletedEventName, {this, [this] { _isLoadingMap = false; }});
}

// --- what it shows

void MapPveFrameUIController::RefreshMapFrame(const Params& param) {
  MapFrameUIController::RefreshMapFrame(param);
  if (!_param || !_param->campaign) return SetDifficultyVisible(false);
  const CampaignPrototype& campaign = *_param->campaign;
  const int32_t current = CampaignManager::GetCampaignMapIndex(campaign, _param->mapId);
  IsNormalMap = current < 0 || campaign.Maps[current].NormalMapID() == _param->mapId;
  ShowMode();

  const bool isStory = campaign.Type == CampaignType::Normal;
  for (int32_t i = 0; isStory && i < std::ssize(campaign.Maps); ++i) ShowChapter(i, i == current);
  // With more than three chapters, the list is wider than its frame.
  if (const Ref<ScrollView> list = ChapterPanel->Owner().Get<ScrollView>(); list && isStory && current >= 0) {
    list->ShowStart();
    list->SetDragAmount(static_cast<float>(current) / std::max(1.0f, campaign.Maps.size() - 1.0f), 0, true);
  }
  if (const auto map = App().GetProtoDB().GetPrototype<MapPrototype>(_param->mapId))
    ChapterName->SetText(T(map->Name));
  TweenAlpha::Begin(ChapterPanel->Owner(), fadeSeconds, 1).onFinished.Clear();
  TweenAlpha::Begin(ChapterName->Owner(), fadeSeconds, 1);
  SetDifficultyVisible(isStory);
  const int32_t lastHeroic =
      App().GetCampaignManager().GetLastAvailableCampaignMapIndex(campaign, CampaignMap::HardMode);
  if (hardLock) hardLock->SetActive(lastHeroic < 0);
  if (Badge) Badge->Setup(std::make_shared<CampaignHardModeBadgeContext>(_param->campaign, _param->mapId));
}

void MapPveFrameUIController::ShowMode() {
  const Look& look = IsNormalMap ? normal : heroic;
  if (normalButton) normalButton->SetSpriteName(look.normalToggle);
  if (hardButton) hardButton->SetSpriteName(look.hardToggle);
  ScrollListBG->SetSpriteName(look.list);
  ScrollListBottomBG->SetSpriteName(look.listBottom);
}

void MapPveFrameUIController::SetDifficultyVisible(bool isVisible) {
  SetShown(normalButton, isVisible);
  SetShown(hardButton, isVisible);
}

Ref<Object> MapPveFrameUIController::FindChapter(int32_t index) const {
  return ChapterGrid->Owner().FindChild("Chapter_" + std::to_string(index));
}

Object& MapPveFrameUIController::CreateChapter(int32_t index) {
  if (const Ref<Object> known = FindChapter(index)) return *known;
  const Ref<Object> chapter = Object::Copy(*ChapterIcon, &ChapterGrid->Owner());
  chapter->SetName("Chapter_" + std::to_string(index));
  chapter->ResetLocalPlace();
  chapter->SetActive(true);
  chapter->GetInTree<Label>(true)->SetText(std::to_string(index + 1));
  ChapterGrid->Reposition();
  return *chapter;
}

void MapPveFrameUIController::ShowChapter(int32_t index, bool isCurrent) {
  Object& chapter = CreateChapter(index);
  const Look& look = IsNormalMap ? normal : heroic;
  const Ref<UIButton> button = chapter.GetInTree<UIButton>(true);
  const Ref<Object> selector = chapter.FindChild("Selector");
  selector->SetActive(isCurrent);
  selector->Get<Sprite>()->SetSpriteName(look.selector);
  chapter.FindChild("Lock")->Get<Sprite>()->SetSpriteName(look.lock);
  button->SetSpriteName(look.chapter);
  const Vec3 scale(isCurrent ? currentChapterScale : 1);
  button->Owner().SetLocalScale(scale);
  chapter.GetInTree<Label>(true)->Owner().SetLocalScale(scale);

  const bool isOpen = App().GetCampaignManager().IsCampaignMapUnlocked(*_param->campaign, index, IsNormalMap);
  ShowLock(chapter, !isOpen);
  button->isClickEnabled = isOpen;
  button->onClick.Set({this, [this, index] { ClickHandler(index); }});
}

void MapPveFrameUIController::OnDragStart() {
  TweenAlpha::Begin(ChapterName->Owner(), dragFadeSeconds, 0);
}

void MapPveFrameUIController::OnDragFinished() {
  TweenAlpha::Begin(ChapterName->Owner(), dragFadeSeconds, 1);
}

// --- changing the map

void MapPveFrameUIController::ClickHandler(int32_t index) {
  if (!_param || App().GetUIManager().IsTransitioning) return;
  const std::string target = _param->campaign->Maps.at(index).GetMapID(ModeOf(IsNormalMap));
  if (target.empty() || target == _param->mapId) return;
  SlideOut(0);
  AskForMap(target);
}

void MapPveFrameUIController::DisplayDifficultyMap(bool isNormalMap) {
  if (_isLoadingMap || !_param) return;
  const CampaignPrototype& campaign = *_param->campaign;
  int32_t index = CampaignManager::GetCampaignMapIndex(campaign, _param->mapId);
  if (!isNormalMap) {
    index =
        std::min(index, App().GetCampaignManager().GetNextCampaignMapIndex(campaign, CampaignMap::HardMode));
  }
  if (index < 0) {
    Helpers::QueueConfirmPopup({.title = T("tf_mappve_finishnormalmode_title"),
                                .body = T("tf_mappve_finishnormalmode_body"),
                                .okButton = T("tf_continue"),
                                .hasXButton = false,
                                .hasCancelButton = false});
    return;
  }
  const std::string target = campaign.Maps.at(index).GetMapID(ModeOf(isNormalMap));
  if (target.empty() || target == _param->mapId) return;
  SlideOut(0);
  // The sparks around a new chapter would stay, and move to another one.
  for (const Ref<VFXBase>& sparks : ChapterGrid->Owner().GetAllInTree<VFXBase>()) sparks->EndEffect();
  TweenAlpha::Begin(ChapterName->Owner(), fadeSeconds, 0);
  TweenAlpha::Begin(ChapterPanel->Owner(), fadeSeconds, 0).onFinished.Set({this, [this, target] {
                                                                             AskForMap(target);
                                                                           }});
}

void MapPveFrameUIController::AskForMap(const std::string& mapId) {
  if (_param)
    App().GetEventManager().QueueEvent(MapManager::ViewMapEventName, {_param->campaign->ProtoID, mapId});
}

// --- a new chapter

// The chapter to celebrate is the last one that is open.
void MapPveFrameUIController::CelebrateNewChapter() {
  if (!_param) return;
  for (int32_t index = 0; index < std::ssize(_param->campaign->Maps); ++index) {
    if (App().GetCampaignManager().IsCampaignMapUnlocked(*_param->campaign, index + 1, IsNormalMap)) continue;
    if (const Ref<Object> chapter = FindChapter(index)) Start(TriggerUnlockedAnimation(chapter));
    return;
  }
}

Routine MapPveFrameUIController::TriggerUnlockedAnimation(Ref<Object> chapter) {
  ShowLock(*chapter, true);
  UISoundManager::Play("Vaporize");
  WidgetEffect::Play("Character_Node_Unlock", *chapter,
                     *chapter->GetInTree<UIButton>()->Owner().Get<Widget>(), WidgetEffect::Position::InFront,
                     [](VFXBase& sparks) { sparks.isLooping = true; });
  co_await Seconds(unlockSeconds);
  ShowLock(*chapter, false);
}
