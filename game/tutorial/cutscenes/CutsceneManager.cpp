#include "game/tutorial/cutscenes/CutsceneManager.h"

#include <set>

#include "engine/objects/World.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"
#include "game/data/records/CharacterPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/tutorial/cutscenes/CutsceneUIController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/Tendril.h"
#include "json/Text.h"

static const Managed<CutsceneManager> managed({.setUp = &CutsceneManager::Setup,
                                               .update = &CutsceneManager::OnUpdate,
                                               .tearDown = &CutsceneManager::Teardown});

CutsceneManager& OstrelApp::GetCutsceneManager() const {
  return managed.Of(*this);
}

// Stops loading the figures of a cutscene that has ended.
static void LetGo(std::unique_ptr<PreloadTask>& figures) {
  if (figures) figures->End();
  App().GetPreloadManager().DestroyTask(figures);
}

void CutsceneManager::Setup(OstrelApp& app) {
  EventManager& events = app.GetEventManager();
  _heard.On(events, NextButtonEventName, {this, &CutsceneManager::TurnPage});
  _heard.On(events, DismissCutsceneEventName, {this, &CutsceneManager::Finish});
  _heard.On(events, ProgressImmediateEventName, {this, [this] { _waitForTyping = false; }});
}

void CutsceneManager::Teardown() {
  _heard.End();
  LetGo(_preloadTask);
  _currentCutscene.reset();
}

// --- starting

void CutsceneManager::PlayCutscene(const std::string& sceneName, Action<> onPlayComplete,
                                   bool preloadCharacters, bool allowTransparency, int32_t extraFlags) {
  if (_currentCutscene) return onPlayComplete();
  _waitForTyping = false;
  _currentCutscene = std::make_shared<CutsceneProgress>();
  _currentCutscene->name = sceneName;
  _currentCutscene->onPlayComplete = std::move(onPlayComplete);
  const auto load = [this, sceneName, preloadCharacters] {
    LoadCutscene(sceneName, {this, &CutsceneManager::OnSceneLoaded}, preloadCharacters);
  };
  const auto params = std::make_shared<CutsceneScreenParams>(CutsceneScreenParams{allowTransparency});
  App().GetUIManager().Show(std::string(CutsceneUIController::UIKey), params,
                            static_cast<int32_t>(UIGroupStack::ShowFlag::Overlay),
                            UILayerEnums::CutsceneLayer, nullptr, Action<>(this, load),
                            extraFlags | static_cast<int32_t>(TendrilFlag::NoNavigation));
}

Routine CutsceneManager::PlayAndWait(std::string sceneName, bool preloadCharacters, bool allowTransparency,
                                     int32_t extraFlags) {
  if (sceneName.empty()) co_return;
  const auto isOver = std::make_shared<bool>(false);
  const Action<> over([isOver] { *isOver = true; });
  PlayCutscene(sceneName, over, preloadCharacters, allowTransparency, extraFlags);
  while (!*isOver) co_await NextFrame();
}

Routine CutsceneManager::WaitUntilSpeakersLeave() const {
  const Ref<CutsceneUIController> speakers = World::FindFirst<CutsceneUIController>();
  while (speakers) co_await NextFrame();
}

void CutsceneManager::LoadCutscene(const std::string& sceneName,
                                   Action<const std::shared_ptr<const Book>&> onSceneLoaded,
                                   bool preloadCharacters) {
  const auto read = [=, this](const DataFile& file) {
    if (!file.asset) LoggingManager::LogWarning("CutsceneManager: there is no scene " + sceneName);
    const Json::Value pages = file.asset ? ReadDataFile(file, "CutsceneManager: ") : Json::Value();
    if (!pages.IsArray() || pages.IsEmpty()) return onSceneLoaded(nullptr);
    const auto book = std::make_shared<Book>();
    for (const Json::Value page : pages.Elements()) {
      Page& read = book->Pages.emplace_back();
      for (const Json::Value line : page.Elements()) read.Lines.push_back(Line::FromJson(line));
    }
    if (!preloadCharacters) return onSceneLoaded(book);
    const auto loaded = [=, this](const PreloadTask::Assets& handles) {
      book->Handles = handles;
      onSceneLoaded(book);
    };
    LetGo(_preloadTask);
    _preloadTask = App().GetPreloadManager().GetTask(App(), ModelsOf(*book), {this, loaded});
  };
  Managers::DataOf(App())(sceneName, {this, read});
}

CutsceneManager::Line CutsceneManager::Line::FromJson(const Json::Value& json) {
  return {.CharacterProtoId = Json::AsciiLower(json["CharacterProtoId"].Text()),
          .LocalizedText = json["LocalizedText"].Text(),
          .Animation = json["Animation"].Text(),
          .IdleFallback = json["IdleFallback"].Text(),
          .TalkBubbleSprite = json["TalkBubbleSprite"].Text(),
          .PositionNode = std::clamp(json["PositionNode"].AsInt(), -1, 2),
          .Rank = std::clamp(json["Rank"].AsInt(), 1, 5),
          .Duration = json["Duration"].AsFloat(),
          .EnableMaterialOverride = json["EnableMaterialOverride"].AsBoolean()};
}

