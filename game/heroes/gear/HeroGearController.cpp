#include "game/heroes/gear/HeroGearController.h"

#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/Profile.h"

static const Managed<HeroGearController> managed({.madeAnew = true});

HeroGearController& OstrelApp::GetHeroGearController() const {
  return managed.Of(*this);
}

namespace {

std::shared_ptr<CharacterInstance> HeroOf(std::string_view protoId, IProfile& profile) {
  return profile.CharacterManager().GetCharacterByProtoId(protoId);
}

}  // namespace

// --- the gear as a whole

int32_t HeroGearController::GetCurrentGearLevel(std::string_view characterProtoID, IProfile& profile) const {
  return HeroOf(characterProtoID, profile)->GearLevel();
}

bool HeroGearController::IsMaxLevel(std::string_view characterProtoID, IProfile& profile) const {
  return GetCurrentGearLevel(characterProtoID, profile) >=
         App().GetProgressionDataManager().GearLevelData().GetGearMaxLevel();
}

bool HeroGearController::CanLevelUpGear(std::string_view characterProtoID, IProfile& profile) const {
  const auto hero = HeroOf(characterProtoID, profile);
  const int32_t next = hero->GearLevel() + 1;
  const auto asked = App().GetProgressionDataManager().GearLevelData().GetGearLevel(next);
  const auto isMade = [&](const std::string& piece) { return hero->GetPieceOfGearLevel(piece) == next; };
  return asked && hero->Level() >= asked->LevelReq && hero->Rank() >= asked->RankReq &&
         profile.CanAfford({{Currency::HeroPoints, asked->UpgradeCost}}) &&
         std::ranges::all_of(hero->Gear(), isMade);
}

Currency HeroGearController::GetGearLevelUpCost(std::string_view characterProtoID, IProfile& profile) const {
  const auto next = App().GetProgressionDataManager().GearLevelData().GetGearLevel(
      GetCurrentGearLevel(characterProtoID, profile) + 1);
  return {Currency::HeroPoints, next ? next->UpgradeCost : 0};
}

int32_t HeroGearController::GetCharacterLevelRequiredForNextGear(std::string_view characterProtoID,
                                                                 IProfile& profile) const {
  return App().GetProgressionDataManager().GearLevelData().GetCharacterLevelReq(
      GetCurrentGearLevel(characterProtoID, profile) + 1);
}

int32_t HeroGearController::GetCharacterRankRequiredForNextGear(std::string_view characterProtoID,
                                                                IProfile& profile) const {
  return App().GetProgressionDataManager().GearLevelData().GetCharacterRankReq(
      GetCurrentGearLevel(characterProtoID, profile) + 1);
}

// --- one piece

HeroGearController::Piece HeroGearController::PieceOf(std::string_view characterProtoID,
                                                      std::string_view gearProtoID, IProfile& profile) const {
  Piece piece{HeroOf(characterProtoID, profile), App().GetProtoDB().GetPrototype<GearPrototype>(gearProtoID)};
  piece.level = piece.hero->GetPieceOfGearLevel(gearProtoID);
  const int32_t known = piece.gear ? static_cast<int32_t>(piece.gear->RankData.size()) : 0;
  piece.highest = std::min(known, App().GetProgressionDataManager().GearLevelData().GetGearMaxLevel());
  return piece;
}

bool HeroGearController::IsMaxLevel(std::string_view characterProtoID, std::string_view gearProtoID,
                                    IProfile& profile) const {
  const Piece piece = PieceOf(characterProtoID, gearProtoID, profile);
  return IsMaxLevel(characterProtoID, profile) || piece.level >= piece.highest;
}

bool HeroGearController::IsGearCrafted(std::string_view characterProtoID, std::string_view gearProtoID,
                                       IProfile& profile) const {
  const auto hero = HeroOf(characterProtoID, profile);
  return hero->GetPieceOfGearLevel(gearProtoID) > hero->GearLevel();
}

