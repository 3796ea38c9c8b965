#pragma once

#include "engine/objects/Object.h"
#include "game/teams/VersusUIController.h"

class BattlePreviewInstance;
class Label;
class VersusSpecialInfoHub;
class Widget;
struct VersusScreenParams;

// The right side of the screen before a battle in the campaign or in an event: the enemies, and below them
// the battle's rules or a description of the place.
class VersusPveHub final : public Component {
 public:
  static void Describe(Type<VersusPveHub>& type);

  // The enemies appear when the server has sent them. Then the callback gets the recommended power.
  void Setup(const VersusScreenParams& params, Action<int32_t> setRecommendedScore);
  void UpdateConditions(const std::vector<VersusUIController::Rule>& rules);
  void OnInformationClicked();

 private:
  void SetupBosses(const std::shared_ptr<const BattlePreviewInstance>& preview);
  void ShowPlace(const std::string& scriptedBattleId);

  Ref<Widget> MiniBossPosition;
  std::vector<Ref<Widget>> EnemyPositions;
  Ref<Label> MiniBossName, EnemyTeamPower, AffinityRed, AffinityBlue, AffinityGreen;
  Ref<Label> SubTitle, NodeDescription;
  Ref<VersusSpecialInfoHub> RequirementsContainer;

  Action<int32_t> _setRecommendedScore;
};
