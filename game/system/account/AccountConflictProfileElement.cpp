#include "game/system/account/AccountConflictProfileElement.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "game/data/tables/ProgressionDataManager.h"

static const Json::Registered<AccountConflictProfileElement> registered;

void AccountConflictProfileElement::Describe(Type<AccountConflictProfileElement>& type) {
  type.Base<Component>();
  type.Field("userLevel", &AccountConflictProfileElement::userLevel);
  type.Field("username", &AccountConflictProfileElement::username);
  type.Field("userLevelProgress", &AccountConflictProfileElement::userLevelProgress);
  type.Field("userEssence", &AccountConflictProfileElement::userEssence);
  type.Field("userTempus", &AccountConflictProfileElement::userTempus);
}

void AccountConflictProfileElement::Setup(const Json::Value& profile,
                                          const ProgressionDataManager& progressionData) {
  const Json::Value player = profile["ProfileData"];
  const int32_t level = player["Level"].AsInt();
  userLevel->SetText(std::to_string(level));
  username->SetText(player["Name"].Text());
  const std::shared_ptr<const PlayerLevel> costs =
      progressionData.HeroLevelCostData().GetPlayerLevelData(level);
  if (costs) {
    const auto needed = static_cast<float>(costs->PlayerXPtoLevel);  // 0 at the last level
    userLevelProgress->SetValue(needed > 0 ? static_cast<float>(player["XP"].AsLong()) / needed : 1);
  }
  userEssence->SetText(Culture::Format(player["Currencies"]["HeroPoints"].AsLong()));
  userTempus->SetText(Culture::Format(player["Currencies"]["Tempus"].AsLong()));
}
