#pragma once

#include "game/campaign/MapSkyholmRoomParams.h"
#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"

class CampaignMap;
class CampaignPrototype;
class MatchmakingDebugScreenController;
class Widget;

// The parameter of a frame, passed as a shared pointer.
struct MapFrameUIControllerParams {
  std::shared_ptr<const CampaignPrototype> campaign;  // if null, the one that contains the map
  std::string mapId;
  std::string nodeId = "";
  DifficultyLevel difficulty = DifficultyLevel::Easy;
};

// The controls on top of a map: the top bar, the way back, and a drawer with the panel of the selected node,
// which slides in from the right. Each kind of campaign adds its own controls.
class MapFrameUIController : public UIElement {
 public:
  static constexpr const char* UIKey = "map.frame";
  static constexpr EventName<> MapPanelDebugUpdateName{"MapPanelDebugUpdate"};

  static void Describe(Type<MapFrameUIController>& type);

  Ref<Widget> mapFrame;          // the drawer; when open, it is at its parent's position
  Ref<Widget> mapPanelPosition;  // holds the panel
  float mapPanelSlide = 500;
  TextId header;  // for the top bar; may contain {chapter}

  // Opens this map from anywhere in the hub. Without a node, it selects the one to fight next.
  static void Show(const CampaignPrototype& campaign, const std::string& mapId,
                   const std::string& nodeId = "", DifficultyLevel difficultyLevel = DifficultyLevel::Easy);

  using Params = std::shared_ptr<MapFrameUIControllerParams>;
  virtual void RefreshMapFrame(const Params& param);
  // With a duration of 0, it moves at once.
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
  Params _param;  // while the frame is open

 private:
  void ShowTopBar();
  void UpdateMatchmakingDebugInfo();

  bool _isVisible = true;
  Ref<MatchmakingDebugScreenController> _matchmakingDebug;
};
