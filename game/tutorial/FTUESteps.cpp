// The general steps. Those that explain a feature are in that feature's folder. All steps except cutscenes
// are done as soon as they have shown something.
#include "engine/objects/World.h"
#include "engine/toolkit/Touch.h"
#include "game/cellar/Listening.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/tutorial/BasePopupFTUEObject.h"
#include "game/tutorial/FTUEStep.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

void CloseMessage(OstrelApp& app) {
  app.GetEventManager().TriggerEvent(ImportantFTUEUIController::CloseImportantFTUEPopup);
}

void PointAt(Object& target, UIHighlightControllerParams params) {
  UIHighlightController::PointAt(target, "", UILayerEnums::FTUEHighlightLayer, std::move(params));
}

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
    const auto closed = [this, &app, place = app.GetUIManager().GetTendrilManager().Current()] {
      _heard.End();
      app.CoroutineRunner().Start(GoOnAt(place, app), this);
      OnFinished();
    };
    _heard.On(app.GetEventManager(), CutsceneManager::ClosedCutsceneEventName, {this, closed});
    app.GetCutsceneManager().PlayCutscene(_cutscene, {}, true, true, 0);
  }
  // If a link has opened another screen meanwhile, the next step waits until the player is back.
  Routine GoOnAt(Ref<TendrilCollection> place, OstrelApp& app) const {
    while (place && !place->IsAwake()) co_await NextFrame();
    RaiseTrigger(app, _ftueEventOnComplete);
  }

  std::string _cutscene, _ftueEventOnComplete;
  Listening _heard;  // while the cutscene plays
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
    // Other pop-ups in the hub wait until this one is closed.
    Helpers::QueueImportantPopup(T(_title), T(_description), T(_okButton), closed, true,
                                 PopupManager::HubTendrilId);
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

// Highlights something. The tutorial continues when the player has tapped on it.
class HighlightFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override {
    _popupData.OnLoadPopupData(json);
    _highlight = json["Highlight"].Text();
    _ftueEventOnClose = json["FTUEEventOnClose"].Text();
    if (const std::string side = json["ArrowOrientation"].Text(); !side.empty())
      _arrowOrientation = Json::EnumFromName<UIHighlightArrowOrientation>(side);
  }

  void OnPerformStep(OstrelApp& app, const std::any&) override {
    // It still points there. Home triggers its lessons again with each reply of the server.
    if (_target && _target == app.GetUIManager().GetHighlighted()) return OnFinished();
    CloseMessage(app);
    const std::vector<Ref<UIHighlight>> anchors = World::FindAll<UIHighlight>();
    const auto target = std::ranges::find_if(
        anchors, [this](const Ref<UIHighlight>& anchor) { return anchor->highlightName == _highlight; });
    if (target == anchors.end()) {
      _popupData.ShowPopup();
    } else {
      _target = *target;
      const auto tap = [this, &app, tapped = Ref<Object>(&(*target)->Owner())] {
        // Buttons, and objects that are not widgets, have already received the tap.
        if (tapped && tapped->GetInTree<Widget>() && !tapped->GetInTree<UIButton>())
          tapped->Send(TouchMessage::Click);
        OnTapped(app);
      };
      const auto isOver = [this, &app] { return app.GetProfile().ProfileData().HasSeenAny(NotSeenFlag()); };
      UIHighlightControllerParams params{.arrowOrientation = _arrowOrientation,
                                         .clickCallback = {this, tap},
                                         .onShown = {this, [this] { _popupData.ShowPopup(_highlight); }},
                                         .isOver = {this, isOver}};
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
  Ref<UIHighlight> _target;  // what it has pointed at last
  UIHighlightArrowOrientation _arrowOrientation = UIHighlightArrowOrientation::Top;
};

const FTUEStep::Kind<EmptyFTUEStep> empty(FTUEAction::Empty);
const FTUEStep::Kind<CutsceneFTUEStep> cutscene(FTUEAction::Cutscene);
const FTUEStep::Kind<PopupFTUEStep> popup(FTUEAction::Popup);
const FTUEStep::Kind<ImportantPopupFTUEStep> importantPopup(FTUEAction::ImportantPopup);
const FTUEStep::Kind<SwitchToStateFTUEStep> switchToState(FTUEAction::SwitchToState);
const FTUEStep::Kind<HighlightFTUEStep> highlight(FTUEAction::Highlight);
const FTUEStep::Kind<ImportantFTUEPopupFTUEStep> importantFtuePopup(FTUEAction::ImportantFTUEPopup);

}  // namespace
