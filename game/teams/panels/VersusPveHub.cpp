#include "game/teams/panels/VersusPveHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/battle/BattlePreviewManager.h"
#include "game/battle/VersusScreenParams.h"
#include "game/battle/hud/AffinityWheelPopup.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/profile/Profile.h"
#include "game/teams/panels/VersusSpecialInfoHub.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

static const Json::Registered<VersusPveHub> registered;

void VersusPveHub::Describe(Type<VersusPveHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusPveHub, MiniBossPosition, EnemyPositions, MiniBossName, EnemyTeamPower, AffinityRed,
              AffinityBlue, AffinityGreen, SubTitle, NodeDescription, RequirementsContainer);
  type.Operation("OnInformationClicked", &VersusPveHub::OnInformationClicked);
}

void VersusPveHub::Setup(const VersusScreenParams& params, Action<int32_t> setRecommendedScore) {
  _setRecommendedScore = std::move(setRecommendedScore);
  ShowPlace(params.scriptedBattleID);
  App().GetProfile().BattlePreviewManager().FetchPvEBattlePreview(
      params.scriptedBattleID, {this, &VersusPveHub::SetupBosses}, false,
      {this, [this] { EnemyTeamPower->SetText(T("versus_no_preview")); }});
}

void VersusPveHub::SetupBosses(const std::shared_ptr<const BattlePreviewInstance>& preview) {
  const auto boss = preview->GetEnemyById(preview->Boss());
  if (boss) {
    MiniBossName->SetText(T(boss->GetName()));
    HeroPickerItemController::Place(Files::heroPrefab_95, *MiniBossPosition, *boss)->RemovePower();
  } else {
    LoggingManager::LogWarning("VersusPveHub: No boss in the WaveBosses.");
  }
  const auto others =
      VersusUIController::GetDifferentNonBossEnemiesList(preview->Enemies, boss ? boss->ProtoID() : "");
  for (size_t i = 0; i < std::min(others.size(), EnemyPositions.size()); ++i)
    HeroPickerItemController::Place(Files::heroPrefab_70, *EnemyPositions[i], *others[i]);

  using enum BattleWords::DamageType;
  for (const auto& [label, type] : {std::pair(AffinityBlue, DamageTypeA), std::pair(AffinityRed, DamageTypeB),
                                    std::pair(AffinityGreen, DamageTypeC)})
    label->SetText(std::to_string(VersusUIController::GetAffinityCount(preview->Enemies, type)));
  EnemyTeamPower->SetText(T("tf_versus_pve_exp", {{"2", Culture::Format(preview->RecommendedPowerScore)}}));
  _setRecommendedScore(preview->RecommendedPowerScore);
}

void VersusPveHub::ShowPlace(const std::string& scriptedBattleId) {
  const ProtoDBManager& records = App().GetProtoDB();
  const auto place =
      Helpers::GetCampaignForScriptedBattle(records, App().GetCampaignManager(), scriptedBattleId);
  if (!place) {
    return LoggingManager::LogWarning("VersusPveHub: Couldn't find the Campaign for the scriptedBattle: " +
                                      scriptedBattleId);
  }
  const auto map = records.GetPrototype<MapPrototype>(place->mapID);
  const auto onMap =
      map ? Helpers::GetNodeAndBattleIdsFromScriptedBattle(*map, scriptedBattleId) : std::nullopt;
  if (!onMap) return;
  const MapNode& node = map->Nodes.at(onMap->nodeId);
  SubTitle->SetText(T(node.Name));
  NodeDescription->SetText(node.Description.empty() ? "" : T(node.Description));
}

void VersusPveHub::UpdateConditions(const std::vector<VersusUIController::Rule>& rules) {
  SetShown(RequirementsContainer, !rules.empty());
  SetShown(NodeDescription, rules.empty());
  if (rules.empty()) return;
  SubTitle->SetText(T("tf_versus_requirements"));
  RequirementsContainer->UpdateSpecialInfo(rules);
}

void VersusPveHub::OnInformationClicked() {
  AffinityWheelPopup::Show();
}
