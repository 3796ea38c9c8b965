#include "game/battle/BattlePreviewManager.h"

#include "game/battle/OutpostManager.h"
#include "game/profile/ProfilePart.h"

static const ProfilePart<BattlePreviewManager> part(
    {.make = [](Profile& profile) { return std::make_unique<BattlePreviewManager>(profile); },
     .load = [](BattlePreviewManager& previews, Profile&,
                const Json::Value& user) { previews.Load(user["BattleStateData"]); },
     .tearDown = &BattlePreviewManager::ClearPreviews});

BattlePreviewManager& Profile::BattlePreviewManager() {
  return part.Of(*this);
}

void BattlePreviewManager::Load(const Json::Value& battleStates) {
  std::vector<Preview> kept;
  for (const auto& [battle, state] : battleStates.Members()) {
    const auto known = std::ranges::find(_battlePreviews, battle, &BattlePreviewInstance::ScriptedBattle);
    if (known != _battlePreviews.end() && (*known)->BattleState == state.Text()) kept.push_back(*known);
  }
  _battlePreviews = std::move(kept);
}

void BattlePreviewManager::FetchPvEBattlePreview(const std::string& scriptedBattle, OnPreview cb, bool force,
                                                 Action<> onFailure) {
  FetchBattlePreview({"PreviewPvEBattle", "scriptedBattleID", &BattlePreviewInstance::ScriptedBattle},
                     scriptedBattle, std::move(cb), force, std::move(onFailure));
}

void BattlePreviewManager::FetchPvPBattlePreview(const std::string& battleId, OnPreview cb, bool force,
                                                 Action<> onFailure) {
  FetchBattlePreview({"PreviewPvPBattle", "battleID", &BattlePreviewInstance::BattleId}, battleId,
                     std::move(cb), force, std::move(onFailure));
}

void BattlePreviewManager::FetchPvPHarvestRewardsPreview(const std::string& conquestStateId, OnPreview cb,
                                                         bool force, Action<> onFailure) {
  FetchBattlePreview({"PreviewPvPHarvestRewards", "conquestStateID", &BattlePreviewInstance::ConquestStateId},
                     conquestStateId, std::move(cb), force, std::move(onFailure));
}

void BattlePreviewManager::FetchBattlePreview(const Kind& kind, const std::string& id, OnPreview cb,
                                              bool force, Action<> onFailure) {
  if (const auto known = std::ranges::find(_battlePreviews, id, kind.key); known != _battlePreviews.end()) {
    if (!force) return cb(Preview(*known));
    _battlePreviews.erase(known);
  }
  const Profile::OnReply fetched(this, [this, cb](const Json::Value& result) {
    const Preview preview = std::make_shared<BattlePreviewInstance>(result, _profile.Services().design);
    _battlePreviews.push_back(preview);
    cb(preview);
  });
  _profile.SendProfileTransaction(OutpostManager::ServerBattleController, kind.action,
                                  Json::Value::Object({{kind.idMember, id}}), fetched,
                                  [onFailure](const Json::Value&) { onFailure(); });
}
