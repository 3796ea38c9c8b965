#pragma once

#include "game/campaign/MapFrameUIController.h"

class BadgeBehaviour;
class Grid;
class Label;
class Sprite;
class UIButton;

// The frame for the maps of the story: a button for each chapter, and the choice between normal and heroic.
// It only asks for another map. The room then shows this map and refreshes the frame.
class MapPveFrameUIController final : public MapFrameUIController {
 public:
  static constexpr const char* UIKey = "map.frame.pve";
  static void Describe(Type<MapPveFrameUIController>& type);

  bool IsNormalMap = true;

  void OnNormalClicked() { DisplayDifficultyMap(true); }
  void OnHardClicked() { DisplayDifficultyMap(false); }
  void OnDragStart();
  void OnDragFinished();

  void RefreshMapFrame(const Params& param) override;
  void OnEnter(int32_t direction, const std::any& param) override;

 protected:
  std::string TopBarSuffix() const override { return " (PvE Map)"; }

 private:
  Ref<Object> FindChapter(int32_t index) const;
  Object& CreateChapter(int32_t index);
  void ShowChapter(int32_t index, bool isCurrent);
  void ShowMode();
  void SetDifficultyVisible(bool isVisible);
  void ClickHandler(int32_t index);
  void DisplayDifficultyMap(bool isNormalMap);
  void AskForMap(const std::string& mapId);
  void CelebrateNewChapter();
  Routine TriggerUnlockedAnimation(Ref<Object> chapter);

  Ref<UIButton> normalButton, hardButton;
  Ref<Object> hardLock;     // until the first chapter is won
  Ref<Object> ChapterIcon;  // copied for each chapter
  Ref<Grid> ChapterGrid;
  Ref<Panel> ChapterPanel;
  Ref<Sprite> ScrollListBG, ScrollListBottomBG;
  Ref<Label> ChapterName;
  Ref<BadgeBehaviour> Badge;

  bool _isLoadingMap = false;
};
