#pragma once

#include "engine/base/Action.h"

class IProfile;
class OstrelApp;
struct HeroStatsEntry;

// How far a hero is from the next rank. One who is not owned stands at rank 0.
// later: costs, stats and looks of the next rank; ranking up
class HeroRankUpController {
 public:
  void Setup(const OstrelApp& app) { _app = &app; }

  int32_t GetMaximumShards(std::string_view characterProtoID, IProfile& profile) const;  // 0 at the last rank
  // The profile says which shards count; how many there are is always the player's own.
  int32_t GetCurrentShards(std::string_view characterProtoID, IProfile& profile) const;
  bool CanUnlockCharacter(std::string_view characterProtoID, IProfile& profile) const;
  std::vector<std::string> GetUnlockableProtos() const;  // their ids

  // Says at once, too, that it cannot be done.
  void PerformCharacterUnlock(const std::string& characterProtoID, const Action<>& unlocked,
                              const Action<>& failed) const;

 private:
  std::shared_ptr<const HeroStatsEntry> GetCharacterStatsEntry(std::string_view characterProtoID,
                                                               IProfile& profile) const;

  const OstrelApp* _app = nullptr;
};
