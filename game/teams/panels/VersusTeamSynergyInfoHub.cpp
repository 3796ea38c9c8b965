#include "game/teams/panels/VersusTeamSynergyInfoHub.h"

#include "engine/toolkit/Label.h"
#include "game/combat/rules/MoveModel.h"
#include "game/common/OstrelApp.h"
#include "game/profile/BondManager.h"
#include "game/ui/kit/icons/MoveIcon.h"

static const Json::Registered<VersusTeamSynergyInfoHub> registered;

using namespace TeamScreens;

void VersusTeamSynergyInfoHub::Describe(Type<VersusTeamSynergyInfoHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusTeamSynergyInfoHub, synergyTitle, synergyDescription, synergyIcon);
}

bool VersusTeamSynergyInfoHub::UpdateTeamSynergy(const Slots& team, const std::string& titleWithout,
                                                 const std::string& textWithout) {
  const std::optional<Bond> bond = App().GetBondManager().GetTeamBond(team);
  const bool isActive = bond && bond->IsActive;
  synergyIcon->Show(IconOf(bond), isActive);
  synergyTitle->SetText(bond ? T(bond->BondInfo.Move->Name) : T(titleWithout));
  synergyDescription->SetText(bond ? DescriptionOf(*bond) : T(textWithout));
  return isActive;
}
