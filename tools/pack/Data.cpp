#include "tools/pack/Data.h"

#include <chrono>

#include "game/assets/pipeline/TerribleYamlParser.h"
#include "json/Converter.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tools/pack/Packing.h"

void DataTables::Put(const Json::Value& object, std::string_view id, const Json::Value& value,
                     const std::string& place, const std::string& file) {
  if (object.Has(id)) {
    _packing.Problem(file, place + " is already there, from content/" + _origins[place].Text());
    return;
  }
  object.SetItem(id, value);
  _origins.SetItem(place, file);
}

void DataTables::AddTable(const std::string& table, const File& file) {
  if (!_tables.contains(table)) {
    _tables[table] = file.root;
    _origins.SetItem(table, file.name);
    return;
  }
  for (const auto [id, value] : file.root.Members()) Add(table, id, value, file.name);
  for (const Json::Value item : file.root.Elements()) Append(table, item, file.name);
}

void DataTables::Add(const std::string& table, std::string_view id, const Json::Value& value,
                     const std::string& file) {
  if (!_tables.contains(table)) _tables[table] = Json::Value::Object();
  Put(_tables[table], id, value, table + "/" + std::string(id), file);
}

void DataTables::AddRecord(std::string_view category, std::string_view id, const Json::Value& record,
                           const std::string& file) {
  if (!_tables.contains("ProtoDB")) _tables["ProtoDB"] = Json::Value::Object();
  const Json::Value database = _tables["ProtoDB"];
  if (!database.Has(category)) database.SetItem(category, Json::Value::Object());
  Put(database[category], id, record, "ProtoDB/" + std::string(category) + "/" + std::string(id), file);
}

void DataTables::Append(const std::string& table, const Json::Value& item, const std::string& file) {
  if (!_tables.contains(table)) _tables[table] = Json::Value::Array();
  const std::string id = item["Id"].AsString().value_or(std::to_string(_tables[table].Size()));
  _origins.SetItem(table + "/" + id, file);
  _tables[table].Append(item);
}

Json::Value DataTables::Table(const std::string& name) const {
  const auto table = _tables.find(name);
  return table == _tables.end() ? Json::Value() : table->second;
}

namespace {

using File = DataTables::File;

std::vector<File> ReadFolder(Packing& packing, const std::string& folder) {
  std::vector<File> files;
  for (const std::string& name : packing.Files(folder)) {
    const bool isDeeper = name.find('/', folder.size() + 1) != name.npos;
    if (isDeeper || !name.ends_with(".json")) continue;
    try {
      files.push_back({name, packing.Parse(name)});
    } catch (const std::exception& problem) {
      packing.Problem(name, problem);
    }
  }
  return files;
}

std::string NameOf(const File& file) {
  return TerribleYamlParser::TrimPath(file.name);
}

// Every month of every year has the same days. Shorter months leave out the last ones.
void AddLoginRewards(DataTables& tables, const Json::Value& login) {
  for (int32_t year = login["years"]["from"].AsInt(); year <= login["years"]["to"].AsInt(); ++year) {
    const Json::Value months = Json::Value::Array();
    for (unsigned month = 1; month <= 12; ++month) {
      const auto last = std::chrono::year(year) / std::chrono::month(month) / std::chrono::last;
      const Json::Value days = Json::Value::Array();
      for (int32_t day = 0; day < static_cast<int32_t>(unsigned{last.day()}); ++day) {
        if (day < login["days"].Size()) days.Append(login["days"][day]);
      }
      months.Append(days);
    }
    tables.Add("LoginRewards", std::to_string(year), months, "data/rules/login.json");
  }
}

DataTables JoinTables(Packing& packing) {
  DataTables tables(packing);
  // If a file has a mistake, its contents are left out, and the others are still added.
  const auto forEach = [&packing](const std::string& folder, const std::function<void(const File&)>& add) {
    for (const File& file : ReadFolder(packing, folder)) {
      try {
        add(file);
      } catch (const std::exception& problem) {
        packing.Problem(file.name, problem.what());
      }
    }
  };

  forEach("data", [&](const File& file) { tables.AddTable(NameOf(file), file); });
  forEach("data/texts", [&](const File& file) {
    for (const auto [id, text] : file.root.Members()) tables.Add("Text_English", id, text, file.name);
  });
  forEach("data/records", [&](const File& file) {
    for (const auto [category, records] : file.root.Members()) {
      for (const auto [id, record] : records.Members()) {
        if (category == "ScriptedBattle" && !record.Has("ReplacementBattleId"))
          record.SetItem("ReplacementBattleId", id);
        tables.AddRecord(category, id, record, file.name);
      }
    }
  });

  const Json::Value rules = Json::Value::Object();
  forEach("data/rules", [&](const File& file) { rules.SetItem(NameOf(file), file.root); });
  for (const Json::Value lasting : tables.Table("Moves").Elements())
    AddMoveTexts(tables, lasting, "", rules["figures"], "data/Moves.json");
  const std::vector<std::string> company = Json::Converter::AsStringList(rules["company"]);
  forEach("data/people", [&](const File& file) {
    const bool isHero = std::ranges::find(company, NameOf(file)) != company.end();
    AddPerson(tables, NameOf(file), file, rules, isHero);
  });
  forEach("data/passives", [&](const File& file) { AddPassives(tables, file); });
  forEach("data/chapters", [&](const File& file) { AddChapter(tables, file, rules["campaign"]); });
  forEach("data/events", [&](const File& file) { AddEvent(tables, NameOf(file), file, rules["campaign"]); });
  forEach("data/cutscenes", [&](const File& file) { AddCutscene(tables, NameOf(file), file); });
  try {
    AddGear(tables, rules["gear"]);
  } catch (const std::exception& problem) {
    packing.Problem("data/rules/gear.json", problem.what());
  }
  AddLoginRewards(tables, rules["login"]);
  AddIndexes(tables, rules["company"]);
  return tables;
}

}  // namespace

void PackData(Packing& packing) {
  packing.Make("the tables of the data", packing.Files("data"), [&] {
    Packing::Outputs outputs;
    const DataTables tables = JoinTables(packing);
    for (const auto& [name, table] : tables.All()) {
      outputs.emplace_back("Data/data/" + name + ".json", DataText(table));
    }
    outputs.emplace_back("Data/origins.json", Json::Writer::Write(tables.Origins(), false));
    return outputs;
  });
  for (const std::string& file : packing.Files("server")) packing.Copy(file, "Data/" + file);
}
