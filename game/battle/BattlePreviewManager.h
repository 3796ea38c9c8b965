#pragma once

#include "engine/base/Action.h"
#include "game/battle/BattlePreviewInstance.h"

class Profile;

// Asks the server what a battle holds, and keeps the answer for as long as it is true.
class BattlePreviewManager final : public Tracked {
 public:
  using Preview = std::shared_ptr<const BattlePreviewInstance>;
  using OnPreview = Action<const Preview&>;

  explicit BattlePreviewManager(Profile& profile) : _profile(profile) {}
  // Drops every preview whose battle the server no longer lists in the same state.
  void Load(const Json::Value& battleStates);
  void ClearPreviews() { _battlePreviews.clear(); }

  // One that is known is handed over at once, unless a new one is forced. After a lost line it may still come
  // when `onFailure` has run.
  void FetchPvEBattlePreview(const std::string& scriptedBattle, OnPreview cb, bool force = false,
                             Action<> onFailure = {});
  void FetchPvPBattlePreview(const std::string& battleId, OnPreview cb, bool force = false,
                             Action<> onFailure = {});
  void FetchPvPHarvestRewardsPreview(const std::string& conquestStateId, OnPreview cb, bool force = false,
                                     Action<> onFailure = {});

 private:
  struct Kind {
    const char* action;
    const char* idMember;                     // of the request
    std::string BattlePreviewInstance::*key;  // by which it is found again
  };
  void FetchBattlePreview(const Kind& kind, const std::string& id, OnPreview cb, bool force,
                          Action<> onFailure);

  Profile& _profile;
  std::vector<Preview> _battlePreviews;
};
