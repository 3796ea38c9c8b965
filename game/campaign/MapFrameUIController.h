#pragma once

#include "game/campaign/MapSkyholmRoomParams.h"
#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"

class CampaignMap;
class CampaignPrototype;
class MatchmakingDebugScreenController;
class Widget;

// What a frame is entered with, as a shared pointer.
struct MapFrameUIControllerParams {
  std::shared_ptr<const CampaignPrototype> campaign;  // without one, that which has the map
  std::string mapId;
  std::string nodeId = "";
  DifficultyLevel difficulty = DifficultyLevel::Easy;
};

// What lies over a map: the top bar, the way back, and a drawer that slides in from the right with the panel
// of the selected node. Each kind of campaign adds its own controls.
class MapFrameUIController : public UIElement {
 public:
  static constexpr const char* UIKey = "map.frame";
  static constexpr EventName<> MapPanelDebugUpdateName{"MapPanelDebugUpdate"};

  static void Describe(Type<MapFrameUIController>& type);

  Ref<Widget> mapFrame;          // the drawer; when it is in, it stands on its parent's place
  Ref<Widget> mapPanelPosition;  // holds the panel
  float mapPanelSlide = 500;
  TextId header;  // of the top bar; may name the {chapter}

  // Leads to that map from anywhere in the hub. Without a node, to the one to fight next.
  static void Show(const CampaignPrototype& campaign, const std::string& mapId,
                   const std::string& nodeId = "", DifficultyLevel difficultyLevel = DifficultyLevel::Easy);

  using Params = std::shared_ptr<MapFrameUIControllerParams>;
  virtual void RefreshMapFrame(const Params& param);
  // At once without a duration.
  void SlideIn(float duration);
  void SlideOut(float duration);
  void OnBackClicked();

  void OnCreated() override { SlideOut(0); }
  void OnEnter(int32_t direction, const std::any& param) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;

 protected:
  virtual std::string TopBarSuffix() const { return " (Live Event Map)"; }
  const CampaignMap* Chapter() const;  // null while there is none

  Listening _heard;
  Params _param;  // while it is entered

 private:
  void ShowTopBar();
  void UpdateMatchmakingDebugInfo();

  bool _isVisible = true;
  Ref<MatchmakingDebugScreenController> _matchmakingDebug;
};
