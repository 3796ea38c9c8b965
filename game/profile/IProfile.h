#pragma once

#include "game/data/records/Currency.h"

class CharacterManager;
class ProfileData;
class SuperteamManager;

// What screens can show of a player: of the one who plays, or of another one who is looked at.
class IProfile {
 public:
  virtual ~IProfile() = default;

  virtual const std::string& GetID() const = 0;
  virtual ::ProfileData& ProfileData() = 0;
  virtual ::CharacterManager& CharacterManager() = 0;
  virtual ::SuperteamManager& SuperteamManager() = 0;
  // All of them at once.
  virtual bool CanAfford(const std::vector<Currency>& costs) const = 0;
};
