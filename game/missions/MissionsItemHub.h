#pragma once

#include "game/cellar/Fields.h"
#include "game/missions/MissionManager.h"

class Label;
class OstrelApp;
class ProgressBar;
class Sprite;
class UIButton;
class Widget;

// One mission in the list: what it asks for, its reward, its progress, and a button that collects the reward
// or tells more.
class MissionsItemHub final : public Component {
 public:
  static void Describe(Type<MissionsItemHub>& type);

  const std::string& MissionProtoID() const { return _missionProtoID; }
  // Open missions come first, then those of a higher tier, then those with more progress.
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
