#pragma once

#include "engine/base/Action.h"
#include "game/battle/BattlePreviewInstance.h"

class Profile;

// Asks the server for previews of battles, and keeps each of them while it is valid.
class BattlePreviewManager final : public Tracked {
 public:
  using Preview = std::shared_ptr<const BattlePreviewInstance>;
  using OnPreview = Action<const Preview&>;

  explicit BattlePreviewManager(Profile& profile) : _profile(profile) {}
  // Removes every preview whose battle the server no longer lists in the same state.
  void Load(const Json::Value& battleStates);
  void ClearPreviews() { _battlePreviews.clear(); }

  // A preview that is known already is passed on at once, unless `force` is set. If the connection was lost,
  // the preview may still arrive after `onFailure` has run.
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
    std::string BattlePreviewInstance::*key;  // where a preview stores this id
  };
  void FetchBattlePreview(const Kind& kind, const std::string& id, OnPreview cb, bool force,
                          Action<> onFailure);

  Profile& _profile;
  std::vector<Preview> _battlePreviews;
};
