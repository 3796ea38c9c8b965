#pragma once

#include "game/cellar/Unsaved.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/teams/BaseVersusHub.h"
#include "game/ui/framework/ScreenOf.h"

class Widget;

// The enemies of a threat, with their wounds from the last attempt.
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

// The screen before a battle at the long table, with the day's only team and all heroes who are still alive.
class SurvivalModeVersusUIHub final : public ScreenOf<Json::Value, BaseVersusHub> {
 public:
  static constexpr const char* UIKey = "SurvivalModeVersusUI";
  static void Describe(Type<SurvivalModeVersusUIHub>& type);

  static void Show(const SurvivalModeManager::ThreatNode& node, int32_t nodeIndex);

  void OnAddHeroToSuperTeam(const std::string& characterID);
  void OnRemoveHeroFromSuperTeam(const std::string& characterID);
  void StartBattle();

  using BaseVersusHub::OnExit;
  void OnEnter(const Json::Value& query) override;
  void OnExit(int32_t direction) override;

 private:
  TeamScreens::Slots Team() const;
  void PopulatePickerGrid() override;
  void OnTeamEdited();
  void SaveTeam();
  void UpdateSuperTeam() override;
  void SetFightStarted(bool started) override;
  void SayThatTheDayIsOver();
  void OnTeamAnswered(bool isTaken);
  void OnFightAnswered(SurvivalModeManager::StartBattleResultCode code);

  Ref<SurvivalModeVersusInfoHub> survivalInfoHub;
  Ref<Label> bonusTextLabel;

  std::string _scriptedBattleID;
  int32_t _nodeIndex = -1;
  bool _rolloverPopupShown = false;
  Unsaved _unsaved;
};
