#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/Listening.h"
#include "game/profile/IProfile.h"

class CharacterInstance;
class CharacterPrototype;
class OstrelApp;

// Whose heroes the screens show: the player's, or those of somebody who is looked at. And which of them the
// library lists, until the hub is entered anew.
class HeroLibraryUIController final : public Tracked {
 public:
  using DamageType = BattleWords::DamageType;
  using Heroes = std::vector<std::shared_ptr<CharacterInstance>>;

  void Setup(OstrelApp& app);
  void Teardown();

  IProfile& CurrentProfileInspecting() const;
  const std::shared_ptr<IProfile>& InspectedProfile() const { return _inspected; }  // null: the player's own
  void SetProfileToInspect(std::shared_ptr<IProfile> profile) { _inspected = std::move(profile); }
  bool IsMyProfileInspecting() const;
  // Another player's teams, and from there the heroes (teams/SuperteamUI2Controller.cpp).
  void ShowSuperTeamInspect(std::shared_ptr<IProfile> profile);
  int32_t CurrentTeamInspecting = 0;

  std::string SearchString;  // "" lets everybody in, and so does Unset
  DamageType DamageTypeSorting = DamageType::Unset;
  bool IsFilteredHero(const CharacterPrototype* hero) const;  // true: not to be shown

  std::vector<std::string> GetAllDisplayCharacterId() const;
  // Those of the profile that the filter lets in, the strongest first.
  Heroes GetHeroLibraryCharacterInstanceList() const;
  // The same, in the order that was last remembered: who grows stronger keeps the place among the pages.
  Heroes HeroesToLeafThrough() const;
  void RememberOrder(const Heroes& heroes);
  bool CanUnlockCharacter(std::string_view characterProtoID) const;  // never another player's

 private:
  void BeginAnew();

  Listening _heard;
  std::shared_ptr<IProfile> _inspected;
  std::vector<std::string> _order;  // ids
};
