#pragma once

#include "engine/objects/Object.h"
#include "game/teams/VersusUIController.h"

class BattlePreviewInstance;
class Label;
class VersusSpecialInfoHub;
class Widget;
struct VersusScreenParams;

// The other side of a battle of the story or of an event: who waits there, and below them the battle's rules,
// or what is told of the place.
class VersusPveHub final : public Component {
 public:
  static void Describe(Type<VersusPveHub>& type);

  // The enemies follow when the server has told of them, and the callback hears the power that they call for.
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
