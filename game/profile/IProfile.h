#pragma once

#include "game/data/records/Currency.h"

class CharacterManager;
class ProfileData;
class SuperteamManager;

// What screens can show about a player: this one, or another one whose heroes are being viewed.
class IProfile {
 public:
  virtual ~IProfile() = default;

  virtual const std::string& GetID() const = 0;
  virtual ::ProfileData& ProfileData() = 0;
  virtual ::CharacterManager& CharacterManager() = 0;
  virtual ::SuperteamManager& SuperteamManager() = 0;
  // Whether there is enough for all costs together.
  virtual bool CanAfford(const std::vector<Currency>& costs) const = 0;
};
