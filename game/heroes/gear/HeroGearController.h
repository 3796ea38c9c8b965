#pragma once

#include "game/cellar/Event.h"
#include "game/cellar/HeroStat.h"
#include "game/data/records/Currency.h"
#include "json/Value.h"

class CharacterInstance;
class GearPrototype;
class IProfile;

// What a hero's gear gives, and what its next level costs. First every piece is made, one level above the
// gear as a whole. Then the gear as a whole can be raised to that level.
class HeroGearController : public Tracked {
 public:
  static constexpr EventName<std::string> GearLeveledUp{"GearLeveledUp"};  // with the hero's prototype

  struct GearStats {
    HeroStat heroStat;
    float Value;
  };

  // One material of a recipe.
  struct GearMaterial {
    std::string protoId;
    int32_t owned = 0, needed = 0, rank = 0;

    bool HasNecessaryCount() const { return owned >= needed; }
    int32_t GetMissingAmount() const { return needed - owned; }
  };

  // --- the gear as a whole
  int32_t GetCurrentGearLevel(std::string_view characterProtoID, IProfile& profile) const;
  bool IsMaxLevel(std::string_view characterProtoID, IProfile& profile) const;
  // Whether every piece is made, the hero's level and rank are high enough, and the player can pay.
  bool CanLevelUpGear(std::string_view characterProtoID, IProfile& profile) const;
  Currency GetGearLevelUpCost(std::string_view characterProtoID, IProfile& profile) const;
  int32_t GetCharacterLevelRequiredForNextGear(std::string_view characterProtoID, IProfile& profile) const;
  int32_t GetCharacterRankRequiredForNextGear(std::string_view characterProtoID, IProfile& profile) const;

  // --- one piece. It counts as crafted while its level is above that of the gear as a whole.
  bool IsMaxLevel(std::string_view characterProtoID, std::string_view gearProtoID, IProfile& profile) const;
  bool IsGearCrafted(std::string_view characterProtoID, std::string_view gearProtoID,
                     IProfile& profile) const;
  bool GearHaveAllMaterial(std::string_view characterProtoID, std::string_view gearProtoID,
                           IProfile& profile) const;
  bool IsGearCraftable(std::string_view characterProtoID, std::string_view gearProtoID,
                       IProfile& profile) const;
  bool IsOneGearCraftable(std::string_view characterProtoID, IProfile& profile) const;
  std::vector<GearMaterial> GetGearRecipeMaterials(std::string_view characterProtoID,
                                                   std::string_view gearProtoID, IProfile& profile) const;
  Currency GetGearCraftingCost(std::string_view characterProtoID, std::string_view gearProtoID,
                               IProfile& profile) const;

  // Empty for a piece that the hero has not made yet.
  std::vector<GearStats> GetGearStats(std::string_view characterProtoID, std::string_view gearProtoID,
                                      IProfile& profile) const;
  // Empty at the highest level.
  std::vector<GearStats> GetNextLevelGearStats(std::string_view characterProtoID,
                                               std::string_view gearProtoID, IProfile& profile) const;

  // --- for the player's own heroes. `failure` gets the reason.
  void LevelUpGearPiece(std::string_view characterProtoID, const std::string& gearProtoID,
                        Action<const Json::Value&> success, Action<const std::string&> failure) const;
  void LevelUpGear(std::string_view characterProtoID, const Action<const Json::Value&>& success,
                   Action<const std::string&> failure) const;

 private:
  struct Piece {
    std::shared_ptr<CharacterInstance> hero;
    std::shared_ptr<const GearPrototype> gear;
    int32_t level = 0, highest = 0;
  };
  Piece PieceOf(std::string_view characterProtoID, std::string_view gearProtoID, IProfile& profile) const;
  static std::vector<GearStats> StatsAt(const Piece& piece, int32_t level);
};
