#pragma once

#include "game/common/App.h"
#include "game/profile/SuperteamInstance.h"

class IProfile;
struct Bond;

// What the screens about teams have in common.
namespace TeamScreens {

using Slots = SuperteamInstance::Characters;  // a team by its places; null for an empty place

constexpr const char* NoBondIcon = "battlehud_block";

int32_t PlacesOf(IProfile& player);  // in each team; other players' teams are shown whole

// These read the teams as they are being edited. If there is no team with this index, it counts as empty.
Slots SlotsOf(IProfile& player, int32_t teamIndex);
std::string NameOf(IProfile& player, int32_t teamIndex);
SuperteamInstance::Characters HeroesIn(Slots slots);
int32_t PowerOf(const Slots& slots);
int32_t FirstFreeSlot(const Slots& slots);  // -1 if there is none

// Wraps round at both ends. For the player's own teams, it also remembers the result as the last used team.
int32_t NormalizeSuperteamIndex(IProfile& player, int32_t teamIndex);

// For the player's own teams. Each has its sound.
void AddHero(int32_t teamIndex, int32_t slot, const std::string& characterId);
void RemoveHero(int32_t teamIndex, const std::string& characterId);
void SayThatItIsFull();  // for a player who taps on one more hero

std::string IconOf(const std::optional<Bond>& bond);
std::string DescriptionOf(const Bond& teamBond);  // with what is still missing for it

}  // namespace TeamScreens
