#pragma once

#include "game/data/records/Prototype.h"

class ScriptedBattlePrototype;

// A place in the survival mode, and the threats that may appear there.
class ThreatNodePrototype : public Prototype {
 public:
  JSON_MEMBER_ENUM(BonusType, None, HeroNode, VillainNode, MysticNode, EnergyNode, PhysicalNode);

  struct Threat {
    std::string ID;
    TextId Description;
    Id<ScriptedBattlePrototype> ScriptedBattleID;
    static void Describe(::Type<Threat>& type);
  };

  TextId Name;
  float xPosition = 0;
  float yPosition = 0;
  BonusType Type = BonusType::None;
  Json::OrderedMap<Threat> ThreatPool;

  const std::string& ID() const { return ProtoID; }
  const Threat* GetThreatById(std::string_view id) const;  // null if it never appears here

  static void Describe(::Type<ThreatNodePrototype>& type);
};
