#include "game/devtools/measure/ProfilerDataConverter.h"

#include "game/bot/ProfilerData.h"
#include "game/devtools/measure/HardwareStatsTool.h"
#include "json/Writer.h"

namespace {

const ProfilerData& ItemOf(const std::shared_ptr<ProfilerData>& record) {
  return *record;
}
template <class T>
const TimeValuePair<T>& ItemOf(const TimeValuePair<T>& pair) {
  return pair;
}

template <class List>
void AddLines(std::string& text, const std::string& tag, const List& items) {
  text += tag + "\n";
  for (const auto& item : items) text += ItemOf(item).ToCSV() + "\n";
}

template <class List>
void AddList(const Json::Value& root, const char* member, const std::string& tag, const List& items) {
  const Json::Value list = Json::Value::Array();
  for (const auto& item : items) {
    const Json::Value object = ItemOf(item).ToJson();
    object.SetItem("source", tag);
    list.Append(object);
  }
  if (root[member].IsNull()) root.SetItem(member, Json::Value::Array());
  root[member].Append(list);
}

}  // namespace

void IProfilerDataConverter::AddData(const HardwareStatsTool& stats) {
  for (const auto& instrument : stats.Instruments()) AddData(instrument->Name(), instrument->Measurements());
  AddData("App Event", stats.RecordedEvents());
}

void CSVProfilerDataConverter::AddData(const std::string& tag, const Records& profilerData) {
  AddLines(_builder, tag, profilerData);
}
void CSVProfilerDataConverter::AddData(const std::string& tag, const Readings& profilerData) {
  AddLines(_builder, tag, profilerData);
}
void CSVProfilerDataConverter::AddData(const std::string& tag, const Events& profilerData) {
  AddLines(_builder, tag, profilerData);
}

void JsonProfilerDataConverter::AddData(const std::string& tag, const Records& profilerData) {
  AddList(_root, "contentProfile", tag, profilerData);
}
void JsonProfilerDataConverter::AddData(const std::string& tag, const Readings& profilerData) {
  AddList(_root, "hardwareProfile", tag, profilerData);
}
void JsonProfilerDataConverter::AddData(const std::string& tag, const Events& profilerData) {
  AddList(_root, "hardwareProfile", tag, profilerData);
}

std::string JsonProfilerDataConverter::Convert() const {
  return Json::Writer::Write(_root);
}
