#include "game/data/tables/ProgressionListManager.h"

#include "engine/content/Resources.h"
#include "game/cellar/Fields.h"
#include "json/Parser.h"
#include "json/Text.h"

namespace {

Json::Value PackagedLists() {
  const Ref<TextAsset> file = Resources::Load<TextAsset>("Data/Progressions");
  return file ? Json::Parser::Parse(file->Text()) : Json::Value();
}

}  // namespace

void ProgressionEntry::Describe(Type<ProgressionEntry>& type) {
  JSON_FIELDS(ProgressionEntry, Limit, Value);
}

std::string ProgressionEntry::DumpToString() const {
  return "Limit: " + Json::FormatFloat(Limit) + " Value: " + Value;
}

const std::string& ProgressionData::GetValue(float limit) const {
  const auto step = std::ranges::find_if(
      Progression, [limit](const ProgressionEntry& entry) { return entry.Limit > limit; });
  return step == Progression.end() ? Default : step->Value;
}

std::string ProgressionData::DumpToString() const {
  std::string text = "Progression List: \n";
  for (size_t i = 0; i < Progression.size(); ++i) {
    text += "Entry " + std::to_string(i) + ":\n" + Progression[i].DumpToString() + "\n";
  }
  return text + "Default: " + Default + "\n";
}

ProgressionListManager::ProgressionListManager() : ProgressionListManager(PackagedLists()) {}

ProgressionListManager::ProgressionListManager(const Json::Value& lists) {
  for (const auto [name, list] : lists.Members()) {
    _lists[name] = {ReadData<std::vector<ProgressionEntry>>(list["Progression"]),
                    std::string(list["Default"].View())};
  }
}

std::string ProgressionListManager::GetProgressionValue(std::string_view tableName, float value) const {
  const auto list = _lists.find(tableName);
  return list == _lists.end() ? "" : list->second.GetValue(value);
}

std::string ProgressionListManager::DumpToString() const {
  std::string text = "Dump of Tables: \n";
  for (const auto& [name, list] : _lists) {
    text += "Progression Name: " + name + "\nProgression Data: " + list.DumpToString() + "\n";
  }
  return text;
}
