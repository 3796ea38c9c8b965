#pragma once

#include "game/assets/AssetHandle.h"
#include "game/devtools/ToolScreen.h"
#include "game/devtools/choreography/ChoreographyToolManager.h"

class ChoreographyToolSlot;
class Grid;
class Label;
class PerformancePlayerView;
class ScrollView;
class Slider;
class Sprite;
class TabRow;
class Toggle;

// The panels around the stage of the choreography tool. They choose the figures, the place and the move, and
// show the current frame.
class ChoreographyToolScreen final : public ToolScreen {
 public:
  static constexpr const char* UIKey = "choreographytool";
  static void Describe(Type<ChoreographyToolScreen>& type);

  using ToolScreen::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnFrame() override;

  // --- the buttons below the stage
  void OnPlayClicked();  // plays, pauses or continues
  void OnStepClicked();  // plays one frame
  void OnStepBackClicked();
  void OnReloadClicked();
  void OnFrameChosen();  // with the slider
  void OnOptionChanged();

 private:
  enum Tab { Moves, Figures, Places };

  Ref<PerformancePlayerView> Player() const;  // null if the acting figure is not there
  int32_t FrameNow() const;
  void ShowTab(int32_t tab);
  void ShowStage();
  void ShowParts();
  void ShowMoves();
  void ShowFigures();
  void ShowPlaces();
  void ShowOption(const std::string& text, bool value);
  void AddRow(const std::string& text, bool chosen, Action<> onClicked);
  void ChooseSlot(int32_t index);
  void ChooseFigure(const std::string& protoId);
  void ChooseMove(const std::string& choreographyId);
  void Play(const AssetHandle<Asset>& choreography);
  void ShowPlaying(const ChoreographyToolManager::ChoreographyToolPlayData& play);
  void SetPaused(bool paused);
  void JumpTo(int32_t frame);

  // --- the layout's
  std::vector<std::string> arenas;  // scenes
  Ref<TabRow> tabs;
  Ref<Grid> rows, cards;
  Ref<Object> rowTemplate, figuresPage, rowsPage;
  Ref<ScrollView> rowsView;
  Ref<Toggle> option;
  Ref<Label> optionLabel, moveName, frameLabel, hint;
  Ref<Slider> frames;
  Ref<Sprite> playIcon;
  std::vector<Ref<ChoreographyToolSlot>> slots;

  Ref<ChoreographyToolManager> _tool;
  int32_t _tab = Moves;
  bool _stageIsShown = false, _isShowing = false, _paused = false;
  bool _reloadsAgain = false;        // something was chosen while the figures were loading
  AssetHandle<Asset> _choreography;  // the one that was chosen last
  std::string _choreographyId;
  int32_t _duration = 0;
  std::optional<int32_t> _pauseAt;  // pauses at this frame
  Listening _heard;
};
