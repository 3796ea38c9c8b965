#include "game/teams/panels/VersusTeamLeaderInfoHub.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/Files.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/teams/VersusUIController.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

static const Json::Registered<VersusTeamLeaderInfoHub> registered;

void VersusTeamLeaderInfoHub::Describe(Type<VersusTeamLeaderInfoHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusTeamLeaderInfoHub, LeaderMoveText, LeaderName, LeaderIconPosition, EmptySprite, isEnemy);
}

std::string VersusTeamLeaderInfoHub::SummaryOf(const CharacterInstance* leader) {
  if (!leader) return T("tf_versus_leader_info_empty");
  const std::string text = App().GetVersusUIController().getLeaderMoveText(*leader);
  return text.empty() ? T("tf_versus_leader_info_no_bonus") : text;
}

bool VersusTeamLeaderInfoHub::SetLeader(const CharacterInstance* leader) {
  const bool leads = leader && App().GetVersusUIController().hasLeaderMove(*leader);
  FrameworkHelpers::ClearChildrenUnderRootObject(LeaderIconPosition->Owner());
  if (leader)
    HeroPickerItemController::Place(Files::heroPrefab_125, *LeaderIconPosition, *leader)
        ->SetDesaturated(!leads);
  EmptySprite->SetActive(!leader);
  LeaderName->SetText(leader ? T(leader->GetName()) : "");
  const bool needsAdvice = leader && !leads && !isEnemy;
  LeaderMoveText->SetText(SummaryOf(leader) + (needsAdvice ? T("tf_versus_leader_info_no_bonus_extra") : ""));
  return leads;
}
