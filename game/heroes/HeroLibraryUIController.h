#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/Listening.h"
#include "game/profile/IProfile.h"

class CharacterInstance;
class CharacterPrototype;
class OstrelApp;

// Knows whose heroes the screens show: the player's, or those of another player. It also keeps the library's
// filter until the player comes home again.
class HeroLibraryUIController final : public Tracked {
 public:
  using DamageType = BattleWords::DamageType;
  using Heroes = std::vector<std::shared_ptr<CharacterInstance>>;

  void Setup(OstrelApp& app);
  void Teardown();

  IProfile& CurrentProfileInspecting() const;
  const std::shared_ptr<IProfile>& InspectedProfile() const { return _inspected; }  // null for one's own
  void SetProfileToInspect(std::shared_ptr<IProfile> profile) { _inspected = std::move(profile); }
  bool IsMyProfileInspecting() const;
  // Shows another player's teams; their heroes open from there (teams/SuperteamUI2Controller.cpp).
  void ShowSuperTeamInspect(std::shared_ptr<IProfile> profile);
  int32_t CurrentTeamInspecting = 0;

  std::string SearchString;  // "" finds all heroes, as Unset does below
  DamageType DamageTypeSorting = DamageType::Unset;
  bool IsFilteredHero(const CharacterPrototype* hero) const;  // true if the filter hides the hero

  std::vector<std::string> GetAllDisplayCharacterId() const;
  // The heroes of the shown profile that pass the filter, the strongest first.
  Heroes GetHeroLibraryCharacterInstanceList() const;
  // The same heroes in the remembered order, so that a hero who grows stronger keeps the same place.
  Heroes HeroesToLeafThrough() const;
  void RememberOrder(const Heroes& heroes);
  bool CanUnlockCharacter(std::string_view characterProtoID) const;  // never for another player's heroes

 private:
  void BeginAnew();

  Listening _heard;
  std::shared_ptr<IProfile> _inspected;
  std::vector<std::string> _order;  // the heroes' ids
};