bool HeroGearController::GearHaveAllMaterial(std::string_view characterProtoID, std::string_view gearProtoID,
                                             IProfile& profile) const {
  return !IsMaxLevel(characterProtoID, gearProtoID, profile) &&
         !IsGearCrafted(characterProtoID, gearProtoID, profile) &&
         std::ranges::all_of(GetGearRecipeMaterials(characterProtoID, gearProtoID, profile),
                             &GearMaterial::HasNecessaryCount);
}

bool HeroGearController::IsGearCraftable(std::string_view characterProtoID, std::string_view gearProtoID,
                                         IProfile& profile) const {
  return GearHaveAllMaterial(characterProtoID, gearProtoID, profile) &&
         profile.CanAfford({GetGearCraftingCost(characterProtoID, gearProtoID, profile)});
}

bool HeroGearController::IsOneGearCraftable(std::string_view characterProtoID, IProfile& profile) const {
  return std::ranges::any_of(HeroOf(characterProtoID, profile)->Gear(), [&](const std::string& piece) {
    return IsGearCraftable(characterProtoID, piece, profile);
  });
}

// The counts are always those of the player: other players' inventories are not known.
std::vector<HeroGearController::GearMaterial> HeroGearController::GetGearRecipeMaterials(
    std::string_view characterProtoID, std::string_view gearProtoID, IProfile& profile) const {
  const Piece piece = PieceOf(characterProtoID, gearProtoID, profile);
  if (piece.level >= piece.highest) return {};
  const auto& held = App().GetProfile().InventoryManager().GearMaterials;
  std::vector<GearMaterial> materials;
  for (const Reward& item : piece.gear->GetGearRankData(piece.level + 1).RecipeList) {
    if (item.Amount <= 0) continue;
    materials.push_back({item.ID, held.GetItemCountForRank(item.ID, item.Rank),
                         static_cast<int32_t>(item.Amount), item.Rank});
  }
  return materials;
}

Currency HeroGearController::GetGearCraftingCost(std::string_view characterProtoID,
                                                 std::string_view gearProtoID, IProfile& profile) const {
  const Piece piece = PieceOf(characterProtoID, gearProtoID, profile);
  const bool isLast = piece.level >= piece.highest;
  return {Currency::HeroPoints, isLast ? 0 : piece.gear->GetGearRankData(piece.level + 1).UpgradeCost};
}

std::vector<HeroGearController::GearStats> HeroGearController::StatsAt(const Piece& piece, int32_t level) {
  if (level < 1 || level > piece.highest) return {};
  std::vector<GearStats> stats;
  for (const auto& [stat, value] : piece.gear->GetGearRankData(level).Stats) {
    if (value > 0) stats.push_back({stat, value});
  }
  return stats;
}

std::vector<HeroGearController::GearStats> HeroGearController::GetGearStats(std::string_view characterProtoID,
                                                                            std::string_view gearProtoID,
                                                                            IProfile& profile) const {
  const Piece piece = PieceOf(characterProtoID, gearProtoID, profile);
  return StatsAt(piece, piece.level);
}

std::vector<HeroGearController::GearStats> HeroGearController::GetNextLevelGearStats(
    std::string_view characterProtoID, std::string_view gearProtoID, IProfile& profile) const {
  const Piece piece = PieceOf(characterProtoID, gearProtoID, profile);
  return StatsAt(piece, piece.level + 1);
}

// --- improving gear

void HeroGearController::LevelUpGearPiece(std::string_view characterProtoID, const std::string& gearProtoID,
                                          Action<const Json::Value&> success,
                                          Action<const std::string&> failure) const {
  Profile& profile = App().GetProfile();
  profile.PerformCharacterGearPieceLevelUp(HeroOf(characterProtoID, profile)->ID(), gearProtoID,
                                           std::move(success), std::move(failure));
}

void HeroGearController::LevelUpGear(std::string_view characterProtoID,
                                     const Action<const Json::Value&>& success,
                                     Action<const std::string&> failure) const {
  Profile& profile = App().GetProfile();
  const auto raised = [this, protoId = std::string(characterProtoID), success](const Json::Value& result) {
    App().GetEventManager().QueueEvent(GearLeveledUp, protoId);
    success(result);
  };
  profile.PerformCharacterGearLevelUp(HeroOf(characterProtoID, profile)->ID(), {this, raised},
                                      std::move(failure));
}
