#pragma once

#include "game/cellar/Event.h"
#include "game/data/records/Currency.h"
#include "json/Value.h"

class CharacterInstance;

// Gives a legend a new beginning, and sells the right to choose a hero's look.
class HeroPrestigeUC : public Tracked {
 public:
  static constexpr EventName<> PrestigeCharactersLoaded{"PrestigeCharactersLoaded"};  // after a new beginning

  bool CanCharacterPrestige(const CharacterInstance& hero) const;
  bool CanChangeSkin(const CharacterInstance& hero) const;  // without paying first
  std::vector<Currency> SkinChangeCost() const;

  // The costs are those that the player was shown; the server calculates its own. The caller handles a
  // refusal.
  void PrestigeHero(const std::string& characterProtoID, const std::vector<Currency>& costs,
                    Action<const std::string&> failure) const;
  void ActivateSkinChange(const std::string& characterProtoID, const std::vector<Currency>& costs) const;
  void ChangeSkin(const std::string& characterProtoID) const;  // to the next look

 private:
  std::shared_ptr<CharacterInstance> HeroOf(const std::string& protoId) const;
};
