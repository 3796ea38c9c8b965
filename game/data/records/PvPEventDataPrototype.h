#pragma once

#include "game/data/records/Prototype.h"

class CampaignPrototype;
class EventSchedulePrototype;
class MatchmakingBandPrototype;
class PvPLadderPrototype;

// A tournament of the arena.
class PvPEventDataPrototype : public Prototype {
 public:
  JSON_MEMBER_ENUM(ArenaType, Wraith, Blitz, Siege, Custom);

  Id<CampaignPrototype> campaignId;
  Id<MatchmakingBandPrototype> matchmakingId;
  Id<PvPLadderPrototype> ladderId;
  Id<EventSchedulePrototype> scheduleId;
  AtLeast<0> initialPoints;
  ArenaType arenaType = ArenaType::Wraith;
  std::string arenaCustomType;

  std::string ArenaTypeAsString() const;

  // Creates one from the server's description.
  static std::shared_ptr<const PvPEventDataPrototype> Make(std::string_view id, const Json::Value& record,
                                                           const ProtoDBManager& protoDB);

  static void Describe(Type<PvPEventDataPrototype>& type);

 private:
  void OnSetup(const Json::Value& data, const ProtoDBManager& protoDB) override;
};
