#include "game/devtools/choreography/ChoreographyToolScreen.h"

#include "engine/base/Clock.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Slider.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Toggle.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/EncounterNodes.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/ChoreographyTimeline.h"
#include "game/combat/view/choreography/CommonChoreographies.h"
#include "game/combat/view/choreography/PerformancePlayerView.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/devtools/choreography/ChoreographyToolSlot.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/widgets/TabRow.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<ChoreographyToolScreen> registered;

using Tool = ChoreographyToolManager;
constexpr float framerate = CharacterAnimationController::AnimationFramerate;

BattleModel& Model() {
  return *App().GetBattleManager().BattleModel();
}

// Turns "beam_in_attacker" into "Beam in attacker", and "CountingHouse" into "Counting house".
std::string Readable(std::string_view name) {
  std::string text;
  for (const char c : name) {
    const bool begins = std::isupper(static_cast<uint8_t>(c)) || (std::isdigit(static_cast<uint8_t>(c)));
    if (c == '_' || (begins && !text.empty())) text += ' ';
    if (c != '_') text += static_cast<char>(std::tolower(static_cast<uint8_t>(c)));
  }
  if (!text.empty()) text[0] = static_cast<char>(std::toupper(static_cast<uint8_t>(text[0])));
  return text;
}

const CharacterInstance* FigureOf(const std::string& combatantId) {
  const BattleInstance* stage = Model().CurrentBattleInstance();
  if (!stage) return nullptr;
  for (const auto* side : {&stage->AttackerCharacters, &stage->DefenderCharacterData}) {
    for (const auto& character : *side) {
      if (character->ID() == combatantId) return character.get();
    }
  }
  return nullptr;
}

}  // namespace

void ChoreographyToolScreen::Describe(Type<ChoreographyToolScreen>& type) {
  type.Base<ToolScreen>();
  JSON_FIELDS(ChoreographyToolScreen, arenas, tabs, rows, cards, rowTemplate, figuresPage, rowsPage, rowsView,
              option, optionLabel, moveName, frameLabel, hint, frames, playIcon, slots);
  type.Operation("OnPlayClicked", &ChoreographyToolScreen::OnPlayClicked);
  type.Operation("OnStepClicked", &ChoreographyToolScreen::OnStepClicked);
  type.Operation("OnStepBackClicked", &ChoreographyToolScreen::OnStepBackClicked);
  type.Operation("OnReloadClicked", &ChoreographyToolScreen::OnReloadClicked);
  type.Operation("OnFrameChosen", &ChoreographyToolScreen::OnFrameChosen);
  type.Operation("OnOptionChanged", &ChoreographyToolScreen::OnOptionChanged);
}

void ChoreographyToolScreen::OnEnter(int32_t direction, const std::any& param) {
  ToolScreen::OnEnter(direction, param);
  _heard.On(App().GetEventManager(), Tool::ChoreographyToolPlayEvent,
            {this, &ChoreographyToolScreen::ShowPlaying});
  for (int32_t i = 0; i < std::ssize(slots); ++i) {
    slots[i]->onChosen = {this, [this, i] { ChooseSlot(i); }};
    slots[i]->onTargeted = {this, [this, i] {
                              _tool->SetTargetActive(i, !_tool->ActiveTargetIDs()[i]);
                              ShowParts();
                            }};
  }
  tabs->Setup(3, {this, &ChoreographyToolScreen::ShowTab});
}

void ChoreographyToolScreen::OnExit(int32_t direction) {
  SetPaused(false);
  _heard.End();
  ToolScreen::OnExit(direction);
}

// --- the stage

void ChoreographyToolScreen::OnFrame() {
  if (!_tool) _tool = World::FindFirst<Tool>();
  if (!_tool) return;
  if (!_tool->IsReloading() && std::exchange(_reloadsAgain, false)) _tool->ReloadCharacters();
  if (_tool->IsReloading()) _stageIsShown = false;
  if (!_tool->IsReloading() && !std::exchange(_stageIsShown, true)) ShowStage();

  const Ref<PerformancePlayerView> player = Player();
  const bool plays = player && player->IsPlaying();
  if (_paused && !plays && !_tool->ChoreographyIsActive()) SetPaused(false);
  if (plays && _pauseAt && FrameNow() >= *_pauseAt) SetPaused(true);
  playIcon->SetSpriteName(plays && !_paused ? "pause" : "play");
  const int32_t frame = plays ? std::min(FrameNow(), _duration) : 0;
  frameLabel->SetText(std::to_string(frame) + " / " + std::to_string(_duration));
  _isShowing = true;
  frames->SetValue(_duration > 0 ? static_cast<float>(frame) / static_cast<float>(_duration) : 0);
  _isShowing = false;
}