std::vector<std::string> CutsceneManager::ModelsOf(const Book& book) const {
  const CharacterViewData& views = App().GetProgressionDataManager().CharacterViewData();
  std::set<std::string> models;
  for (const Page& page : book.Pages) {
    for (const Line& line : page.Lines) {
      if (const auto view = views.GetViewData(line.CharacterProtoId, line.Rank))
        models.insert(view->ModelPrefabAsset);
    }
  }
  return {models.begin(), models.end()};
}

// If the cutscene does not exist, it ends at once, so that nothing waits for it.
void CutsceneManager::OnSceneLoaded(const std::shared_ptr<const Book>& book) {
  if (!_currentCutscene) return;
  if (!book) {
    App().GetEventManager().QueueEvent(DismissCutsceneEventName);
    return;
  }
  _currentCutscene->book = book;
  _currentCutscene->isLoaded = true;
}

// --- playing

void CutsceneManager::OnUpdate() {
  if (_currentCutscene && _currentCutscene->isLoaded && !_waitForTyping) ProgressCutscene();
}

void CutsceneManager::ProgressCutscene() {
  CutsceneProgress& playing = *_currentCutscene;
  const std::vector<Line>& lines = playing.book->Pages[playing.page].Lines;
  _waitForTyping = true;
  if (playing.line + 1 < std::ssize(lines)) return TakeLine(lines[++playing.line]);
  const bool isLast = playing.page + 1 == playing.book->Pages.size();
  App().GetEventManager().TriggerEvent(isLast ? ShowFinishButtonEventName : ShowNextButtonEventName);
}

void CutsceneManager::TakeLine(const Line& line) {
  const CharacterViewData::Entry view =
      App().GetProgressionDataManager().CharacterViewData().GetViewData(line.CharacterProtoId, line.Rank);
  const auto speaker = App().GetProtoDB().GetPrototype<CharacterPrototype>(line.CharacterProtoId);
  if (line.PositionNode >= 0) SetCharacter(line, view);
  if (line.LocalizedText.empty()) {
    _waitForTyping = false;
    return;
  }
  App().GetEventManager().TriggerEvent(
      ShowNextLineEventName, ShowNextLineEventData{T(line.LocalizedText), speaker ? T(speaker->name) : "",
                                                   line.PositionNode, line.TalkBubbleSprite});
}

void CutsceneManager::SetCharacter(const Line& line, const CharacterViewData::Entry& view) {
  const int32_t place = line.PositionNode;
  std::string &character = _currentCutscene->characterProtoId[place],
              &animation = _currentCutscene->characterAnims[place];
  if (character == line.CharacterProtoId) {
    if (std::exchange(animation, line.Animation) != line.Animation)
      App().GetEventManager().TriggerEvent(
          ChangeCutsceneAnimationEventName,
          AnimationEventData{place, line.Animation, line.IdleFallback, line.Duration});
    return;
  }
  SetCharacterEventData data{.prefab = view ? view->ModelPrefabAsset : AssetId(),
                             .animation = line.Animation,
                             .idleFallback = line.IdleFallback,
                             .rank = line.Rank,
                             .characterViewEntry = view,
                             .animDuration = line.Duration,
                             .enableMaterialOverrides = line.EnableMaterialOverride};
  auto& characters = _currentCutscene->characterProtoId;
  const auto before = std::ranges::find(characters, line.CharacterProtoId);
  if (!line.CharacterProtoId.empty() && before != characters.end()) {
    data.stayOnScreen = true;
    data.oldScreenPos = static_cast<int32_t>(before - characters.begin());
    before->clear();
    _currentCutscene->characterAnims[data.oldScreenPos].clear();
  }
  character = line.CharacterProtoId;
  animation = line.Animation;
  App().GetEventManager().TriggerEvent(SetCharacterUIEventName[place], data);
}

void CutsceneManager::TurnPage() {
  _waitForTyping = false;
  if (!_currentCutscene || !_currentCutscene->isLoaded) return;
  if (_currentCutscene->page + 1 >= _currentCutscene->book->Pages.size()) {
    _waitForTyping = true;  // show nothing more while it ends
    App().GetEventManager().QueueEvent(DismissCutsceneEventName);
    return;
  }
  ++_currentCutscene->page;
  _currentCutscene->line = -1;
  App().GetEventManager().QueueEvent(HideCutsceneUIEventName);
}

// The callback may start the next cutscene.
void CutsceneManager::Finish() {
  const std::shared_ptr<CutsceneProgress> finished = std::exchange(_currentCutscene, nullptr);
  if (finished) finished->onPlayComplete();
}
