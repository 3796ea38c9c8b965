#include "game/heroes/HeroGearController.h"

#include "game/app/Managed.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/CharacterManager.h"
#include "game/profile/IProfile.h"

static const Managed<HeroGearController> managed({.madeAnew = true, .setUp = &HeroGearController::Setup});

HeroGearController& OstrelApp::GetHeroGearController() const {
  return managed.Of(*this);
}

bool HeroGearController::IsMaxLevel(std::string_view characterProtoID, IProfile& profile) const {
  const int32_t highest = _app->GetProgressionDataManager().GearLevelData().GetGearMaxLevel();
  return profile.CharacterManager().GetCharacterByProtoId(characterProtoID)->GearLevel() >= highest;
}

bool HeroGearController::CanLevelUpGear(std::string_view characterProtoID, IProfile& profile) const {
  const auto hero = profile.CharacterManager().GetCharacterByProtoId(characterProtoID);
  const int32_t next = hero->GearLevel() + 1;
  const auto asked = _app->GetProgressionDataManager().GearLevelData().GetGearLevel(next);
  const auto isMade = [&](const std::string& piece) { return hero->GetPieceOfGearLevel(piece) == next; };
  return asked && hero->Level() >= asked->LevelReq && hero->Rank() >= asked->RankReq &&
         profile.CanAfford({{Currency::HeroPoints, asked->UpgradeCost}}) &&
         std::ranges::all_of(hero->Gear(), isMade);
}

std::vector<HeroGearController::GearStats> HeroGearController::GetGearStats(std::string_view characterProtoID,
                                                                            std::string_view gearProtoID,
                                                                            IProfile& profile) const {
  const auto gear = _app->GetProtoDB().GetPrototype<GearPrototype>(gearProtoID);
  const int32_t level =
      profile.CharacterManager().GetCharacterByProtoId(characterProtoID)->GetPieceOfGearLevel(gearProtoID);
  if (!gear || level < 1 || level > std::ssize(gear->RankData)) return {};
  std::vector<GearStats> stats;
  for (const auto& [stat, value] : gear->GetGearRankData(level).Stats) {
    if (value > 0) stats.push_back({stat, value});
  }
  return stats;
}