void ChoreographyToolScreen::ShowStage() {
  for (int32_t i = 0; i < std::ssize(slots); ++i)
    slots[i]->ShowFigure(FigureOf(_tool->GetCombatantIDByIndex(i)));
  ShowParts();
  ShowTab(_tab);
}

void ChoreographyToolScreen::ShowParts() {
  for (int32_t i = 0; i < std::ssize(slots); ++i)
    slots[i]->ShowPart(i == _tool->ActiveAttackerID(), _tool->ActiveTargetIDs()[i]);
}

void ChoreographyToolScreen::ChooseSlot(int32_t index) {
  _tool->SetActiveAttackerID(index);
  ShowParts();
  ShowTab(FigureOf(_tool->GetCombatantIDByIndex(index)) ? _tab : Figures);
}

// --- the lists beside it

void ChoreographyToolScreen::ShowTab(int32_t tab) {
  _tab = tab;
  tabs->Select(tab);
  if (!_tool || _tool->IsReloading()) return;
  figuresPage->SetActive(tab == Figures);
  rowsPage->SetActive(tab != Figures);
  FrameworkHelpers::ClearChildrenUnderRootObject(tab == Figures ? cards->Owner() : rows->Owner());
  option->Owner().SetActive(tab != Places);
  hint->SetText("");
  if (tab == Moves) ShowMoves();
  if (tab == Figures) ShowFigures();
  if (tab == Places) ShowPlaces();
  (tab == Figures ? cards : rows)->Reposition();
  if (tab != Figures) rowsView->ShowStart();
}

void ChoreographyToolScreen::AddRow(const std::string& text, bool chosen, Action<> onClicked) {
  const Ref<Object> row = Object::Copy(*rowTemplate, &rows->Owner());
  row->SetActive(true);
  row->SetName(text);
  row->GetInTree<Label>()->SetText(text);
  const Ref<UIButton> button = row->Get<UIButton>();
  if (chosen) button->SetSpriteName("tab_selected");
  button->onClick.Set(std::move(onClicked));
}

void ChoreographyToolScreen::ShowMoves() {
  const auto add = [&](const std::string& name, const std::string& id) {
    AddRow(name, id == _choreographyId, {this, [this, id] { ChooseMove(id); }});
  };
  const CharacterInstance* actor = FigureOf(_tool->GetCombatantIDByIndex(_tool->ActiveAttackerID()));
  if (!actor) {
    hint->SetText("Nobody stands there. Choose a figure first.");
    return option->Owner().SetActive(false);
  }
  for (const auto& move : actor->MoveList()) {
    if (!move->ChoreographyId.empty()) add(T(move->GetName(0)), move->ChoreographyId);
  }
  const std::string entrance = actor->ProtoID() + "_entrance";
  if (App().GetAssetManager().AssetExistsInBundle(entrance)) add("Entrance", entrance);
  for (const char* id : CommonChoreographies::All) {
    if (id != std::string_view(CommonChoreographies::ApplyDamage)) add(Readable(id), id);
  }
  ShowOption("Cinematic cameras",
             App().GetOptionsManager().GetBoolSlow(Tool::ChoreographyToolAllowCinematicCameras, true));
}

void ChoreographyToolScreen::ShowFigures() {
  const Ref<Component> parent = cards->Owner().Get<Widget>();
  for (const std::string& id : App().GetCharacterAttributeIndex().GetAllCharacterProtoIDs()) {
    const CharacterInstance figure(Model().Design(),
                                   Json::Value::Object({{"ID", id}, {"ProtoID", id}, {"Rank", 1}}));
    const Action<> choose(this, [this, id] { ChooseFigure(id); });
    HeroPickerItemController::Create(Files::heroPrefab_70, *parent, figure)->SetTapActions(choose);
  }
  const int32_t slot = _tool->ActiveAttackerID();
  const auto& legends = slot < Tool::TeamSize ? _tool->AttackerIsLegendary() : _tool->DefenderIsLegendary();
  ShowOption("As a legend", legends[slot % Tool::TeamSize]);
}

void ChoreographyToolScreen::ShowPlaces() {
  for (const std::string& arena : arenas) {
    const Action<> choose(this, [this, arena] {
      _tool->SetSceneID(arena);
      _tool->Reload();
    });
    AddRow(Readable(arena.substr(std::string_view("Arena").size())), arena == _tool->SceneID(), choose);
  }
  const Ref<EncounterNodes> nodes = App().GetBattleManager().Stage()->EncounterNodes();
  if (!nodes) return;
  for (const Ref<TacticalEncounterLayout>& layout : nodes->GetAllLayouts()) {
    const Action<> choose(this, [this, name = layout->Name()] {
      Tool::SetEncounterName(name);
      OnReloadClicked();
    });
    AddRow(Readable(layout->Name()), layout == nodes->SelectedLayout(), choose);
  }
}

