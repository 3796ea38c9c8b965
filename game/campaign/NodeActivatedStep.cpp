#include "game/campaign/MapManager.h"
#include "game/campaign/MapNodeItem.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmScreen.h"
#include "game/tutorial/BasePopupFTUEObject.h"
#include "game/tutorial/FTUEStep.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

namespace {

// Points at a node that has just opened, unless it is already selected.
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
      if (map && node && map->SelectedNode() != node) map->SelectNode(node);
      MarkAsSeen(app);
      RaiseTrigger(app, _ftueEventOnComplete);
    };
    if (map.SelectedNode() == &node) {
      _popupData.ShowPopup();
      return select();
    }
    UIHighlightController::PointAt(
        node.Owner(), "", UILayerEnums::FTUEHighlightLayer,
        {.size = Vec2(200),
         .clickCallback = {this, select},
         .showSecondaryHighlight = _showHighlightTopSection,
         .SecondaryHighlightPosition = TopSectionTarget(),
         .onShown = {this, [this] { _popupData.ShowPopup(""); }}});  // the highlight of a node has no name
  }

  bool AsksPlayer() const override { return true; }

  Ref<Object> TopSectionTarget() const {
    const Ref<SkyholmScreen> home = SkyholmScreen::Current();
    const Ref<UITopBarHub> bar = home ? home->Owner().GetInTree<UITopBarHub>() : nullptr;
    return bar && _highlightTopSectionTarget == "RedEnergy" ? bar->TryGetCurrencyTransform("Stamina")
                                                            : nullptr;
  }

  BasePopupFTUEObject _popupData;
  std::string _ftueEventOnComplete, _highlightTopSectionTarget;
  FTUENodeActivationParam _place;
  bool _showHighlightTopSection = false;
};

const FTUEStep::Kind<NodeActivatedFTUEStep> kind(FTUEAction::NodeActivated);

}  // namespace
