#pragma once

#include "json/OrderedMap.h"
#include "json/Value.h"

class Packing;

// The game's data while its tables are put together from the files of content/data:
//
//   NAME.json          the table of that name, as it stands
//   records/*.json     records of the database: {category: {id: record}}
//   people/*.json      a hero or an opponent each, with everything that is theirs
//   passives/*.json    moves that are nobody's own: of bonds, and of the stages of battles
//   chapters/*.json    a chapter of the campaign each, with its maps and battles
//   cutscenes/*.json   a scene of the story each
//   events/*.json      a live event each, with its map, battles and timetable
//   texts/*.json       what people read: {id: text}
//   rules/*.json       numbers that people and chapters are worked out with, and who belongs to the company
class DataTables {
 public:
  // A whole file with its root.
  struct File {
    std::string name;
    Json::Value root;
  };

  explicit DataTables(Packing& packing) : _packing(packing) {}

  // Each is a problem if its place is taken.
  void AddTable(const std::string& table, const File& file);
  void Add(const std::string& table, std::string_view id, const Json::Value& value, const std::string& file);
  void AddRecord(std::string_view category, std::string_view id, const Json::Value& record,
                 const std::string& file);
  // An item with an "Id" is known by that.
  void Append(const std::string& table, const Json::Value& item, const std::string& file);

  Json::Value Table(const std::string& name) const;
  Json::Value Records(const char* category) const { return Table("ProtoDB")[category]; }
  const Json::OrderedMap<Json::Value>& All() const { return _tables; }
  // In which file each part was written: {"ProtoDB/Arena/terrace": "data/records/arenas.json"}
  const Json::Value& Origins() const { return _origins; }

 private:
  void Put(const Json::Value& object, std::string_view id, const Json::Value& value, const std::string& place,
           const std::string& file);

  Packing& _packing;
  Json::OrderedMap<Json::Value> _tables;
  Json::Value _origins = Json::Value::Object();
};

// A table as text that reads back as it was written. Json::Writer would turn 1.0 into the whole number 1, and
// leave backslashes without their escape.
std::string DataText(const Json::Value& table);

// --- the steps, each in a file of its own

// A person's records, looks, stats for every rank, gear and moves.
void AddPerson(DataTables& tables, const std::string& id, const DataTables::File& person,
               const Json::Value& rules, bool isHero);
// What a hero can learn of a move.
void AddUpgrades(const Json::Value& move, const Json::Value& rules);
// What a person's finished move does in figures, after its sentence and for each step.
void AddMoveTexts(DataTables& tables, const Json::Value& move, const std::string& person,
                  const Json::Value& words, const std::string& file);
// Lasting moves that a battle hands out.
void AddPassives(DataTables& tables, const DataTables::File& passives);
// Every piece of gear at every level that gear can reach.
void AddGear(DataTables& tables, const Json::Value& gear);
// A chapter's two maps, and for each battle its waves and loot.
void AddChapter(DataTables& tables, const DataTables::File& chapter, const Json::Value& campaign);
// A live event: its map, battles and rewards, and when it opens.
void AddEvent(DataTables& tables, const std::string& name, const DataTables::File& event,
              const Json::Value& campaign);
// A scene of the story, and its texts. Gives the name by which it is played.
std::string AddCutscene(DataTables& tables, const std::string& name, const DataTables::File& file);
// What only repeats other tables: the index of ids, and where every item is to be found.
void AddIndexes(DataTables& tables, const Json::Value& company);
