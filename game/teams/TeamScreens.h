#pragma once

#include "game/common/App.h"
#include "game/profile/SuperteamInstance.h"

class IProfile;
struct Bond;

// What the screens of teams have in common.
namespace TeamScreens {

using Slots = SuperteamInstance::Characters;  // a team by its places, null for an empty one

constexpr const char* NoBondIcon = "battlehud_block";

// Of the teams that are being edited. An index without a team gives an empty one.
Slots SlotsOf(IProfile& player, int32_t teamIndex);
std::string NameOf(IProfile& player, int32_t teamIndex);
SuperteamInstance::Characters HeroesIn(Slots slots);
int32_t PowerOf(const Slots& slots);
int32_t FirstFreeSlot(const Slots& slots);  // -1 if there is none

// Round at both ends. For the player's own teams it is remembered as the one used last.
int32_t NormalizeSuperteamIndex(IProfile& player, int32_t teamIndex);

// In the player's own team, each with its sound.
void AddHero(int32_t teamIndex, int32_t slot, const std::string& characterId);
void RemoveHero(int32_t teamIndex, const std::string& characterId);
void SayThatItIsFull();  // to who taps one more

std::string IconOf(const std::optional<Bond>& bond);
std::string DescriptionOf(const Bond& teamBond);  // and what it still lacks

}  // namespace TeamScreens
