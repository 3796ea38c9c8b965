#pragma once

#include "game/cellar/Event.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/teams/TeamScreens.h"
#include "game/ui/framework/UIElement.h"

class HeroList;
class Label;
class SmartUITexture;
class Sprite;
class UITopBarHub;
class VersusInfoBar;
class VersusModifiersInfoHub;
class VersusSlots;
class VersusTeamLeaderInfoHub;
class Widget;

// Who waits at a threat, with the wounds that are left from the last attempt.
class SurvivalModeVersusInfoHub final : public Component {
 public:
  static void Describe(Type<SurvivalModeVersusInfoHub>& type);

  void Setup(const SurvivalModeManager::ThreatNode& node);
  int32_t RecommendedScore() const { return recommendedScore; }
  void OnInformationClicked();

 private:
  std::vector<Ref<Widget>> enemyPositions;
  Ref<Label> recommendedPowerScore, SubtitleLabel, DescriptionLabel;
  int32_t recommendedScore = 0;
};

// Before a fight of the long afternoon: the day's one team, and all who can still stand.
class SurvivalModeVersusUIHub final : public UIElement, public IEventListener {
 public:
  static constexpr const char* UIKey = "SurvivalModeVersusUI";
  static void Describe(Type<SurvivalModeVersusUIHub>& type);

  static void Show(const SurvivalModeManager::ThreatNode& node, int32_t nodeIndex);

  void OnAddHeroToSuperTeam(const std::string& characterID);
  void OnRemoveHeroFromSuperTeam(const std::string& characterID);
  void StartBattle();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override;
  bool HandleEvent(const IEvent& event) override;

 private:
  TeamScreens::Slots Team() const;
  void PopulatePickerGrid();
  void UpdateSuperTeam();
  void SetFightStarted(bool started);
  void OnFightAnswered(SurvivalModeManager::StartBattleResultCode code);

  Ref<SmartUITexture> backdrop;
  Ref<VersusSlots> slots;
  Ref<HeroList> heroList;
  Ref<VersusInfoBar> infoBar;
  Ref<VersusTeamLeaderInfoHub> TeamLeaderInfoHub;
  Ref<VersusModifiersInfoHub> ModifiersInfoHub;
  Ref<SurvivalModeVersusInfoHub> survivalInfoHub;
  Ref<Label> teamPowerLabel, LeaderMoveDescription, bonusTextLabel;
  Ref<Object> Scrim;

  std::string _scriptedBattleID;
  int32_t _nodeIndex = -1;
  Ref<UITopBarHub> _topBar;
  bool _willTransitionStates = false;
  bool _rolloverPopupShown = false;
};
