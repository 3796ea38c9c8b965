#pragma once

#include "game/data/records/Prototype.h"
#include "game/data/tables/ArenaLadderData.h"

// The leagues of one tournament.
class PvPLadderPrototype : public Prototype {
 public:
  ::ArenaLadderData ArenaLadderData;

  static void Describe(Type<PvPLadderPrototype>& type);

 private:
  void OnSetup(const Json::Value& data, const ProtoDBManager& protoDB) override;
};
