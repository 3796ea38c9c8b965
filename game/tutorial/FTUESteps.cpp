// The kinds of steps. All but a cutscene and a battle are done as soon as they have shown what they show.
#include "engine/objects/World.h"
#include "engine/toolkit/Touch.h"
#include "game/battle/BattleManager.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapNodeItem.h"
#include "game/cellar/Listening.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/common/App.h"
#include "game/common/HelpersPopups.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/SkyholmUIController.h"
#include "game/tutorial/FTUEIntroScrollLoadState.h"
#include "game/tutorial/FTUEStep.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/ImportantFTUEUIController.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UIHighlightController.h"
#include "game/ui/kit/widgets/UITopBarHub.h"
#include "json/Converter.h"

namespace {

void CloseMessage(OstrelApp& app) {
  app.GetEventManager().TriggerEvent(ImportantFTUEUIController::CloseImportantFTUEPopup);
}

void PointAt(Object& target, UIHighlightControllerParams params) {
  UIHighlightController::PointAt(target, "", UILayerEnums::FTUEHighlightLayer, std::move(params));
}

// The line of text that comes with a step.
class BasePopupFTUEObject {
 public:
  void OnLoadPopupData(const Json::Value& json) {
    _description = json["Description"].Text();
    if (const std::string anchor = json["AnchorPoint"].Text(); !anchor.empty())
      _anchor = Json::EnumFromName<PivotPoint>(anchor);
    if (const std::string layer = json["Layer"].Text(); !layer.empty())
      _layer = Json::EnumFromName<UILayerEnums>(layer);
  }
  void ShowPopup(const std::optional<std::string>& highlight = {}) const {
    if (_description.empty()) return;
    ImportantFTUEUIController::Show(T(_description), _anchor, _layer, false, highlight);
  }

 private:
  std::string _description;
  PivotPoint _anchor = PivotPoint::TopLeft;
  UILayerEnums _layer = UILayerEnums::ConfirmationLayer;
};

class EmptyFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override { _ftueEventOnComplete = json["FTUEEventOnComplete"].Text(); }
  void OnPerformStep(OstrelApp& app, const std::any&) override {
    RaiseTrigger(app, _ftueEventOnComplete);
    CloseMessage(app);
    OnFinished();
  }

  std::string _ftueEventOnComplete;
};

class CutsceneFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override {
    _cutscene = json["Cutscene"].Text();
    _ftueEventOnComplete = json["FTUEEventOnComplete"].Text();
  }
  void OnPerformStep(OstrelApp& app, const std::any&) override {
    const auto closed = [this, &app] {
      _heard.End();
      RaiseTrigger(app, _ftueEventOnComplete);
      OnFinished();
    };
    _heard.On(app.GetEventManager(), CutsceneManager::ClosedCutsceneEventName, {this, closed});
    app.GetCutsceneManager().PlayCutscene(_cutscene, {}, true, true, 0);
  }

  std::string _cutscene, _ftueEventOnComplete;
  Listening _heard;  // while it plays
};

class PopupFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override {
    _title = json["Title"].Text();
    _description = json["Description"].Text();
  }
  void OnPerformStep(OstrelApp& app, const std::any&) override {
    Helpers::QueueBasicPopup(T(_title), T(_description), "", {this, [this, &app] { MarkAsSeen(app); }});
    OnFinished();
  }
  bool AsksPlayer() const override { return true; }

  std::string _title, _description;
};

class ImportantPopupFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override {
    _title = json["Title"].Text();
    _description = json["Description"].Text();
    _okButton = json["OkButton"].Text();
  }
  void OnPerformStep(OstrelApp& app, const std::any&) override {
    const Action<> closed(this, [this, &app] { MarkAsSeen(app); });
    // Whatever else the hub shows waits behind it.
    Helpers::QueueImportantPopup(T(_title), T(_description), T(_okButton), closed, true,
                                 SkyholmState::PopupSequence);
    OnFinished();
  }
  bool AsksPlayer() const override { return true; }

  std::string _title, _description, _okButton;
};

class ImportantFTUEPopupFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override {
    _popupData.OnLoadPopupData(json);
    _ftueEventOnComplete = json["FTUEEventOnComplete"].Text();
  }
  void OnPerformStep(OstrelApp& app, const std::any&) override {
    _popupData.ShowPopup();
    RaiseTrigger(app, _ftueEventOnComplete);
    OnFinished();
  }

  BasePopupFTUEObject _popupData;
  std::string _ftueEventOnComplete;
};

class SwitchToStateFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override { _state = json["State"].Text(); }
  void OnPerformStep(OstrelApp& app, const std::any&) override {
    app.SwitchToState(_state.empty() ? "EmptyState" : _state);
    OnFinished();
  }

  std::string _state;
};

// A battle that the server knows nothing of, behind the story's beginning. The chain waits until the battle
// takes over.
class EnterBattleFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override {
    _scriptedBattle = json["ScriptedBattle"].Text();
    _attackingCharacters = json["AttackingCharacters"];
    if (json.Has("TextScroll")) _textScrollId = json["TextScroll"].Text();
    _sceneName = json["SceneName"].Text();
    _logoWaitTime = json["LogoWaitTime"].AsFloat();
  }
  void OnPerformStep(OstrelApp& app, const std::any&) override {
    _app = &app;
    const auto battle = BattleInstance::CreateFakeBattleFromScriptedBattle(
        _attackingCharacters, CharacterControllerType::PlayerCharacterController,
        CharacterControllerType::AICharacterControllerV2, _scriptedBattle,
        app.GetBattleManager().BattleModel()->Design());
    const auto intro =
        app.GetGameStateManager().GetState<FTUEIntroScrollLoadState>(FTUEIntroScrollLoadState::StateKey);
    intro->InitializeState(battle, _textScrollId, _sceneName, _logoWaitTime);
    app.SwitchToState(FTUEIntroScrollLoadState::StateKey, battle->ID);
    app.GetEventManager().OnNextEvent(FTUEIntroScrollLoadState::ExitedStateEventName.name,
                                      Action<>(this, &EnterBattleFTUEStep::OnFinished), this);
  }
  void OnFinished() override {
    _app->GetEventManager().CancelAllCallbacksFor(this);
    FTUEStep::OnFinished();
  }

  std::string _scriptedBattle, _sceneName;
  std::optional<std::string> _textScrollId;
  Json::Value _attackingCharacters;
  float _logoWaitTime = 0;
  OstrelApp* _app = nullptr;
};

// The tutorial goes on when the player has tapped what is pointed at.
class HighlightFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override {
    _popupData.OnLoadPopupData(json);
    _highlight = json["Highlight"].Text();
    _ftueEventOnClose = json["FTUEEventOnClose"].Text();
    if (const std::string side = json["ArrowOrientation"].Text(); !side.empty())
      _arrowOrientation = Json::EnumFromName<UIHighlightArrowOrientation>(side);
  }

  void OnPerformStep(OstrelApp& app, const std::any&) override {
    CloseMessage(app);
    const std::vector<Ref<UIHighlight>> anchors = World::FindAll<UIHighlight>();
    const auto target = std::ranges::find_if(
        anchors, [this](const Ref<UIHighlight>& anchor) { return anchor->highlightName == _highlight; });
    if (target == anchors.end()) {
      _popupData.ShowPopup();
    } else {
      const auto tap = [this, &app, tapped = Ref<Object>(&(*target)->Owner())] {
        // A button, and what is no widget, has got the tap already.
        if (tapped && tapped->GetInTree<Widget>() && !tapped->GetInTree<UIButton>())
          tapped->Send(TouchMessage::Click);
        OnTapped(app);
      };
      UIHighlightControllerParams params{.arrowOrientation = _arrowOrientation,
                                         .clickCallback = {this, tap},
                                         .onShown = {this, [this] { _popupData.ShowPopup(_highlight); }}};
      if (!(*target)->Owner().GetInTree<Widget>()) params.size = Vec2(300);
      PointAt((*target)->Owner(), std::move(params));
    }
    OnFinished();
  }

  void OnTapped(OstrelApp& app) const {
    CloseMessage(app);
    MarkAsSeen(app);
    RaiseTrigger(app, _ftueEventOnClose);
  }
  bool AsksPlayer() const override { return true; }

  BasePopupFTUEObject _popupData;
  std::string _highlight, _ftueEventOnClose;
  UIHighlightArrowOrientation _arrowOrientation = UIHighlightArrowOrientation::Top;
};

