#pragma once

#include "json/OrderedMap.h"
#include "json/Value.h"

class Packing;

// The game's data, while its tables are made from the files in content/data:
//
//   NAME.json          the table of this name, unchanged
//   records/*.json     records of the database: {category: {id: record}}
//   people/*.json      one hero or opponent each, with everything that belongs to them
//   passives/*.json    moves without an owner: those of bonds, and of the stages of battles
//   chapters/*.json    one chapter of the campaign each, with its maps and battles
//   cutscenes/*.json   one scene of the story each
//   events/*.json      one live event each, with its map, battles and timetable
//   texts/*.json       the texts that players read: {id: text}
//   rules/*.json       numbers for computing people and chapters, and the list of the company's heroes
class DataTables {
 public:
  // A whole file, with the value at its root.
  struct File {
    std::string name;
    Json::Value root;
  };

  explicit DataTables(Packing& packing) : _packing(packing) {}

  // These report a problem if the place is already taken.
  void AddTable(const std::string& table, const File& file);
  void Add(const std::string& table, std::string_view id, const Json::Value& value, const std::string& file);
  void AddRecord(std::string_view category, std::string_view id, const Json::Value& record,
                 const std::string& file);
  // An item with an "Id" is found under it in Origins, any other under its index.
  void Append(const std::string& table, const Json::Value& item, const std::string& file);

  Json::Value Table(const std::string& name) const;
  Json::Value Records(const char* category) const { return Table("ProtoDB")[category]; }
  const Json::OrderedMap<Json::Value>& All() const { return _tables; }
  // The file in which each part was written: {"ProtoDB/Arena/terrace": "data/records/arenas.json"}
  const Json::Value& Origins() const { return _origins; }

 private:
  void Put(const Json::Value& object, std::string_view id, const Json::Value& value, const std::string& place,
           const std::string& file);

  Packing& _packing;
  Json::OrderedMap<Json::Value> _tables;
  Json::Value _origins = Json::Value::Object();
};

// Writes a table as text that gives the same values when it is read. Json::Writer would turn 1.0 into the
// whole number 1, and would not escape backslashes.
std::string DataText(const Json::Value& table);

// --- the steps, each in a file of its own

// A person's records, looks, stats for every rank, gear and moves.
void AddPerson(DataTables& tables, const std::string& id, const DataTables::File& person,
               const Json::Value& rules, bool isHero);
// The upgrades that a hero can learn for a move.
void AddUpgrades(const Json::Value& move, const Json::Value& rules);
// Adds the numbers of a person's finished move to its texts, after the sentence and for each upgrade.
void AddMoveTexts(DataTables& tables, const Json::Value& move, const std::string& person,
                  const Json::Value& words, const std::string& file);
// Lasting moves that a battle gives to its characters.
void AddPassives(DataTables& tables, const DataTables::File& passives);
// Every piece of gear at every level that gear can reach.
void AddGear(DataTables& tables, const Json::Value& gear);
// A chapter's two maps, and for each battle its waves and loot.
void AddChapter(DataTables& tables, const DataTables::File& chapter, const Json::Value& campaign);
// A live event: its map, battles and rewards, and when it opens.
void AddEvent(DataTables& tables, const std::string& name, const DataTables::File& event,
              const Json::Value& campaign);
// A scene of the story, and its texts. Returns the name under which it can be played.
std::string AddCutscene(DataTables& tables, const std::string& name, const DataTables::File& file);
// Tables that are made from others: the index of ids, and the list of where each item can be found.
void AddIndexes(DataTables& tables, const Json::Value& company);
