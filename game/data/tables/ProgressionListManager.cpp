#include "game/data/tables/ProgressionListManager.h"

#include "engine/content/Resources.h"
#include "game/data/records/Fields.h"
#include "json/Parser.h"

void ProgressionData::ProgressionEntry::Describe(Type<ProgressionEntry>& type) {
  JSON_FIELDS(ProgressionEntry, Limit, Value);
}

void ProgressionData::Describe(Type<ProgressionData>& type) {
  JSON_FIELDS(ProgressionData, Progression, Default);
}

const std::string& ProgressionData::GetValue(float limit) const {
  const auto step = std::ranges::find_if(
      Progression, [limit](const ProgressionEntry& entry) { return entry.Limit > limit; });
  return step == Progression.end() ? Default : step->Value;
}

ProgressionListManager::ProgressionListManager() {
  const Ref<TextAsset> file = Resources::Load<TextAsset>("Data/Progressions");
  if (file) _lists = ReadData<Json::OrderedMap<ProgressionData>>(Json::Parser::Parse(file->Text()));
}

std::string ProgressionListManager::GetProgressionValue(std::string_view tableName, float value) const {
  const auto list = _lists.find(tableName);
  return list == _lists.end() ? "" : list->second.GetValue(value);
}