void ChoreographyToolScreen::ShowOption(const std::string& text, bool value) {
  optionLabel->SetText(text);
  _isShowing = true;
  option->SetValue(value);
  _isShowing = false;
}

void ChoreographyToolScreen::OnOptionChanged() {
  if (_isShowing || !_tool) return;
  const bool value = option->Value();
  if (_tab == Moves)
    App().GetOptionsManager().SetBoolSlow(Tool::ChoreographyToolAllowCinematicCameras, value);
  if (_tab != Figures) return;
  _tool->SetLegendary(_tool->ActiveAttackerID(), value);
  OnReloadClicked();
}

// Choosing the same figure again removes it.
void ChoreographyToolScreen::ChooseFigure(const std::string& protoId) {
  const int32_t index = _tool->ActiveAttackerID(), slot = index % Tool::TeamSize;
  const bool attacks = index < Tool::TeamSize;
  const std::string& before = (attacks ? _tool->AttackerProtoIDs() : _tool->DefenderProtoIDs())[slot];
  const std::string now = before == protoId ? "" : protoId;
  attacks ? _tool->SetAttackerID(slot, now) : _tool->SetDefenderID(slot, now);
  OnReloadClicked();
}

// --- playing

Ref<PerformancePlayerView> ChoreographyToolScreen::Player() const {
  const Ref<TacticalPerformer> actor =
      _tool->IsReloading() ? nullptr : _tool->Performer(_tool->ActiveAttackerID());
  return actor ? actor->Owner().Get<PerformancePlayerView>() : nullptr;
}

int32_t ChoreographyToolScreen::FrameNow() const {
  const Ref<PerformancePlayerView> player = Player();
  return player && player->IsPlaying() ? FloorToInt(player->Ticker() * framerate) : 0;
}

void ChoreographyToolScreen::ChooseMove(const std::string& choreographyId) {
  _choreographyId = choreographyId;
  SetPaused(false);
  const Vec2 place = rowsView->DragAmount();
  ShowTab(Moves);
  rowsView->SetDragAmount(place.x, place.y, true);
  App().GetAssetManager().LoadAssetAsync<Asset>(_choreographyId, {this, &ChoreographyToolScreen::Play});
}

void ChoreographyToolScreen::Play(const AssetHandle<Asset>& choreography) {
  if (choreography.IsLoaded() && choreography.AssetName() != _choreographyId) return;  // outdated
  _choreography = choreography;
  const Ref<ChoreographyTimeline> timeline = As<ChoreographyTimeline>(_choreography.Asset());
  hint->SetText(timeline ? "" : "There is no choreography " + _choreographyId + ".");
  if (timeline && _tool) _tool->PlayChoreography(*timeline);
}

void ChoreographyToolScreen::ShowPlaying(const Tool::ChoreographyToolPlayData& play) {
  _duration = play.timelineInstance->CalculateDuration();
  moveName->SetText(Readable(play.timelinePrefab->Name()));
}

void ChoreographyToolScreen::SetPaused(bool paused) {
  _paused = paused;
  _pauseAt.reset();
  Clock::SetTimeScale(paused ? 0 : 1);
}

void ChoreographyToolScreen::OnPlayClicked() {
  if (!_tool) return;
  if (_tool->ChoreographyIsActive()) return SetPaused(!_paused);
  if (_choreography.IsLoaded()) Play(_choreography);
}

void ChoreographyToolScreen::OnStepClicked() {
  if (!_tool) return;
  const int32_t next = FrameNow() + 1;
  if (!_tool->ChoreographyIsActive()) OnPlayClicked();
  SetPaused(false);
  _pauseAt = next;
}

void ChoreographyToolScreen::OnStepBackClicked() {
  JumpTo(FrameNow() - 1);
}

void ChoreographyToolScreen::OnFrameChosen() {
  if (!_isShowing) JumpTo(RoundToInt(frames->Value() * static_cast<float>(_duration)));
}

void ChoreographyToolScreen::JumpTo(int32_t frame) {
  if (!_tool || !_tool->ChoreographyIsActive()) return;
  SetPaused(true);
  App().GetEventManager().TriggerEvent(PerformancePlayerView::ChoreographyToolFrameBroadcast,
                                       {std::clamp(frame, 0, std::max(_duration - 1, 0))});
}

void ChoreographyToolScreen::OnReloadClicked() {
  if (!_tool) return;
  SetPaused(false);
  _reloadsAgain = _tool->IsReloading();
  _tool->ReloadCharacters();
}
