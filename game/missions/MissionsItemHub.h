#pragma once

#include "game/cellar/Fields.h"
#include "game/missions/MissionManager.h"

class Label;
class OstrelApp;
class ProgressBar;
class Sprite;
class UIButton;
class Widget;

// One mission in the list: what it asks, what it pays, how far the player is, and a button to collect or to
// read more.
class MissionsItemHub final : public Component {
 public:
  static void Describe(Type<MissionsItemHub>& type);

  const std::string& MissionProtoID() const { return _missionProtoID; }
  // What can still be done comes first, and of that the higher tier, then what has got furthest.
  bool ComesBefore(const MissionsItemHub& other) const;

  void Setup(OstrelApp& app, const std::string& missionProtoID, bool completedMission);
  void OnGetMoreInfo();

 private:
  void ShowRewards();
  void ShowProgress(const MissionPrototype& design, const MissionInstance& mission);
  void ShowInProgress(const MissionPrototype& design);
  void ShowCollectable(const MissionPrototype& design);
  void ShowCompleted(const MissionPrototype& design);
  void OnCollect();

  Ref<ProgressBar> progressBar;
  Ref<Object> progressBarThumb;
  Ref<Label> progressLabel;
  Ref<Sprite> progressForeground;
  Ref<Label> title, description;
  Ref<UIButton> actionButton;
  Ref<Sprite> actionButtonSprite;
  Ref<Label> actionButtonLabel;
  Ref<UIButton> infoButton;
  Ref<Sprite> flavorTexture, cellBGLeft;
  std::vector<Ref<Widget>> rewardPositions;
  SpriteId GoldButtonSpriteName{{"button_special"}};
  Color GoldButtonLabelColor;

  std::string _missionProtoID;
  int32_t _tier = 0, _sortOrder = 0;
  bool _completed = false;
};
