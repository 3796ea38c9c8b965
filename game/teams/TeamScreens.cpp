#include "game/teams/TeamScreens.h"

#include "game/combat/rules/MoveModel.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/BondManager.h"
#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"

namespace TeamScreens {

int32_t PlacesOf(IProfile& player) {
  return &player == &App().GetProfile() ? App().GetGlobalConfig().PlacesInTeam()
                                        : SuperteamManager::CharactersPerSuperteam;
}

Slots SlotsOf(IProfile& player, int32_t teamIndex) {
  Slots slots(PlacesOf(player));
  if (const SuperteamManager::Team team = player.SuperteamManager().GetSuperteamInstanceByIndex(teamIndex)) {
    for (int32_t slot = 0; slot < std::ssize(slots); ++slot)
      slots[slot] = team->GetCharacter(player.CharacterManager().OwnedCharacters(), slot);
  }
  return slots;
}

std::string NameOf(IProfile& player, int32_t teamIndex) {
  const SuperteamManager::Team team = player.SuperteamManager().GetSuperteamInstanceByIndex(teamIndex);
  if (team && !team->Name.empty()) return team->Name;
  return T("tf_superteam_defaultName", {{"1", std::to_string(teamIndex + 1)}});
}

SuperteamInstance::Characters HeroesIn(Slots slots) {
  std::erase(slots, nullptr);
  return slots;
}

int32_t PowerOf(const Slots& slots) {
  int32_t power = 0;
  for (const auto& hero : HeroesIn(slots)) power += hero->GetPower();
  return power;
}

int32_t FirstFreeSlot(const Slots& slots) {
  const auto free = std::ranges::find(slots, Slots::value_type());
  return free == slots.end() ? -1 : static_cast<int32_t>(free - slots.begin());
}

int32_t NormalizeSuperteamIndex(IProfile& player, int32_t teamIndex) {
  const int32_t total = std::max(player.SuperteamManager().TeamsTotal(), 1);
  const int32_t index = (teamIndex % total + total) % total;
  if (&player == &App().GetProfile()) player.SuperteamManager().SetLastUsedSuperteamIndex(index);
  return index;
}

void AddHero(int32_t teamIndex, int32_t slot, const std::string& characterId) {
  App().GetProfile().SuperteamManager().AddCharacterToSuperteam(teamIndex, slot, characterId);
  if (slot == App().GetGlobalConfig().slotSignificanceTeamLeader) {
    UISoundManager::Play("AddCharacterToLeadSlot");
  } else {
    UISoundManager::Play("AddCharacterToNormalSlot");
  }
}

void RemoveHero(int32_t teamIndex, const std::string& characterId) {
  App().GetProfile().SuperteamManager().RemoveCharacterFromSuperteam(teamIndex, characterId);
  UISoundManager::Play("RemoveCharacter");
  App().GetEventManager().TriggerEvent(ImportantFTUEUIController::CloseImportantFTUEPopup);  // there is room
}

void SayThatItIsFull() {
  ImportantFTUEUIController::Show(T("teams_full"), PivotPoint::Bottom, UILayerEnums::ConfirmationLayer,
                                  false);
}

std::string IconOf(const std::optional<Bond>& bond) {
  return bond && !bond->BondInfo.Move->Icon.empty() ? std::string(bond->BondInfo.Move->Icon) : NoBondIcon;
}

std::string DescriptionOf(const Bond& teamBond) {
  const std::string text = T(teamBond.BondInfo.Move->Description);
  if (teamBond.IsActive) return text;
  return text + "\n[FF0000]" +
         T("teams_bond_rank", {{"rank", std::to_string(App().GetBondManager().MinimumRank())}});
}

}  // namespace TeamScreens
