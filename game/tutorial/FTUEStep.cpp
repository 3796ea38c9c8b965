#include "game/tutorial/FTUEStep.h"

#include "engine/device/Preferences.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "json/Converter.h"
#include "json/Text.h"

namespace {

// Keeps empty parts, as flags that no player has seen.
FTUEStep::Flags FlagsOf(const Json::Value& list) {
  FTUEStep::Flags flags;
  std::string text = list.Text();
  for (size_t end; !text.empty(); text.erase(0, end + 1)) {
    end = text.find(';');
    flags.push_back(text.substr(0, end));
    if (end == text.npos) return flags;
    if (end + 1 == text.size()) flags.emplace_back();
  }
  return flags;
}

}  // namespace

std::map<FTUEAction, std::unique_ptr<FTUEStep> (*)()>& FTUEStep::Kinds() {
  static std::map<FTUEAction, std::unique_ptr<FTUEStep> (*)()> kinds;
  return kinds;
}

std::unique_ptr<FTUEStep> FTUEStep::Create(const Json::Value& json) {
  const auto kind = Kinds().find(Json::Converter::AsEnum<FTUEAction>(json["Action"]));
  std::unique_ptr<FTUEStep> step = (kind == Kinds().end() ? Kinds().at(FTUEAction::Empty) : kind->second)();
  step->Load(json);
  return step;
}

void FTUEStep::Load(const Json::Value& json) {
  _trigger = json["Trigger"].Text();
  _seenFlag = json["SeenFlag"].Text();
  _tempSeenFlag = json["TempSeenFlag"].Text();
  _notSeenFlag = FlagsOf(json["NotSeenFlag"]);
  _requiredSeenFlag = FlagsOf(json["RequiredSeenFlag"]);
  _markAsSeen = !json["MarkAsSeen"].IsBoolean() || json["MarkAsSeen"].AsBoolean();
  for (const Json::Value child : json["Children"].Elements()) _steps.push_back(Create(child));
  OnLoad(json);
}

// A step without a trigger never matches, because nothing triggers an event without a name.
bool FTUEStep::IsTriggered(const std::string& trigger, const std::any&) const {
  return trigger == _trigger;
}

void FTUEStep::PerformStep(OstrelApp& app, const std::any& param, Action<> onCompletion) {
  _onCompletion = std::move(onCompletion);
  OnPerformStep(app, param);
  if (!_markAsSeen) return;
  if (!AsksPlayer()) MarkAsSeen(app);
  for (const std::string& flag : {_seenFlag, _tempSeenFlag})
    if (!flag.empty()) app.GetProfile().ProfileData().TryMarkAsTempSeen(flag);
}

void FTUEStep::MarkAsSeen(OstrelApp& app) const {
  if (!_markAsSeen || _seenFlag.empty()) return;
  ProfileData& player = app.GetProfile().ProfileData();
  if (!player.SeenFlags().contains(_seenFlag)) {
    const auto confirmed = [](const Json::Value&) { Preferences::SetString(ResendFlagKey, ""); };
    player.MarkAsSeen(_seenFlag, confirmed);
    Preferences::SetString(ResendFlagKey, _seenFlag);
    Preferences::SetString(ResendPlayerKey, app.GetProfile().GetID());
  }
  if (Json::AsciiLower(_seenFlag) == Json::AsciiLower(FTUESeenFlags::FTUEEnd))
    TrackingManager::Current().TrackFTUEComplete();
}

void FTUEStep::RaiseTrigger(OstrelApp& app, const std::string& trigger) {
  if (!trigger.empty()) app.GetEventManager().QueueEvent(FTUEManager::TriggerFTUEEventName, trigger);
}
