#include "game/data/records/CharacterPrototype.h"
#include "game/data/records/EventSchedulePrototype.h"
#include "game/data/records/EventTimingSequencePrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/PvPEventDataPrototype.h"
#include "game/data/records/PvPLadderPrototype.h"
#include "game/data/records/Reward.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/data/records/ScriptedBattleRewardsPrototype.h"
#include "game/data/records/ThreatNodePrototype.h"
#include "tools/check/ContentReading.h"

namespace {

// Reads the fields of every record, builds it like the game does, and then checks what no field shows by
// itself.
class RecordCheck {
 public:
  explicit RecordCheck(ContentReading& content)
      : _content(content), _database(content.Open("ProtoDB")), _stats(content.Table("HeroStats")) {
    _protoDB.Open(_database);
  }

  void Run() {
    _content.Each(_database, [this](const Json::Value& records) {
      const std::string& category = _content.Key();
      if (!ProtoDBManager::ClassOf(category)) return _content.Problem("there are no such records");
      _content.Each(records, [&](const Json::Value& record) {
        _content.Validate(category, [&] { Check(category, _content.Key(), record); });
      });
    });
  }

 private:
  void Check(const std::string& category, const std::string& id, const Json::Value& data) {
    if (LowerCase(id) != id) return _content.Problem("ids have no capital letters");
    ReadFields(*ProtoDBManager::ClassOf(category), data);
    const std::shared_ptr<const Prototype> record = _protoDB.GetPrototype<Prototype>(category, id);
    CheckAs<CharacterPrototype>(record.get());
    CheckAs<ScriptedBattlePrototype>(record.get());
    CheckAs<ScriptedBattleRewardsPrototype>(record.get());
    CheckAs<MapPrototype>(record.get());
    CheckAs<EventSchedulePrototype>(record.get());
    CheckAs<EventTimingSequencePrototype>(record.get());
    CheckAs<PvPEventDataPrototype>(record.get());
    CheckAs<ThreatNodePrototype>(record.get());
  }

  void ReadFields(const Json::TypeInfo& type, const Json::Value& data) {
    if (&type == &Json::TypeInfo::Of<PvPLadderPrototype>()) {
      const ArenaLadderData::Shape leagues = _content.Read<ArenaLadderData::Shape>(data);
      _content.Expect(!leagues.empty() && leagues.front().TrophyRequirement == 0 &&
                          std::ranges::is_sorted(leagues, {}, &ArenaLadderEntry::TrophyRequirement),
                      "the leagues go from no trophies up");
      return;
    }
    _content.Expect(data.IsObject(), "an object is expected");
    void* object = type.Create();
    const std::unique_ptr<Prototype> owner(
        static_cast<Prototype*>(type.Upcast(object, Json::TypeInfo::Of<Prototype>())));
    type.Read(object, data, _content);
  }

  template <class T>
  void CheckAs(const Prototype* record) {
    if (const T* typed = dynamic_cast<const T*>(record)) CheckWhole(*typed);
  }

  // A character's own id is also a synergy, for its moves. That one has no record.
  void CheckWhole(const CharacterPrototype& character) {
    character.CharacterType();  // throws if it is neither hero nor opponent
    _content.Expect(_stats.Has(character.ProtoID), "there are no HeroStats for it");
    for (const std::string& synergy : character.Synergies) {
      if (synergy != character.ProtoID) _content.Names("Synergy", synergy);
    }
  }

  // Every character in a wave must be described in the battle.
  void CheckWhole(const ScriptedBattlePrototype& battle) {
    for (const EncounterData& wave : battle.Encounters) {
      for (const EncounterCharacterSlotMapping& defender : wave.Defenders) {
        _content.Expect(!battle.GetHeroDataById(defender.CharacterID).IsNull(),
                        "nobody is called \"" + defender.CharacterID + "\"");
        _content.Expect(defender.SlotID >= 4 && defender.SlotID <= 7,
                        defender.CharacterID + ": the SlotID of a defender is 4 to 7");
      }
    }
  }

  void CheckWhole(const ScriptedBattleRewardsPrototype& rewards) {
    for (const std::string& type : rewards.RewardTypes) {
      _content.Expect(type.empty() || Reward::IsValidRewardType(type),
                      "there is no type of reward \"" + type + "\"");
    }
  }

  void CheckWhole(const MapPrototype& map) {
    const auto names = [&](const std::string& node) {
      _content.Expect(map.Nodes.contains(node), "there is no node \"" + node + "\"");
    };
    names(map.RootNode);
    names(map.BossNode);
    for (const auto& [node, rule] : map.Dependencies) {
      names(node);
      std::ranges::for_each(rule.Dependencies, names);
    }
    const std::unordered_set<std::string> open = NodesThatOpen(map);
    for (const auto& [id, node] : map.Nodes) {
      _content.Expect(open.contains(id), id + " never opens");
      for (const auto& [other, neighbor] : map.Nodes)
        _content.Expect(id <= other || Distance(node.Position, neighbor.Position) > 6,
                        id + " covers " + other);
    }
  }

  // All nodes that a player can reach by winning the open ones.
  static std::unordered_set<std::string> NodesThatOpen(const MapPrototype& map) {
    std::unordered_set<std::string> open;
    const auto isOpen = [&open](const std::string& node) { return open.contains(node); };
    for (bool more = true; more;) {
      more = false;
      for (const auto& [node, rule] : map.Dependencies) {
        const bool opens = rule.AllRequired || rule.Dependencies.empty()
                               ? std::ranges::all_of(rule.Dependencies, isOpen)
                               : std::ranges::any_of(rule.Dependencies, isOpen);
        more |= opens && open.insert(node).second;
      }
    }
    return open;
  }

  void CheckWhole(const EventSchedulePrototype& schedule) {
    _content.Expect(schedule.CampaignMap(), "its campaign has no chapter \"" + schedule.MapId + "\"");
  }

  void CheckWhole(const EventTimingSequencePrototype& sequence) {
    _content.Expect(sequence.HasActiveStates(), "it never opens anything");
  }

  // A tournament's type, which may be any word, leads to its title and its rules.
  void CheckWhole(const PvPEventDataPrototype& tournament) {
    const std::string type = tournament.ArenaTypeAsString();
    _content.Expect(_arenaTypes.insert(type).second, "another tournament has the arenaType \"" + type + "\"");
    for (const char* text : {"tf_mappvp_topbar_title_", "tf_pvp_info_page1_"})
      _content.Names("text", text + type);
  }

  void CheckWhole(const ThreatNodePrototype& threat) {
    _content.Expect(std::abs(threat.xPosition) < 0.5f && std::abs(threat.yPosition) < 0.5f,
                    "it lies off the map, which goes from -0.5 to 0.5");
  }

  ContentReading& _content;
  const Json::Value _database, _stats;
  std::set<std::string> _arenaTypes;
  ProtoDBManager _protoDB;
};

const Check check([](ContentReading& content) { RecordCheck(content).Run(); });

}  // namespace
