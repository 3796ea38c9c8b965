#include "game/teams/panels/VersusModifiersInfoHub.h"

#include "engine/objects/References.h"
#include "game/arena/BonusPvPCharacterScheduleManager.h"
#include "game/battle/OutpostManager.h"
#include "game/combat/rules/StatusEffectSnapshot.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/teams/panels/VersusRows.h"

static const Json::Registered<VersusModifiersInfoHub> registered;

using namespace TeamScreens;

namespace {

const char* ArrowOf(StatusEffectTagType tag) {
  if (tag == StatusEffectTagType::None) return "";
  return tag == StatusEffectTagType::Buff ? "icon_positive_versus" : "icon_negative_versus";
}

}  // namespace

void VersusModifiersInfoHub::Describe(Type<VersusModifiersInfoHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusModifiersInfoHub, rows);
}

bool VersusModifiersInfoHub::HasBonusHeroes(const std::string& battleId) {
  return !App().GetBonusPvPCharacterScheduleManager().GetBonusCharactersOf(battleId).empty();
}

bool VersusModifiersInfoHub::UpdateModifiers(const Slots& team, const std::string& battleId) {
  const OutpostManager& outpost = App().GetProfile().OutpostManager();
  std::vector<VersusRows::Entry> entries;
  for (const auto& hero : HeroesIn(team)) {
    for (const StatusEffectSnapshot& effect : outpost.GetModifiersAffectingCharacter(*hero, battleId))
      entries.push_back({ArrowOf(effect.Tag), T(std::string(effect.Description)), hero.get()});
    if (App().GetBonusPvPCharacterScheduleManager().IsBonusCharacter(battleId, hero->ProtoID()))
      entries.push_back(
          {ArrowOf(StatusEffectTagType::Buff), T("tf_pvp_trophy_bonus_description"), hero.get()});
  }
  rows->Show(entries);
  return !entries.empty();
}