// Points at the node of a map that has just opened.
class NodeActivatedFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override {
    _popupData.OnLoadPopupData(json);
    _ftueEventOnComplete = json["FTUEEventOnComplete"].Text();
    _place = {{}, json["NodeId"].Text(), json["MapId"].Text(), json["CampaignId"].Text()};
    _showHighlightTopSection = json["ShowHighlightTopSection"].AsBoolean();
    _highlightTopSectionTarget = json["HighlightTopSectionPosition"].Text();
  }

  bool IsTriggered(const std::string& trigger, const std::any& param) const override {
    const auto* place = std::any_cast<FTUENodeActivationParam>(&param);
    return place && FTUEStep::IsTriggered(trigger, param) && place->NodeId == _place.NodeId &&
           place->MapId == _place.MapId && place->CampaignId == _place.CampaignId;
  }

  void OnPerformStep(OstrelApp& app, const std::any& param) override {
    const auto* place = std::any_cast<FTUENodeActivationParam>(&param);
    const Ref<MapManager> map = place ? place->mapManager : nullptr;
    if (const Ref<MapNodeItem> node = map ? map->FindMapNode(_place.NodeId) : nullptr) {
      PointAtNode(app, *map, *node);
    }
    OnFinished();
  }

  void PointAtNode(OstrelApp& app, MapManager& map, MapNodeItem& node) const {
    const auto select = [this, &app, map = Ref<MapManager>(&map), node = Ref<MapNodeItem>(&node)] {
      if (map && node) map->SelectNode(node);
      MarkAsSeen(app);
      RaiseTrigger(app, _ftueEventOnComplete);
    };
    PointAt(node.Owner(), {.size = Vec2(200),
                           .clickCallback = {this, select},
                           .showSecondaryHighlight = _showHighlightTopSection,
                           .SecondaryHighlightPosition = TopSectionTarget(),
                           .onShown = {this, [this] { _popupData.ShowPopup(""); }}});  // a node has no name
  }

  bool AsksPlayer() const override { return true; }

  Ref<Object> TopSectionTarget() const {
    const Ref<SkyholmUIController> hud = SkyholmUIController::GetActive();
    const Ref<UITopBarHub> bar = hud ? hud->Owner().GetInTree<UITopBarHub>() : nullptr;
    return bar && _highlightTopSectionTarget == "RedEnergy" ? bar->TryGetCurrencyTransform("Stamina")
                                                            : nullptr;
  }

  BasePopupFTUEObject _popupData;
  std::string _ftueEventOnComplete, _highlightTopSectionTarget;
  FTUENodeActivationParam _place;
  bool _showHighlightTopSection = false;
};

template <class T>
std::unique_ptr<FTUEStep> Make() {
  return std::make_unique<T>();
}

}  // namespace

std::unique_ptr<FTUEStep> FTUEStep::Create(const Json::Value& json) {
  static const std::map<FTUEAction, std::unique_ptr<FTUEStep> (*)()> kinds = {
      {FTUEAction::Empty, Make<EmptyFTUEStep>},
      {FTUEAction::Cutscene, Make<CutsceneFTUEStep>},
      {FTUEAction::Popup, Make<PopupFTUEStep>},
      {FTUEAction::EnterBattle, Make<EnterBattleFTUEStep>},
      {FTUEAction::SwitchToState, Make<SwitchToStateFTUEStep>},
      {FTUEAction::Highlight, Make<HighlightFTUEStep>},
      {FTUEAction::ImportantPopup, Make<ImportantPopupFTUEStep>},
      {FTUEAction::ImportantFTUEPopup, Make<ImportantFTUEPopupFTUEStep>},
      {FTUEAction::NodeActivated, Make<NodeActivatedFTUEStep>}};
  const auto kind = kinds.find(Json::Converter::AsEnum<FTUEAction>(json["Action"]));
  std::unique_ptr<FTUEStep> step = (kind == kinds.end() ? Make<EmptyFTUEStep> : kind->second)();
  step->Load(json);
  return step;
}
